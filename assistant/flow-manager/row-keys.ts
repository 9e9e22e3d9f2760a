// The keys in the lists of the flow manager.

/**
 * Goes from row to row among the controls that match, and stops at both ends. It presses where it arrives, but never
 * what opens and closes a section.
 */
export function navigateManagerRows(event: KeyboardEvent, list: HTMLElement, selector: string): void {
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
  if (target.ariaExpanded === null) target.click()
  if (target.isConnected) target.focus()
}

/** Left and right close and open a section, and lead to its head and its first cue. Answers whether the key was one. */
export function moveInSection({ key, target }: KeyboardEvent): boolean {
  const section = target instanceof Element ? target.closest('.deck-row') : null
  const toggle = section?.querySelector<HTMLElement>('.section-toggle')
  if (!toggle || (key !== 'ArrowLeft' && key !== 'ArrowRight')) return false
  const isOpen = toggle.ariaExpanded === 'true'
  if (target !== toggle) {
    if (key === 'ArrowLeft') toggle.focus()
  } else if (isOpen === (key === 'ArrowLeft')) toggle.click()
  else if (isOpen) {
    const first = section?.querySelector<HTMLElement>('.flow-cue')
    first?.click()
    first?.focus()
  }
  return true
}
