// Arrow keys in a row of buttons of which one is chosen.

/** The next button is pressed and has the focus; behind the last comes the first. */
export function bindFormatSegmentArrows(group: HTMLElement): void {
  group.addEventListener('keydown', event => {
    if (event.altKey || event.ctrlKey || event.metaKey || event.isComposing) return
    const buttons = [...group.querySelectorAll<HTMLButtonElement>('button:enabled:not([hidden])')]
    const from = buttons.indexOf(document.activeElement as HTMLButtonElement)
    const last = buttons.length - 1
    const previous = from > 0 ? from - 1 : last
    const next = from < last ? from + 1 : 0
    const isReversed = getComputedStyle(group).direction === 'rtl'
    const targets = new Map([
      ['ArrowLeft', isReversed ? next : previous],
      ['ArrowUp', previous],
      ['ArrowRight', isReversed ? previous : next],
      ['ArrowDown', next],
      ['Home', 0],
      ['End', last],
    ])
    const target = from < 0 ? undefined : buttons[targets.get(event.key) ?? -1]
    if (!target) return
    event.preventDefault()
    target.focus()
    target.click()
  })
}
