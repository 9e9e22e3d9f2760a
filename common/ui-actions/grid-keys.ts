/**
 * Arrow keys, Home and End in buttons that stand in rows on the screen, however many have room in one. The focus stops at
 * both ends.
 */
export function moveInGrid(event: KeyboardEvent, buttons: readonly HTMLButtonElement[]): void {
  const focused = buttons.indexOf(document.activeElement as HTMLButtonElement)
  if (focused < 0) return
  const rowTop = buttons[0]!.offsetTop
  const nextRow = buttons.findIndex(({ offsetTop }) => offsetTop !== rowTop)
  const columns = nextRow < 0 ? buttons.length : nextRow
  const last = buttons.length - 1
  const targets: Readonly<Record<string, number>> = {
    ArrowLeft: focused - 1,
    ArrowRight: focused + 1,
    ArrowUp: focused - columns,
    ArrowDown: focused + columns,
    Home: 0,
    End: last,
  }
  const target = targets[event.key]
  if (target === undefined) return
  event.preventDefault()
  event.stopPropagation()
  buttons[Math.max(0, Math.min(target, last))]!.focus()
}
