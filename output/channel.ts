// What the output pages say, and the heartbeat that keeps their answers fresh.

import { fieldsOf } from '../common/unchecked.ts'
import { countAnswers } from './confirmation.ts'
import { callScreens } from './live-store.ts'
import { dropExpiredReceipts, forgetReceipt, keepReceipt, noteLateScreens } from './receipts.ts'
import { recoverOutputSession } from './session.ts'
import { updateShown } from './shown.ts'
import { outputState, type Receipt, type SlideRequest } from './state.ts'
import { outputChannel } from './surroundings.ts'

const beatMs = 1000

type ReadMessage = { windowId: string } & (
  | { type: 'hello' }
  | { type: 'bye' }
  | { type: 'applied'; receipt: Receipt }
  | { type: 'slide'; frameId: string; request: SlideRequest }
)

function readMessage(data: unknown): ReadMessage | undefined {
  const { type, windowId, frameId, direction, target, id, ...answer } = fieldsOf(data)
  if (typeof windowId !== 'string') return undefined
  if (type === 'hello' || type === 'bye') return { type, windowId }
  if (type === 'applied') {
    const receipt: Receipt = {
      frameId: typeof frameId === 'string' ? frameId : null,
      fullscreen: answer.fullscreen === true,
      width: Number(answer.width) || 0,
      height: Number(answer.height) || 0,
      textHeight: Number(answer.textHeight) || 1,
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

/** The pages that steps have led on from, until a window shows the last of them. */
const left = new Set<string>()

/**
 * A window that does not show the live slide cannot drive it. But who presses twice before the next page stands wants
 * to be two pages on.
 */
function takeRequest(windowId: string, frameId: string, request: SlideRequest): void {
  const { sent, projectorReceipts } = outputState
  if (sent?.kind !== 'presentation' || projectorReceipts.get(windowId)?.frameId !== frameId) return
  const isStep = request.type === 'slide-step'
  if (frameId === sent.frameId) left.clear()
  else if (!isStep || !left.has(frameId)) return
  if (isStep) left.add(sent.frameId)
  outputState.slideRequest = { live: sent, request }
}

/** What a window shows, or that it has gone, changes what people see. */
function countAgain(): void {
  updateShown()
  recoverOutputSession()
  countAnswers()
}

export function handleOutputMessage(data: unknown): void {
  const message = readMessage(data)
  if (!message) return
  const { windowId } = message
  switch (message.type) {
    case 'hello':
      callScreens()
      break
    case 'slide':
      takeRequest(windowId, message.frameId, message.request)
      break
    case 'applied':
      keepReceipt(windowId, message.receipt)
      countAgain()
      break
    case 'bye':
      forgetReceipt(windowId)
      countAgain()
      break
    default:
      message satisfies never
  }
}

/** A lost `sync` is made good here, and every answer keeps its window's receipt fresh. */
function beat(): void {
  callScreens()
  dropExpiredReceipts()
  noteLateScreens()
  updateShown()
}

export function listenToWindows(): void {
  outputChannel().addEventListener('message', ({ data }) => handleOutputMessage(data))
  // Asks at once, before the first heartbeat.
  callScreens()
  setInterval(beat, beatMs)
}
