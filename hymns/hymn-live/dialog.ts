// The dialog in which something of the previewed song is set: its fields, a status line, and the way out.
import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import { $, createFormDialog, element } from '../../common/ui-actions.ts'
import type { Draft } from './draft.ts'

interface DialogContent {
  /** Already translated. */
  title: string
  body: HTMLElement
  /** Stores the form's values and sets them on the draft; a failure keeps the dialog open. */
  save(form: HTMLFormElement): void
  isChanged?(): boolean
  className?: string
}

export type OpenDialog = (content: DialogContent) => HTMLFormElement

export function createOpenDialog(draft: Draft, saved: () => void): OpenDialog {
  return ({ title, body, save, isChanged, className = '' }) => {
    const { identity } = draft
    const { dialog, form, report, open } = createFormDialog({
      id: 'hymn-live-dialog',
      className,
      title,
      content: [...body.childNodes],
      confirm: element('button', 'primary', t('保存到预览')),
      reports: true,
      isChanged,
      submit() {
        try {
          if (identity !== draft.identity) throw new Error(t('诗歌已切换，请重新编辑。'))
          save(form)
        } catch (error) {
          report(interfaceErrorMessage(error))
          return
        }
        dialog.close()
        saved()
      },
      focusElsewhere: () => $('#hymn-more-toggle').focus({ preventScroll: true }),
    })
    // Beside our own styles: others who load this room know its dialogs by these.
    dialog.classList.add('projection-settings', 'hymn-live-dialog')
    open()
    return form
  }
}
