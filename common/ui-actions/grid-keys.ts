// Arrow keys, Home and End among controls.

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

/** One below the other. The focus stops at both ends. */
export function moveInList(event: KeyboardEvent, controls: readonly HTMLElement[]): void {
  moveFocus(event, controls, { ArrowUp: -1, ArrowDown: 1 })
}

/** In rows on the screen, however many have room in one. */
export function moveInGrid(event: KeyboardEvent, buttons: readonly HTMLButtonElement[]): void {
  const nextRow = buttons.findIndex(({ offsetTop }) => offsetTop !== buttons[0]!.offsetTop)
  const columns = nextRow < 0 ? buttons.length : nextRow
  moveFocus(event, buttons, { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -columns, ArrowDown: columns })
}

interface RowOptions {
  /** Up and down have another use there. */
  onlySideways?: boolean
  /** Else the button that the key leads to is pressed. */
  choose?(target: HTMLButtonElement): void
}

function press(target: HTMLButtonElement): void {
  target.focus({ preventScroll: true })
  target.click()
}

/** Arrow keys, Home and End in a row of buttons of which one is chosen. From the last one it goes on to the first. */
export function moveAlong(row: HTMLElement, { onlySideways = false, choose = press }: RowOptions = {}): void {
  row.addEventListener('keydown', event => {
    if (event.altKey || event.ctrlKey || event.metaKey || event.isComposing) return
    const buttons = [...row.querySelectorAll<HTMLButtonElement>('button:enabled')].filter(each =>
      each.checkVisibility(),
    )
    const position = buttons.indexOf(document.activeElement as HTMLButtonElement)
    if (position < 0) return
    const [previous, next] = [position - 1, (position + 1) % buttons.length]
    const isReversed = getComputedStyle(row).direction === 'rtl'
    const targets: Steps = {
      ArrowLeft: isReversed ? next : previous,
      ArrowRight: isReversed ? previous : next,
      ...(!onlySideways && { ArrowUp: previous, ArrowDown: next }),
      Home: 0,
      End: -1,
    }
    const index = targets[event.key]
    const target = index === undefined ? undefined : buttons.at(index)
    if (!target) return
    event.preventDefault()
    event.stopPropagation()
    choose(target)
  })
}
