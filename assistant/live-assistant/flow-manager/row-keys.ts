// Arrow keys, Home and End in the lists of the flow manager.

/**
 * Goes from row to row among the controls that match, and stops at both ends. `selectOnMove` also presses where it
 * arrives, but never what opens and closes a section.
 */
export function navigateManagerRows(
  event: KeyboardEvent,
  list: HTMLElement,
  selector: string,
  selectOnMove: boolean,
): void {
  const origin = event.target instanceof Element ? event.target.closest<HTMLElement>(selector) : null
  if (!origin) return
  const rows = [...list.querySelectorAll<HTMLElement>(selector)].filter(row => !row.closest('li')?.hidden)
  const position = rows.indexOf(origin)
  const targets: Partial<Record<string, number>> = {
    ArrowUp: Math.max(0, position - 1),
    ArrowDown: Math.min(rows.length - 1, position + 1),
    Home: 0,
    End: rows.length - 1,
  }
  const target = rows[targets[event.key] ?? -1]
  if (!target) return
  event.preventDefault()
  if (target === origin) return
  if (selectOnMove && target.ariaExpanded === null) target.click()
  if (target.isConnected) target.focus()
}
