// The page's end of the bridge, run before any script of the page. It gives the preload file the part of
// the `electron` module that it may use: `contextBridge.exposeInMainWorld` and `ipcRenderer` with
// `invoke`, `send`, `sendSync` and `on`; besides, `process.platform`.
import { type ByteCodec, decode, encode } from './codec.ts'
import { guardPage } from './page-guard.ts'
import { bytesPath, type HostCall, type PageCall, type PageOptions, type SyncCall, syncPath } from './wire.ts'

type Listener = (event: object, ...args: unknown[]) => void
type Preload = (require: (name: string) => unknown, process: { platform: string }) => void

// The browser has both since 2025; TypeScript's lists of the standard library do not name them yet.
const bytes = Uint8Array as unknown as { fromBase64(text: string): Uint8Array<ArrayBuffer> }
const codec: ByteCodec = {
  toBase64: value => (value as unknown as { toBase64(): string }).toBase64(),
  fromBase64: text => bytes.fromBase64(text),
}

/** Gives the name by which the host knows the bytes. */
async function sendAside(content: Uint8Array): Promise<string> {
  // A copy, as the page may change them meanwhile, and the browser's quickest way to send them.
  const body = new Blob([content as Uint8Array<ArrayBuffer>])
  const answer = await fetch(bytesPath, { method: 'POST', body })
  return answer.text()
}

async function fetchAside(name: string): Promise<Uint8Array | undefined> {
  const answer = await fetch(`${bytesPath}/${name}`)
  return answer.ok ? new Uint8Array(await answer.arrayBuffer()) : undefined
}

function frozen<T>(value: T): T {
  if (typeof value === 'object' && value !== null) for (const item of Object.values(value)) frozen(item)
  return Object.freeze(value)
}

export function start(options: PageOptions, preload?: Preload): void {
  const globals = window as unknown as Record<string, unknown>
  const binding = globals[options.binding] as (text: string) => void
  delete globals[options.binding]
  // Frames inside the page have no bridge.
  if (window !== window.top) {
    guardPage(() => {})
    return
  }

  const listeners = new Map<string, Listener[]>()
  const waiting = new Map<number, { resolve(value: unknown): void; reject(error: Error): void }>()
  const page = crypto.randomUUID()
  let calls = 0

  function call(message: PageCall): void {
    calls++
    binding(JSON.stringify(message))
  }

  function callSync(
    message: { kind: 'sync'; channel: string; args: string } | { kind: 'key'; type: string; key: string },
  ) {
    const request = new XMLHttpRequest()
    request.open('POST', syncPath, false)
    request.send(JSON.stringify({ ...message, page, after: calls } satisfies SyncCall))
    return decode(request.responseText, codec)
  }

  Object.defineProperty(window, options.receiver, {
    value(message: HostCall) {
      if (message.kind === 'push') {
        const args = decode(message.args, codec) as unknown[]
        for (const listener of listeners.get(message.channel) ?? []) {
          try {
            listener({}, ...args)
          } catch (error) {
            reportError(error)
          }
        }
        return
      }
      const request = waiting.get(message.id)
      waiting.delete(message.id)
      if (message.kind === 'failure') {
        request?.reject(new Error(message.message))
      } else if (message.aside.length === 0) {
        request?.resolve(decode(message.value, codec))
      } else {
        const arriving = Promise.all(message.aside.map(fetchAside))
        request?.resolve(arriving.then(aside => decode(message.value, codec, aside)))
      }
    },
  })
  call({ kind: 'hello', page })
  guardPage(url => call({ kind: 'open', url }))

  if (options.keys) {
    const ask = (event: KeyboardEvent) => {
      const type = event.type === 'keydown' ? 'keyDown' : 'keyUp'
      if (!callSync({ kind: 'key', type, key: event.key })) return
      event.preventDefault()
      event.stopImmediatePropagation()
    }
    window.addEventListener('keydown', ask, true)
    window.addEventListener('keyup', ask, true)
  }

  const electron = {
    contextBridge: {
      exposeInMainWorld: (name: string, api: unknown) =>
        Object.defineProperty(window, name, { value: frozen(api), enumerable: true }),
    },
    ipcRenderer: {
      send: (channel: string, ...args: unknown[]) => call({ kind: 'send', channel, args: encode(args, codec) }),
      async invoke(channel: string, ...args: unknown[]) {
        const large: Uint8Array[] = []
        const text = encode(args, codec, large)
        // Without large bytes the call goes at once, so that it keeps its place among the messages.
        const aside = large.length > 0 ? await Promise.all(large.map(sendAside)) : []
        return new Promise((resolve, reject) => {
          const id = calls
          call({ kind: 'invoke', id, channel, args: text, aside })
          waiting.set(id, { resolve, reject })
        })
      },
      sendSync(channel: string, ...args: unknown[]) {
        const text = encode(args, codec)
        try {
          return callSync({ kind: 'sync', channel, args: text })
        } catch (error) {
          // While a page is being left the browser refuses to wait: the message still goes out, unanswered.
          if (!(error instanceof DOMException)) throw error
          const last: SyncCall = { kind: 'last', channel, args: text, page, after: calls }
          navigator.sendBeacon(syncPath, JSON.stringify(last))
          return undefined
        }
      },
      on: (channel: string, listener: Listener) =>
        listeners.set(channel, [...(listeners.get(channel) ?? []), listener]),
    },
  }
  preload?.(
    name => {
      if (name !== 'electron') throw new Error(`The bridge cannot load ${name}`)
      return electron
    },
    { platform: options.platform },
  )
}
