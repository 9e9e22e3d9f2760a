// A cache for the bytes of attachments in a page: fetched once, and kept for as long as a file of them is held. Films
// and sounds come from another window that has them, where the library would need seconds.
import type { AssetReference } from '../storage-types.ts'

/** Without bytes the question who has the attachment, with them the answer. */
interface Message {
  id: string
  bytes?: Blob
}

type Download = (id: string, signal?: AbortSignal) => Promise<Blob>

const channelName = 'hanxing-attachments-v1'
/** How long the other windows have to answer before the library is read as well. */
const answerTimeoutMs = 300

function readMessage(data: unknown): Message | undefined {
  const { id, bytes } = (data ?? {}) as Record<string, unknown>
  return typeof id === 'string' ? { id, bytes: bytes instanceof Blob ? bytes : undefined } : undefined
}

export function createAttachments(download: Download): (asset: AssetReference) => Promise<Blob> {
  const channel = new BroadcastChannel(channelName)
  const held = new Map<string, WeakRef<Blob>>()
  const fetches = new Map<string, Promise<Blob>>()
  /** What this window waits for, and what others have asked for without an answer yet. */
  const waiting = new Map<string, (bytes: Blob) => void>()
  const wanted = new Set<string>()

  function send(message: Message): void {
    channel.postMessage(message)
  }

  channel.addEventListener('message', ({ data }: MessageEvent<unknown>) => {
    const message = readMessage(data)
    if (!message) return
    const { id, bytes } = message
    const own = held.get(id)?.deref()
    if (bytes) {
      // An answer reaches all who asked.
      wanted.delete(id)
      waiting.get(id)?.(bytes)
    } else if (own) send({ id, bytes: own })
    else wanted.add(id)
  })

  async function readLibrary(id: string, signal?: AbortSignal): Promise<Blob> {
    const bytes = await download(id, signal)
    if (wanted.delete(id)) send({ id, bytes })
    return bytes
  }

  /** The first of both wins; a reading that has lost ends, or never begins. */
  async function askWindows(id: string): Promise<Blob> {
    const reading = new AbortController()
    const answer = new Promise<Blob>(resolve => waiting.set(id, resolve))
    const timeout = new Promise(resolve => setTimeout(resolve, answerTimeoutMs))
    send({ id })
    try {
      return await Promise.race([answer, timeout.then(() => readLibrary(id, reading.signal))])
    } finally {
      waiting.delete(id)
      reading.abort()
    }
  }

  async function fetchBytes({ $asset: id, type }: AssetReference): Promise<Blob> {
    try {
      const bytes = await (/^(video|audio)\//.test(type) ? askWindows(id) : readLibrary(id))
      held.set(id, new WeakRef(bytes))
      return bytes
    } finally {
      fetches.delete(id)
    }
  }

  return async asset => {
    const id = asset.$asset
    const known = held.get(id)?.deref() ?? fetches.get(id)
    if (known) return known
    const bytes = fetchBytes(asset)
    fetches.set(id, bytes)
    return bytes
  }
}
