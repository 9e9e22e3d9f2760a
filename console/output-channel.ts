// Messages from the output pages, the changes that they make to the stored live state, and the console's
// heartbeat to them.

import { liveKey } from '../common/storage.ts'
import { $ } from '../common/ui-actions.ts'
import { fieldsOf } from '../common/unchecked.ts'
import { afterAnswers, countAnswers } from '../output/answers.ts'
import { storedLive, undoStaleWrite } from '../output/live-store.ts'
import { dropExpiredReceipts } from '../output/receipts.ts'
import { recoverOutputSession } from '../output/session.ts'
import { outputState, type Receipt } from '../output/state.ts'
import { surroundings } from '../output/surroundings.ts'
import { renderConnection } from './live-status.ts'
import { modes } from './modes/index.ts'
import { syncVideoPreview } from './modes/media.ts'
import { showLiveSelection } from './preview/follow.ts'
import { matchesLive } from './preview/status.ts'
import { renderPreview } from './preview.ts'
import { renderRecent } from './recent.ts'
import { shell } from './shell-state.ts'
import { handleSlideRequest, type SlideRequest } from './slide-requests.ts'

const tickMs = 1000
const redrawPauseMs = 16

export function startHeartbeat(): void {
  setInterval(() => {
    // A lost `sync` is made good here, and every answer keeps its window's receipt fresh.
    surroundings.post({ type: 'sync' })
    dropExpiredReceipts(outputState.projectorReceipts)
    renderConnection()
    syncVideoPreview()
    modes[shell.mode].tick?.($('#preview'))
  }, tickMs)
}

function renderAnswers(): void {
  renderConnection()
  syncVideoPreview()
}

export function handleOutputMessage(data: unknown): void {
  const message = readMessage(data)
  if (!message) return
  const { windowId } = message
  if (message.type === 'hello') {
    surroundings.post({ type: 'sync' })
  } else if (message.type === 'bye') {
    outputState.projectorReceipts.delete(windowId)
    renderAnswers()
  } else if (message.type === 'applied') {
    outputState.projectorReceipts.set(windowId, message.receipt)
    recoverOutputSession()
    afterAnswers(renderAnswers)
    countAnswers()
  } else {
    const { live } = outputState
    // A window that does not show the live slide cannot drive it.
    const shown = outputState.projectorReceipts.get(windowId)?.frameId
    if (live?.kind !== 'presentation' || live.frameId !== message.frameId || live.frameId !== shown) return
    void handleSlideRequest(live, message.request)
  }
}

type ReadMessage = { windowId: string } & (
  | { type: 'hello' }
  | { type: 'bye' }
  | { type: 'applied'; receipt: Receipt }
  | { type: 'slide'; frameId: string; request: SlideRequest }
)

function readMessage(data: unknown): ReadMessage | undefined {
  const { type, windowId, frameId, fullscreen, width, height, direction, target, id } = fieldsOf(data)
  if (typeof windowId !== 'string') return undefined
  if (type === 'hello' || type === 'bye') return { type, windowId }
  if (type === 'applied') {
    const receipt: Receipt = {
      frameId: typeof frameId === 'string' ? frameId : null,
      fullscreen: fullscreen === true,
      width: Number(width) || 0,
      height: Number(height) || 0,
      seen: Date.now(),
    }
    return { type, windowId, receipt }
  }
  if (typeof frameId !== 'string') return undefined
  const slide = (request: SlideRequest): ReadMessage => ({ type: 'slide', windowId, frameId, request })
  if (type === 'slide-step' && (direction === 1 || direction === -1)) return slide({ type, direction })
  if (type === 'slide-link' && typeof target === 'string') return slide({ type, target })
  if (type === 'slide-trigger' && typeof id === 'string') return slide({ type, id })
  if (type === 'slide-media-play') return slide({ type })
  return undefined
}

let awaitsRedraw = false

/** Somebody who scrolls on a screen writes with every frame; the preview follows once for several writes. */
function redrawSoon(): void {
  if (awaitsRedraw) return
  awaitsRedraw = true
  setTimeout(() => {
    awaitsRedraw = false
    renderPreview()
  }, redrawPauseMs)
}

/** Another window changed the origin's storage; without a key it cleared all of it. */
export async function followLiveStorage({ key }: Pick<StorageEvent, 'key'>): Promise<void> {
  if (key === null) renderRecent()
  if (key !== null && key !== liveKey) return
  const stored = storedLive()
  if (undoStaleWrite(stored)) return
  const isOtherFrame = stored?.frameId !== outputState.live?.frameId
  const wasShown = isOtherFrame && matchesLive()
  outputState.live = stored
  // A scroll keeps its frame: the preview moves, and the workspace stays where the operator has it.
  if (!isOtherFrame) redrawSoon()
  else if (!wasShown || !(await showLiveSelection().catch(() => false))) renderPreview()
}
