// The booth's keys. While it is open they move its preview, and the console's own rest: those would move the screens.

import { $, answerKey, type KeyPress, stepKeys } from '../../../common/ui-actions.ts'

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
  // A click in the top bar or the rail leaves the focus there, and the same key must not mean the screens then.
  const isMeant = ({ target }: KeyPress) => isOpen() && !target.closest('#monitor-drawer-content')

  answerKey('boothSend', press => {
    if (!isMeant(press)) return 'next row'
    if (isCovered()) return 'leave it'
    // A select has opened its list for the same press, which closes without the focus.
    if (press.event.defaultPrevented) $('#booth-send').focus({ preventScroll: true })
    send()
  })
  answerKey('boothStep', press => {
    if (!isMeant(press)) return 'next row'
    const { event, target, key } = press
    const isTaken = event.shiftKey || event.defaultPrevented || target.closest('video, audio, #booth-groups') !== null
    if (isTaken || isCovered()) return 'leave it'
    if (!event.repeat) step(stepKeys[key]!)
  })
  answerKey('boothLeave', ({ event, target }) => {
    const isOwn = target === document.body || booth.contains(target)
    if (!isOpen() || !isOwn || event.defaultPrevented || isCovered()) return 'next row'
    if (target === query && query.value) clearSearch()
    else leave()
  })
}
