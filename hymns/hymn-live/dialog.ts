// The dialog in which something of the previewed song is set: its fields, a status line, and the way out.
import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import { $, button, dialogFrame, element, focusFirst, setFeedbackState } from '../../common/ui-actions.ts'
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

export function createOpenDialog(draft: Draft, saved: () => void): OpenDialog {
  return ({ title, body, save, className = '' }) => {
    const { identity } = draft
    const opener = document.activeElement
    const dialog = element('dialog', className)
    dialog.id = 'hymn-live-dialog'
    const form = element('form')
    const status = element('p')
    status.role = 'status'
    setFeedbackState(status, '')
    const cancel = button(t('取消'), () => dialog.close())
    const submit = element('button', 'primary', t('保存到预览'))
    form.append(...dialogFrame(dialog, title, [...body.childNodes], [status, cancel, submit]))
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
      saved()
    })
    dialog.addEventListener('close', () => {
      dialog.remove()
      focusFirst(opener, $('#hymn-more-toggle'))
    })
    document.body.append(dialog)
    dialog.showModal()
    return form
  }
}
