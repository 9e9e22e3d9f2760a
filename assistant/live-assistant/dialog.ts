// The one dialog of the assistant. Whoever opens it fills it; what stood in it is gone then.

import { t } from '../../common/i18n.ts'
import { $, button, element, renderIcon } from '../../common/ui-actions.ts'
import type { DialogOperations } from './operations.ts'
import { sameControl } from './row-focus.ts'

export function createDialog(): DialogOperations {
  const dialog = $<HTMLDialogElement>('#assistant-dialog')
  let opener: Element | null = null

  // The browser gives the focus back to the opener itself, but not to what has taken its place in a new row.
  dialog.addEventListener('close', () => {
    const { activeElement, body } = document
    const isLost = activeElement === body || dialog.contains(activeElement)
    if (opener && isLost && !dialog.open) sameControl(opener)?.focus({ preventScroll: true })
  })

  return {
    openDialog(title, { documentPicker = false } = {}) {
      dialog.classList.remove('assistant-readiness-dialog')
      dialog.classList.toggle('assistant-document-dialog', documentPicker)
      dialog.ariaLabel = title
      const close = button('', () => dialog.close(), 'icon-only')
      close.ariaLabel = close.title = t('关闭')
      renderIcon(close, 'close')
      const heading = element('header')
      heading.append(element('h2', '', title), close)
      const status = element('p', 'assistant-dialog-feedback')
      status.role = 'status'
      dialog.replaceChildren(heading, status)
      if (dialog.open) {
        // The control that led here is gone.
        close.focus({ preventScroll: true })
      } else {
        opener = document.activeElement
        dialog.showModal()
      }
      return dialog
    },
  }
}
