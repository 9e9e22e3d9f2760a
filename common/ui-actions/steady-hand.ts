// Whatever closes or makes room puts something else under the hand. The press that was meant for the former, or the
// second one of a double click, must not send that to the screens.

/** Nobody reads a new button and presses it on purpose in less. */
const restMs = 350

let timer: ReturnType<typeof setTimeout> | undefined

/** For a moment the mouse can't press what sends: the buttons with `data-sends`, and those that act on a row. */
export function restSending(): void {
  document.body.dataset.handMoves = ''
  clearTimeout(timer)
  timer = setTimeout(() => {
    delete document.body.dataset.handMoves
  }, restMs)
}

const sending = '[data-sends], [data-acts]'
/** A hand that presses without looking moves this far, in pixels. */
const trembling = 8
/** Where the mouse lies that was last on something that sends nothing. Unknown once it has moved away from there. */
let harmless: DOMPoint | undefined

const isNear = ({ clientX, clientY }: MouseEvent, { x, y }: DOMPoint): boolean =>
  Math.hypot(clientX - x, clientY - y) <= trembling

function followHand(event: PointerEvent): void {
  const { target, clientX, clientY } = event
  if (harmless && !isNear(event, harmless)) harmless = undefined
  if ('handMoves' in document.body.dataset) return
  if (target instanceof Element && !target.closest(sending)) harmless = new DOMPoint(clientX, clientY)
}

/** A finger lies nowhere: each tap is aimed, but for the second one of a double tap. */
const isBlind = ({ pointerType, detail }: PointerEvent): boolean => pointerType === 'mouse' || detail > 1

/** Who looked away presses what was there before, however long ago. The next press has seen that nothing came of it. */
function refuseUnmeant(event: PointerEvent): void {
  const button = event.detail > 0 && event.target instanceof Element && event.target.closest(sending)
  if (!button || !harmless) return
  const { x, y } = harmless
  const { left, right, top, bottom } = button.getBoundingClientRect()
  const hasComeUnder = left <= x && x <= right && top <= y && y <= bottom
  if (!hasComeUnder || !isNear(event, harmless) || !isBlind(event)) return
  harmless = undefined
  event.preventDefault()
  event.stopImmediatePropagation()
}

/** Of the last press. Clicks that the program makes itself don't count. */
let isByMouse = false

/** Who presses with the mouse means the next space for what comes next, not for the same button again. */
export const pressesByMouse = (): boolean => isByMouse

/** Every menu and dialog that closes under the hand. A press beside an open menu is meant for what it hits. */
export function setupSteadyHand(): void {
  document.addEventListener('pointermove', followHand, { capture: true })
  document.addEventListener('pointerdown', followHand, { capture: true })
  const followPress = ({ detail, isTrusted }: MouseEvent) => {
    if (isTrusted) isByMouse = detail > 0
  }
  document.addEventListener('click', followPress, { capture: true })
  document.addEventListener('click', refuseUnmeant, { capture: true })
  // Who scrolls a list or uses the keys watches what comes under the hand.
  const forget = () => {
    harmless = undefined
  }
  document.addEventListener('wheel', forget, { capture: true, passive: true })
  document.addEventListener(
    'keydown',
    () => {
      forget()
      isByMouse = false
    },
    { capture: true },
  )
  const closes = (event: Event) => {
    const { newState, target } = event as ToggleEvent
    if (newState === 'closed' && target instanceof Element && target.matches(':hover')) restSending()
  }
  document.addEventListener('beforetoggle', closes, { capture: true })
}
