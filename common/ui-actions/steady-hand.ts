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

/** Every menu and dialog that closes under the hand. A press beside an open menu is meant for what it hits. */
export function setupSteadyHand(): void {
  const closes = (event: Event) => {
    const { newState, target } = event as ToggleEvent
    if (newState === 'closed' && target instanceof Element && target.matches(':hover')) restSending()
  }
  document.addEventListener('beforetoggle', closes, { capture: true })
}
