// Asks for the name of a group, for one of the groups, or whether something is really meant.

import { t } from '../../common/i18n.ts'
import { button, dialogFrame, element } from '../../common/ui-actions.ts'
import { enhanceSelect } from '../../common/widgets/kit.ts'
import { groupNameLimit } from '../../slides/document-rules.ts'
import type { GroupQuestion, PageOperations } from '../types.ts'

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

export function createGroupDialog(): Pick<PageOperations, 'askGroup'> {
  const dialog = element('dialog', 'slide-group-dialog')
  dialog.id = 'slide-group-dialog'
  document.body.append(dialog)
  let isAsking = false

  const isListOpen = () => dialog.querySelector('[role="combobox"][aria-expanded="true"]') !== null

  function ask(question: GroupQuestion): Promise<string | true | null> {
    const { title, action, value = '', message = '', anchor } = question
    const field = createField(question)
    const text = element('p', undefined, message)
    text.id = messageId
    const cancel = button(t('取消'), () => dialog.close())
    const submit = element('button', field ? 'primary' : 'danger', action)
    const form = element('form')
    form.append(...dialogFrame(dialog, title, [field?.element ?? text], [cancel, submit]))
    dialog.replaceChildren(form)
    dialog.role = field ? 'dialog' : 'alertdialog'
    if (field) dialog.removeAttribute('aria-describedby')
    else dialog.setAttribute('aria-describedby', messageId)

    let answer: string | true | null = null
    const typed = () => field?.control.value.trim() ?? ''
    const isAcceptable = () => !field || (typed() !== '' && typed() !== value)
    const update = () => {
      submit.disabled = !isAcceptable()
    }
    update()
    form.addEventListener('input', update)
    form.addEventListener('change', update)
    form.addEventListener('submit', event => {
      event.preventDefault()
      if (!isAcceptable() || isListOpen()) return
      answer = field ? typed() : true
      dialog.close()
    })

    const choice = field?.control instanceof HTMLSelectElement ? enhanceSelect(field.control) : undefined
    dialog.showModal()
    if (field?.control instanceof HTMLInputElement) field.control.select()
    ;(field?.control ?? cancel).focus()
    return new Promise(resolve => {
      dialog.addEventListener(
        'close',
        () => {
          choice?.dispose()
          dialog.replaceChildren()
          if (anchor?.checkVisibility()) anchor.focus({ preventScroll: true })
          resolve(answer)
        },
        { once: true },
      )
    })
  }

  return {
    async askGroup(question) {
      if (isAsking) return null
      isAsking = true
      try {
        return await ask(question)
      } finally {
        isAsking = false
      }
    },
  }
}
