// A form in a dialog that is built by code, and the answer of a dialog that asks.

import { t } from '../i18n.ts'
import { type BusyDialogOptions, holdBusyDialog } from './busy-dialog.ts'
import { button, element, type FeedbackState, setFeedbackState } from './dom.ts'
import { isFocusLost } from './focus.ts'

interface FormDialogOptions extends Pick<BusyDialogOptions, 'isBusy' | 'isChanged'> {
  id: string
  className?: string
  /** Already translated. */
  title: string
  /** What the dialog is called where its title isn't a name. */
  name?: string
  content: readonly Node[]
  /** Stands beside the button that only closes the dialog. */
  confirm: HTMLButtonElement
  /** There is something to say beside the buttons. */
  reports?: boolean
  /** The form was sent: by the button, if it is one that submits, or by the Enter key. */
  submit?(): void
  /** However it was closed. */
  closed?(): void
  /** Gives the focus a place when what opened the dialog is gone. */
  focusElsewhere(): void
}

export interface FormDialog {
  readonly dialog: HTMLDialogElement
  readonly form: HTMLFormElement
  readonly body: HTMLElement
  readonly cancel: HTMLButtonElement
  /** Says what became of the form, where the dialog reports. */
  report(message?: string, state?: FeedbackState): void
  /** `first` has the focus, else what comes first. */
  open(first?: HTMLElement): void
}

/** A form in a dialog of its own, which leaves the page with its closing. */
export function createFormDialog(options: FormDialogOptions): FormDialog {
  const { id, className, title, name, content, confirm, reports, submit, closed, focusElsewhere } = options
  const shown = new AbortController()
  const dialog = element('dialog', className)
  dialog.id = id
  const heading = element('h2', undefined, title)
  heading.id = `${id}-title`
  if (name) dialog.ariaLabel = name
  else dialog.setAttribute('aria-labelledby', heading.id)
  const status = element('p')
  status.role = 'status'
  setFeedbackState(status, '')
  const cancel = button(t('取消'), () => dialog.close())
  const form = element('form')
  const [header, body, footer] = [element('header'), element('div', 'dialog-body'), element('footer')]
  header.append(heading)
  body.append(...content)
  footer.append(...(reports ? [status] : []), cancel, confirm)
  form.append(header, body, footer)
  dialog.append(form)

  form.addEventListener('submit', event => {
    event.preventDefault()
    submit?.()
  })
  holdBusyDialog(dialog, { ...options, signal: shown.signal })
  dialog.addEventListener('close', () => {
    shown.abort()
    dialog.remove()
    if (isFocusLost()) focusElsewhere()
    closed?.()
  })
  return {
    dialog,
    form,
    body,
    cancel,
    report: (message = '', state = 'error') => setFeedbackState(status, message, message ? state : ''),
    open(first) {
      document.body.append(dialog)
      dialog.showModal()
      first?.focus()
    },
  }
}

/** Opens a dialog that asks; answers the value of the button that closed it, and an empty text after Escape. */
export async function answerOf(dialog: HTMLDialogElement): Promise<string> {
  // Escape leaves the answer of the last time.
  dialog.returnValue = ''
  dialog.showModal()
  await new Promise(closed => dialog.addEventListener('close', closed, { once: true }))
  return dialog.returnValue
}
