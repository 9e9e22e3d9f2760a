// The dialog in which something of the previewed song is set: its fields, a status line, and the way out.
import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import { $, button, element, setFeedbackState } from '../../common/ui-actions.ts'
import type { Draft } from './draft.ts'

export interface DialogContent {
  /** Already translated. */
  title: string
  body: HTMLElement
  /** Stores the form's values and sets them on the draft; a failure keeps the dialog open. */
  save(form: HTMLFormElement): void
  className?: string
}

export type OpenDialog = (content: DialogContent) => HTMLFormElement

export function createOpenDialog(draft: Draft, changed: () => void): OpenDialog {
  return ({ title, body, save, className = '' }) => {
    const { identity } = draft
    const opener = document.activeElement
    const dialog = element('dialog', className)
    dialog.id = 'hymn-live-dialog'
    dialog.setAttribute('aria-labelledby', 'hymn-live-dialog-title')
    const form = element('form')
    const [header, heading, footer] = [element('header'), element('h2', '', title), element('footer')]
    heading.id = 'hymn-live-dialog-title'
    header.append(heading)
    body.classList.add('dialog-body')
    const status = element('p')
    status.role = 'status'
    setFeedbackState(status, '')
    const submit = element('button', 'primary', t('保存到预览'))
    footer.append(
      status,
      button(t('取消'), () => dialog.close()),
      submit,
    )
    form.append(header, body, footer)
    dialog.append(form)

    form.addEventListener('submit', event => {
      event.preventDefault()
      try {
        if (identity !== draft.identity) throw new Error(t('诗歌已切换，请重新编辑。'))
        save(form)
      } catch (error) {
        setFeedbackState(status, interfaceErrorMessage(error), 'error')
        return
      }
      dialog.close()
      changed()
    })
    dialog.addEventListener('close', () => {
      dialog.remove()
      const target = opener instanceof HTMLElement && opener.checkVisibility() ? opener : $('#hymn-more-toggle')
      target.focus({ preventScroll: true })
    })
    document.body.append(dialog)
    dialog.showModal()
    return form
  }
}
