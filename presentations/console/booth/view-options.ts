// How the booth shows its thumbnails, and whether a double click sends one.

import { t } from '../../../common/i18n.ts'
import { localState } from '../../../common/storage.ts'
import { $, anchorCommandPopover, writeHidden, writeText } from '../../../common/ui-actions.ts'

/**
 * Restores two view settings from storage into their controls and applies them to the booth. From
 * then on the controls themselves hold the values; storage only carries them to the next load, so
 * a failed save changes nothing now. The returned function reads the checkbox at the time of the
 * call.
 */
const doubleClickKey = 'hanxing-ppt-double-click-send'
const sizeKey = 'hanxing-ppt-thumbnail-size'
const standardSize = '180'

function save(key: string, value: string): void {
  try {
    localState.setItem(key, value)
  } catch {
    // Not saved: the setting lasts until the page is closed.
  }
}

/** Answers whether a double click sends. */
export function setupViewOptions(): () => boolean {
  const trigger = $<HTMLButtonElement>('#booth-view-toggle')
  const panel = $('#booth-view-options')
  const size = $<HTMLSelectElement>('#booth-thumbnail-size')
  const doubleClick = $<HTMLInputElement>('#booth-double-click-send')
  anchorCommandPopover(trigger, panel, { align: 'end' })

  function apply(): void {
    $('#presentation-booth').style.setProperty('--booth-thumb-width', `${size.value}px`)
    writeHidden($('#booth-double-click-status'), !doubleClick.checked)
    const hint = doubleClick.checked ? '单击预览。双击立即切换大屏。' : '单击预览。开启后，双击会立即切换大屏。'
    writeText($('#booth-double-click-hint'), t(hint))
  }

  size.value = localState.getItem(sizeKey) ?? standardSize
  // A select reads as '' after being given a value that none of its options has, so a stored size
  // that is not offered becomes the standard one.
  if (!size.value) size.value = standardSize
  doubleClick.checked = localState.getItem(doubleClickKey) === 'true'
  // Runs once both controls are restored, because it reads the two of them.
  apply()
  size.addEventListener('change', () => {
    save(sizeKey, size.value)
    apply()
  })
  doubleClick.addEventListener('change', () => {
    save(doubleClickKey, String(doubleClick.checked))
    apply()
  })
  return () => doubleClick.checked
}
