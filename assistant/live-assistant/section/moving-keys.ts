// Keys that lead from one control to the next.

/** What can be scrolled keeps these to itself: elsewhere they step through the slides. */
export const scrollKeys: readonly string[] = ['ArrowUp', 'ArrowDown', 'PageUp', 'PageDown', 'Home', 'End']

function press(target: HTMLButtonElement): void {
  target.click()
  target.focus({ preventScroll: true })
}

/**
 * Arrow keys, Home and End in a row of buttons of which one is chosen. `choose` gets the button that the key leads to.
 * From the last one it goes on to the first.
 */
export function moveAlong(row: HTMLElement, choose: (target: HTMLButtonElement) => void = press): void {
  row.addEventListener('keydown', event => {
    const { key, altKey, ctrlKey, metaKey, isComposing } = event
    if (altKey || ctrlKey || metaKey || isComposing) return
    const buttons = [...row.querySelectorAll<HTMLButtonElement>('button:enabled')].filter(each =>
      each.checkVisibility(),
    )
    const position = buttons.indexOf(document.activeElement as HTMLButtonElement)
    const targets: Partial<Record<string, number>> = {
      ArrowLeft: position - 1,
      ArrowRight: (position + 1) % buttons.length,
      Home: 0,
      End: -1,
    }
    const index = targets[key]
    const target = index === undefined ? undefined : buttons.at(index)
    if (!target) return
    event.preventDefault()
    event.stopPropagation()
    choose(target)
  })
}
