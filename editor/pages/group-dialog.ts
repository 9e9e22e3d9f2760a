// Asks for the name of a group, for one of the groups, or whether something is really meant.

import { t } from '../../common/i18n.ts'
import { createFormDialog, element } from '../../common/ui-actions.ts'
import { enhanceSelect } from '../../common/widgets/kit.ts'
import { groupNameLimit } from '../../slides/document-rules.ts'

export interface GroupQuestion {
  title: string
  /** Of the button that answers. */
  action: string
  /** Of the field; without it the question asks for a confirmation. */
  label?: string
  value?: string
  /** Makes the field a choice. */
  options?: readonly (readonly [id: string, name: string])[]
  message?: string
  /** Takes the focus afterwards, if it can be seen. */
  anchor?: HTMLElement | null
}

const dialogId = 'slide-group-dialog'
const messageId = 'slide-group-dialog-message'
/** Longer lists can be searched. */
const compactOptions = 10

interface AnswerField {
  element: HTMLElement
  control: HTMLInputElement | HTMLSelectElement
}

function createField({ label, value = '', options }: GroupQuestion): AnswerField | undefined {
  if (label === undefined) return undefined
  const control = element(options ? 'select' : 'input')
  if (control instanceof HTMLSelectElement) {
    control.append(...options!.map(([id, name]) => new Option(name, id)))
    control.toggleAttribute('data-compact-select', options!.length <= compactOptions)
  } else {
    const placeholder = t('输入分组名称')
    Object.assign(control, { maxLength: groupNameLimit, required: true, autocomplete: 'off', placeholder })
  }
  control.value = value
  const field = element('label', 'field')
  field.append(element('span', undefined, label), control)
  return { element: field, control }
}

/** The typed name, the chosen id, true for a confirmation, or null. */
export async function askGroup(question: GroupQuestion): Promise<string | true | null> {
  // One that has just been answered may still be there, closed.
  if (document.querySelector(`#${dialogId}[open]`)) return null
  const { title, action, value = '', message = '', anchor } = question
  const field = createField(question)
  const text = element('p', undefined, message)
  text.id = messageId
  const confirm = element('button', field ? 'primary' : 'danger', action)

  let answer: string | true | null = null
  const typed = () => field?.control.value.trim() ?? ''
  const isAcceptable = () => !field || (typed() !== '' && typed() !== value)
  const isListOpen = () => dialog.querySelector('[role="combobox"][aria-expanded="true"]') !== null
  const closing = Promise.withResolvers<void>()
  const { dialog, form, cancel, open } = createFormDialog({
    id: dialogId,
    className: dialogId,
    title,
    content: [field?.element ?? text],
    confirm,
    submit() {
      if (!isAcceptable() || isListOpen()) return
      answer = field ? typed() : true
      dialog.close()
    },
    closed: closing.resolve,
    focusElsewhere: () => anchor?.focus({ preventScroll: true }),
  })
  if (!field) {
    dialog.role = 'alertdialog'
    dialog.setAttribute('aria-describedby', messageId)
  }
  const update = () => {
    confirm.disabled = !isAcceptable()
  }
  update()
  form.addEventListener('input', update)
  form.addEventListener('change', update)

  const choice = field?.control instanceof HTMLSelectElement ? enhanceSelect(field.control) : undefined
  open(field?.control ?? cancel)
  if (field?.control instanceof HTMLInputElement) field.control.select()
  await closing.promise
  choice?.dispose()
  return answer
}
