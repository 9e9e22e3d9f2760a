// The guide that says what can be imported and where it appears.

import { $ } from '../../../common/ui-actions.ts'

/**
 * Runs the guide's modal dialog; `focused` holds the control that takes the focus when it closes.
 */
export function setupImportGuide(isBusy: () => boolean): void {
  const guide = $<HTMLDialogElement>('#presentation-guide')
  const opener = $('#presentation-guide-open')
  const chooser = $('#presentation-file')
  let focused = opener

  opener.addEventListener('click', () => {
    focused = opener
    guide.showModal()
    // Only an open dialog has a layout that can be scrolled.
    $('#presentation-guide-body').scrollTop = 0
  })
  $('#presentation-guide-files').addEventListener('click', () => {
    if (isBusy()) return
    // Noted before the close event reads it.
    focused = chooser
    guide.close()
    chooser.click()
  })
  guide.addEventListener('close', () => focused.focus())
}
