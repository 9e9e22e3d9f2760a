// What the output pages say, and the heartbeat that keeps their answers fresh.

import type { LiveSlide } from '../common/frames/live-state.ts'
import { fieldsOf } from '../common/unchecked.ts'
import { afterAnswers, countAnswers } from './answers.ts'
import { changes } from './changes.ts'
import { dropExpiredReceipts, forgetReceipt, keepReceipt } from './receipts.ts'
import { recoverOutputSession } from './session.ts'
import { updateShown } from './shown.ts'
import { outputState, type Receipt } from './state.ts'
import { outputChannel, surroundings } from './surroundings.ts'

const beatMs = 1000

/** What somebody does on a slide of an output window. */
export type SlideRequest =
  | { type: 'slide-step'; direction: 1 | -1 }
  | { type: 'slide-link'; target: string }
  | { type: 'slide-trigger'; id: string }
  | { type: 'slide-media-play' }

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

type RequestHandler = (live: LiveSlide, request: SlideRequest) => void

/** The slide on air asks for something. A window that does not show it cannot drive it. */
function passOn(windowId: string, frameId: string, request: SlideRequest, handle: RequestHandler): void {
  const { live, projectorReceipts } = outputState
  if (live?.kind !== 'presentation' || live.frameId !== frameId) return
  if (projectorReceipts.get(windowId)?.frameId === frameId) handle(live, request)
}

export function handleOutputMessage(data: unknown, handleRequest: RequestHandler = () => {}): void {
  const message = readMessage(data)
  if (!message) return
  const { type, windowId } = message
  if (type === 'hello') surroundings.post({ type: 'sync' })
  else if (type === 'slide') passOn(windowId, message.frameId, message.request, handleRequest)
  else {
    if (type === 'applied') keepReceipt(windowId, message.receipt)
    else forgetReceipt(windowId)
    updateShown()
    recoverOutputSession()
    afterAnswers(changes.statusChanged)
    countAnswers()
  }
}

/** A lost `sync` is made good here, and every answer keeps its window's receipt fresh. */
function beat(): void {
  surroundings.post({ type: 'sync' })
  dropExpiredReceipts()
  updateShown()
}

export function listenToWindows(handleRequest: RequestHandler): void {
  outputChannel().addEventListener('message', ({ data }) => handleOutputMessage(data, handleRequest))
  // What they show is known before the first beat.
  surroundings.post({ type: 'sync' })
  setInterval(beat, beatMs)
}
