// Arrow keys, Home and End among controls. The focus stops at both ends.

type Steps = Readonly<Partial<Record<string, number>>>

function moveFocus(event: KeyboardEvent, controls: readonly HTMLElement[], arrows: Steps): void {
  const focused = controls.indexOf(document.activeElement as HTMLElement)
  const last = controls.length - 1
  const steps: Steps = { ...arrows, Home: -last, End: last }
  const step = steps[event.key]
  if (focused < 0 || step === undefined) return
  event.preventDefault()
  // The console's own arrows would scroll the preview.
  event.stopPropagation()
  controls[Math.max(0, Math.min(focused + step, last))]!.focus()
}

/** One below the other. */
export function moveInList(event: KeyboardEvent, controls: readonly HTMLElement[]): void {
  moveFocus(event, controls, { ArrowUp: -1, ArrowDown: 1 })
}

/** In rows on the screen, however many have room in one. */
export function moveInGrid(event: KeyboardEvent, buttons: readonly HTMLButtonElement[]): void {
  const nextRow = buttons.findIndex(({ offsetTop }) => offsetTop !== buttons[0]!.offsetTop)
  const columns = nextRow < 0 ? buttons.length : nextRow
  moveFocus(event, buttons, { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -columns, ArrowDown: columns })
}
