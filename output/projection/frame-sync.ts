// Keeps the stage of an output page on the stored live state and answers for what it shows. Renders race with each
// other, and the newest state wins: one that another has overtaken never answers.
import type { LiveState } from '../../common/frames/live-state.ts'
import { readFrame } from '../../common/frames/stored.ts'

export interface FrameSyncOptions {
  /** The raw text of the stored live state; null when nothing is live. */
  read(): string | null
  /** Draws the frame; the answer, now or later, says whether it stands on the stage. */
  render(live: LiveState | undefined): boolean | Promise<boolean>
  /** The stage shows this frame. */
  report(frameId: string | null): void
}

export interface FrameSync {
  /** The console has been heard. Before, nothing is drawn and nothing is answered. */
  connect(): void
  sync(): Promise<void>
  /** The frame on the stage, or nothing while another one is on its way. */
  shown(): LiveState | undefined
  /** The last whole one, which people see while another one is on its way. */
  seen(): LiveState | undefined
}

interface PendingRender {
  snapshot: string | null
  live: LiveState | undefined
  /** Nothing when the renderer failed. */
  answer: Promise<unknown>
}

function readLive(snapshot: string | null): LiveState | undefined {
  try {
    const live: unknown = JSON.parse(snapshot ?? 'null')
    return typeof live === 'object' && live !== null ? readFrame(live as LiveState) : undefined
  } catch {
    return undefined
  }
}

export function createFrameSync({ read, render, report }: FrameSyncOptions): FrameSync {
  let connected = false
  /** The text on the stage; unset while the stage shows no whole frame, which differs from null, nothing live. */
  let renderedSnapshot: string | null | undefined
  let renderedLive: LiveState | undefined
  let pending: PendingRender | undefined

  function start(snapshot: string | null): PendingRender {
    const live = readLive(snapshot)
    // A renderer that fails has not shown its frame.
    const answer = (async () => render(live))().catch(console.error)
    return { snapshot, live, answer }
  }

  async function sync(): Promise<void> {
    if (!connected) return
    const snapshot = read()
    if (pending ? pending.snapshot !== snapshot : snapshot !== renderedSnapshot) pending = start(snapshot)
    if (pending) {
      const awaited = pending
      const isRendered = await awaited.answer
      if (pending === awaited) {
        pending = undefined
        // Pages of documents say themselves what is wrong.
        const kind = awaited.live?.kind
        if (isRendered === false && kind !== 'presentation') console.error('画面无法显示', kind)
        // After a failure the stage is neither the old frame nor the new one: whichever comes next is drawn.
        renderedSnapshot = isRendered ? awaited.snapshot : undefined
        renderedLive = isRendered ? awaited.live : undefined
      }
      if (!isRendered || renderedSnapshot !== snapshot) return
    }
    report(renderedLive?.frameId ?? null)
  }

  return {
    connect() {
      connected = true
    },
    sync,
    shown: () => (pending ? undefined : renderedLive),
    seen: () => renderedLive,
  }
}
