// The booth's keys. They go no further: the console's own would move the screens in place of the preview.

import { $, isConsoleCovered, isDialogOpen, stepKeys } from '../../../common/ui-actions.ts'

const fields = 'input:not([type="checkbox"]), select, textarea, [role="combobox"], video, audio'

interface KeyOptions {
  isOpen(): boolean
  /** An open menu or panel has keys of its own. */
  isCovered(): boolean
  leave(): void
  clearSearch(): void
  step(direction: 1 | -1): void
  send(): void
}

export function setupBoothKeys({ isOpen, isCovered, leave, clearSearch, step, send }: KeyOptions): void {
  const booth = $('#presentation-booth')
  const query = $<HTMLInputElement>('#booth-page-query')

  function act(event: KeyboardEvent, target: HTMLElement): boolean {
    const { key, altKey, ctrlKey, metaKey, shiftKey, repeat } = event
    if (altKey && key === 'Enter') {
      if (repeat) return true
      // A select has opened its list for the same press, which closes without the focus.
      if (event.defaultPrevented) $('#booth-send').focus({ preventScroll: true })
      send()
      return true
    }
    if (altKey || ctrlKey || metaKey || shiftKey) return false
    if (key === 'Escape') {
      if (target === query && query.value) clearSearch()
      else leave()
      return true
    }
    const direction = stepKeys[key]
    if (!direction || target.closest(`${fields}, #booth-groups`)) return false
    step(direction)
    return true
  }

  // Before the window's own listeners, after those of the control that has the focus.
  document.addEventListener('keydown', event => {
    const { target, key, altKey } = event
    if (!isOpen() || event.isComposing || isDialogOpen() || isConsoleCovered()) return
    if (!(target instanceof HTMLElement)) return
    const isSend = altKey && key === 'Enter'
    const isOwn = target === document.body || booth.contains(target)
    // A click in the top bar or the rail leaves the focus there, and the same key must not mean the screens then.
    const isMeant = (isSend || stepKeys[key]) && !target.closest('#monitor-drawer-content')
    if (!isOwn && !isMeant) return
    if ((isSend || !event.defaultPrevented) && !isCovered() && act(event, target)) event.preventDefault()
    // What the booth leaves alone must not move the screens either.
    else if (!isSend && (altKey || !stepKeys[key])) return
    event.stopPropagation()
  })
}
