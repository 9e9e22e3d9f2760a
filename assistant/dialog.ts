// The one dialog of the assistant. Whoever opens it fills it; what stood in it is gone then.

import { t } from '../common/i18n.ts'
import { $, button, element, focusFirst, iconButton, isFocusLost } from '../common/ui-actions.ts'
import { sameControl } from './row-focus.ts'

const dialog = $<HTMLDialogElement>('#assistant-dialog')
let opener: Element | null = null

/** Emptied and shown. */
export function openDialog(title: string, { documentPicker = false } = {}): HTMLDialogElement {
  dialog.classList.remove('assistant-readiness-dialog')
  dialog.classList.toggle('assistant-document-dialog', documentPicker)
  dialog.ariaLabel = title
  const close = iconButton(t('关闭'), 'close', () => dialog.close())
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
}

/** A question in it. `consent` says yes; the button beside it only closes the dialog. */
export function openQuestion(title: string, text: string, consent: HTMLButtonElement): HTMLDialogElement {
  openDialog(title)
  const cancel = button(t('取消'), () => dialog.close())
  const [body, footer] = [element('div', 'dialog-body'), element('footer')]
  body.append(element('p', '', text))
  footer.append(cancel, consent)
  dialog.append(body, footer)
  // What can't be taken back must not follow from a key that was meant for something else.
  const first = consent.matches('.danger') ? cancel : consent
  first.focus()
  return dialog
}

export const closeDialog = (): void => dialog.close()

export function setupDialog(): void {
  // The browser gives the focus back to the opener itself, but not to what has taken its place in a new row.
  dialog.addEventListener('close', () => {
    if (opener && !dialog.open && isFocusLost()) focusFirst(sameControl(opener))
  })
}
