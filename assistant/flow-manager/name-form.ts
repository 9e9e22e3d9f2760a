// The form in which a flow gets its name: a new one, a copy, one made of a document, or one that exists.

import { savedFlowPrefix } from '../../common/flow-records.ts'
import type { DeckDetails } from '../../common/frames/presentation.ts'
import { t } from '../../common/i18n.ts'
import { $, button, cutText, element } from '../../common/ui-actions.ts'
import { enhanceSelect } from '../../common/widgets/index.ts'
import { feedback, guarded } from '../busy.ts'
import { renameFlow } from '../list/flows.ts'
import { selectFlow } from '../list/managing.ts'
import { joined } from '../panel/row-parts.ts'
import { showReadiness } from '../readiness/dialog.ts'
import { type FlowForm, state } from '../state.ts'
import { focusFlow } from './flow-list.ts'
import { openFlow } from './leaving.ts'

/**
 * The limit is applied twice: maxLength holds back typing, while cutText shortens names set by
 * script, which maxLength does not touch.
 */
const nameLimit = 80
const detail = $('#flow-manager-detail')

/**
 * The texts go through t only when a form is drawn, so they follow the language of that moment.
 */
const forms = {
  new: { heading: '新建流程', submit: '新建并打开' },
  copy: { heading: '复制流程', submit: '复制并打开' },
  last: { heading: '从上次复制', submit: '复制并打开' },
  rename: { heading: '重命名流程', submit: '保存' },
  document: { heading: '从已有文档新建流程', submit: '新建并打开' },
} as const

/**
 * The label encloses its control, so the two belong together without an id.
 */
function field(caption: string, control: HTMLElement): HTMLElement {
  const label = element('label', 'field')
  label.append(element('span', '', caption), control)
  return label
}

/**
 * chosen reads the select at each call, so an answer kept from before a change is out of date.
 */
interface DocumentChoice {
  select: HTMLSelectElement
  chosen(): DeckDetails | undefined
}

/** The name follows the choice until somebody types another one. */
function documentChoice(documents: readonly DeckDetails[], name: HTMLInputElement): DocumentChoice {
  const select = element('select')
  select.id = 'flow-manager-document'
  select.required = true
  // Selected at the start and disabled, so it can't be picked again once a document was chosen.
  const none = new Option(t('请选择文档'), '', true, true)
  none.disabled = true
  const choices = documents.map(({ deckId, title, pages }) => new Option(joined(title, t('{0} 页', [pages])), deckId))
  select.append(none, ...choices)
  const chosen = () => documents.find(({ deckId }) => deckId === select.value)
  // The title filled in last. Choosing A and then B turns the name from A to B; after typing
  // "Mine", choosing C leaves "Mine". Clearing the name lets it follow again.
  let given = ''
  select.addEventListener('change', () => {
    // Cut before it is compared and kept, otherwise a long title would never equal what stands in
    // the field.
    const title = cutText(chosen()?.title ?? '', nameLimit)
    if (!name.value.trim() || name.value === given) name.value = title
    given = title
  })
  return { select, chosen }
}

/**
 * For cancelling and for a finished rename. Creating and copying leave through openFlow instead,
 * which closes the whole workspace.
 */
export function leaveForm(): void {
  selectFlow()
  focusFlow()
}

export function showNameForm({ kind, source, documents = [] }: FlowForm): void {
  const heading = element('h3', '', t(forms[kind].heading))
  const cancel = button(t('取消'), leaveForm)
  // Without documents there is nothing to choose, so the only control is the way back, and it
  // takes the focus.
  if (kind === 'document' && !documents.length) {
    const empty = element('div', 'flow-form')
    empty.append(heading, element('p', '', t('还没有演示文档')), cancel)
    detail.replaceChildren(empty)
    cancel.focus()
    return
  }

  const name = element('input')
  name.name = 'name'
  name.type = 'text'
  name.required = true
  name.maxLength = nameLimit
  name.autocomplete = 'off'
  const isCopy = kind === 'copy' || kind === 'last'
  // The wording of a copy is added before the cut, so it counts towards the limit.
  if (source) name.value = cutText(isCopy ? t('{0} 副本', [source.name]) : source.name, nameLimit)

  const includeTemporary = element('input')
  includeTemporary.type = 'checkbox'
  includeTemporary.name = 'includeTemporary'
  // The box is built for each kind, but shown and read for the two kinds of copy only. A plain
  // copy of a legacy list starts without it.
  includeTemporary.checked = kind === 'last' || !state.isLegacy
  const temporary = element('label', 'check')
  temporary.append(includeTemporary, t('包含本场临时插入的项目'))

  // The press does nothing itself: as a submit button it raises the form's submit event, the same
  // way that Enter takes.
  const submit = button(t(forms[kind].submit), () => {}, 'primary')
  submit.type = 'submit'
  // From here on this name hides the global document in the whole function.
  const document = kind === 'document' ? documentChoice(documents, name) : undefined
  if (document) {
    submit.disabled = true
    document.select.addEventListener('change', () => {
      submit.disabled = !document.chosen()
    })
  }

  // What it throws is reported by guarded, and the form stays as it was filled in.
  async function save(): Promise<void> {
    const given = name.value.trim()
    if (!given) throw new Error(t('请输入流程名称。'))
    if (kind === 'rename') {
      if (!source) return
      await renameFlow(source.id, given)
      leaveForm()
      feedback(t('流程名称已更新。'))
      return
    }
    const deck = document?.chosen()
    // Each attempt makes a new id. A plain new flow hands over its name alone; a copy adds its
    // source and the box, and a copy of the last one is marked as such too.
    const isOpen = await openFlow(savedFlowPrefix + crypto.randomUUID(), {
      name: given,
      ...(isCopy && source && { copy: true, sourceId: source.id, includeTemporary: includeTemporary.checked }),
      ...(kind === 'last' && { fromLast: true }),
      ...(deck && { document: deck }),
    })
    // This must follow openFlow, which closes the dialog on its way out.
    if (isOpen && kind === 'last') showReadiness()
  }

  const form = element('form', 'flow-form')
  // The message for an empty name is the program's own, in the language of the interface.
  form.noValidate = true
  const actions = element('div', 'flow-actions')
  actions.append(cancel, submit)
  form.append(
    heading,
    ...(document ? [field(t('选择已有文档'), document.select)] : []),
    field(t('流程名称'), name),
    ...(isCopy ? [temporary] : []),
    actions,
  )
  form.addEventListener('submit', async event => {
    // Otherwise the browser would send the form and load a page.
    event.preventDefault()
    if (!(await guarded(save))) name.focus()
  })
  // The form has to be in the page before anything in it can take the focus.
  detail.replaceChildren(form)
  if (document) {
    enhanceSelect(document.select)
    document.select.focus()
  } else {
    name.focus()
    // Selected, so that typing replaces the suggested name.
    name.select()
  }
}
