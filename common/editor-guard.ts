// Guards the unsaved changes of a task editor: asks before it closes, saves from the keyboard and holds
// back a change of the interface language.
import { registerLanguageSave, t } from './i18n.ts'
import { $, button, element, namedGroup } from './ui-actions.ts'

export interface EditorGuardOptions {
  /** The editor's container, which receives the key presses. */
  panel: HTMLElement
  form: HTMLFormElement
  /** Begins the ids of the editor's fields and buttons. */
  prefix: string
  close(): void
  /** A save or another operation of the editor is under way. */
  busy(): boolean
}

export interface EditorGuard {
  /** Closes the editor when nothing changed, else asks. */
  requestClose(): void
  /** The fields as they stand now count as unchanged. */
  reset(): void
}

type Field = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement

function fieldValue(field: Field): unknown {
  if (field.type === 'checkbox' && 'checked' in field) return field.checked
  if ('files' in field && field.files) {
    return Array.from(field.files, ({ name, size, lastModified }) => [name, size, lastModified])
  }
  return field.value
}

export function createEditorGuard({ panel, form, prefix, close, busy }: EditorGuardOptions): EditorGuard {
  const snapshot = () => {
    const fields = [...form.elements].filter(
      (field): field is Field =>
        field.matches('input, select, textarea') &&
        field.id.startsWith(`${prefix}-`) &&
        // A widget in front of a field is filled a moment later than the field.
        !field.closest('[data-stand-in]'),
    )
    return JSON.stringify(fields.map(field => [field.id, fieldValue(field)]))
  }
  const isHidden = () => panel.hidden || form.hidden
  let start = snapshot()

  const notice = namedGroup('editor-notice', t('未保存的修改'))
  notice.hidden = true
  const keep = button(t('继续编辑'), () => {
    notice.hidden = true
    $(`#${prefix}-cancel`).focus()
  })
  keep.id = `${prefix}-keep-editing`
  const discard = button(t('放弃修改'), () => {
    if (busy()) return
    notice.hidden = true
    close()
  })
  discard.id = `${prefix}-discard-editing`
  notice.append(element('p', '', t('有尚未保存的修改，是否放弃？')), keep, discard)
  form.before(notice)

  const requestClose = () => {
    if (busy()) return
    if (snapshot() === start) {
      close()
      return
    }
    notice.hidden = false
    notice.scrollIntoView({ block: 'nearest' })
    keep.focus()
  }

  panel.addEventListener('keydown', event => {
    // Escape also ends the work of an input method.
    if (event.defaultPrevented || event.isComposing || isHidden() || busy()) return
    if ((event.ctrlKey || event.metaKey) && event.key.toLowerCase() === 's') {
      event.preventDefault()
      form.requestSubmit()
    } else if (event.key === 'Escape' && !(event.target as Element).closest('[aria-expanded="true"]')) {
      event.preventDefault()
      requestClose()
    }
  })

  registerLanguageSave(() => {
    if (isHidden()) return
    if (busy()) throw new Error(t('请等待当前操作完成后再切换语言。'))
    if (snapshot() !== start) throw new Error(t('请先保存当前任务的修改，再切换语言。'))
  })

  return {
    requestClose,
    reset() {
      start = snapshot()
      notice.hidden = true
    },
  }
}
