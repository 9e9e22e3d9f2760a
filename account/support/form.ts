// The form for a new ticket, or for a reply to one. What is written lives in a draft, which outlives the form.
import type { SupportSending } from '../../common/account-records.ts'
import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import { button, element, rescueFocus, showFeedback } from '../../common/ui-actions.ts'
import { createSupportEditor, encodeSupportDraft, type SupportDraft, supportHasContent } from '../support-editor.ts'
import { ask, draftOf, type SupportState } from './state.ts'

export interface SupportFormOptions {
  state: SupportState
  /** The ticket that is answered; without it the form makes a new one. */
  ticketId?: number
  /** `state.isBusy` has changed. */
  draw(): void
  /** Takes the service's answer. */
  sent(answer: unknown): void
}

/**
 * The keys are what a draft keeps and what is sent; the labels are translated only for display.
 */
const categories = {
  projection: '投屏与显示',
  editor: '幻灯片与编辑',
  account: '账号与授权',
  other: '其他问题',
}

/**
 * The label encloses its control, so the caption names it and a click on the caption reaches it
 * without an id.
 */
function createField(caption: string, control: HTMLElement): HTMLLabelElement {
  const field = element('label', 'field')
  field.append(element('span', '', caption), control)
  return field
}

function createHeadFields({ title, category }: SupportDraft) {
  const titleField = element('input')
  titleField.required = true
  titleField.maxLength = 120
  titleField.value = title
  const categoryField = element('select')
  categoryField.append(...Object.entries(categories).map(([id, label]) => new Option(t(label), id)))
  // Set after the options are in, because a select takes only a value that one of its options has.
  categoryField.value = category
  return { titleField, categoryField }
}

/**
 * Every field starts from the draft and writes back to it, so the form can be thrown away and
 * built again without loss. A reply has neither title nor category fields in the form.
 */
export function createSupportForm({ state, ticketId, draw, sent }: SupportFormOptions): HTMLFormElement {
  const isNew = ticketId === undefined
  const draft = draftOf(state, ticketId)
  const form = element('form', 'support-form')
  // The form says itself what is missing.
  form.noValidate = true
  const { titleField, categoryField } = createHeadFields(draft)

  function change(): void {
    // Each change makes the draft a new message to the service. Sending it again unchanged, as
    // after a lost answer, repeats the operation, and the service can tell that it is the same
    // one.
    draft.operation = crypto.randomUUID()
    if (isNew) Object.assign(draft, { title: titleField.value, category: categoryField.value })
  }

  const editor = createSupportEditor({
    label: t(isNew ? '问题说明' : '补充说明'),
    placeholder: t(isNew ? '请描述你做了什么、预期结果和实际发生的情况。' : '输入想补充的内容'),
    t,
    draft,
    enabled: state.canAttach,
    onChange: change,
  })
  const status = element('p')
  status.role = 'status'
  showFeedback(status)
  const submitLabel = t(isNew ? '提交反馈' : '发送回复')
  const submit = button(submitLabel, () => {}, 'primary')
  // The submit listener does the work, so the button's own action is empty and the Enter key in
  // the title takes the same path.
  submit.type = 'submit'

  function setBusy(isBusy: boolean): void {
    // Set before draw(), which reads it.
    state.isBusy = isBusy
    for (const control of [titleField, categoryField, submit]) control.disabled = isBusy
    editor.setDisabled(isBusy)
    submit.textContent = isBusy ? t('正在发送反馈…') : submitLabel
    draw()
  }

  async function send(): Promise<void> {
    const { account } = state
    setBusy(true)
    showFeedback(status)
    try {
      const { title, category, operation, blocks, files } = draft
      // Inside the try, so a file that can't be read is told in the form like a failed sending.
      const encoded = await encodeSupportDraft(blocks, files)
      const sending: SupportSending = { title, category, operation, ...encoded, ...(isNew ? {} : { id: ticketId }) }
      const answer = await ask('send', sending)
      // The account has changed during the sending: state and drafts belong to another one now and
      // are left alone.
      if (account !== state.account) return
      // Deleted only after the service has answered; after a failure the draft is still there for
      // another try.
      state.drafts.delete(ticketId ?? 'new')
      // The form has done its work: it stays disabled until something else takes its place.
      state.isBusy = false
      draw()
      sent(answer)
    } catch (error) {
      if (account !== state.account) return
      setBusy(false)
      showFeedback(status, interfaceErrorMessage(error))
      // Only after setBusy(false), since a disabled button can't take the focus.
      rescueFocus(submit)
    }
  }

  form.addEventListener('submit', event => {
    event.preventDefault()
    if (state.isBusy) return
    // A title of spaces counts as none. A reply needs content alone.
    if (supportHasContent(draft.blocks) && (!isNew || draft.title.trim())) return void send()
    showFeedback(status, t('请填写标题和问题说明，或输入回复内容。'))
    editor.field.focus()
  })
  // Text and files report their changes through the editor's onChange; these two fields have to do
  // it themselves.
  titleField.addEventListener('input', change)
  categoryField.addEventListener('change', change)

  if (isNew) {
    const head = element('div', 'support-head-fields')
    head.append(createField(t('标题'), titleField), createField(t('问题类型'), categoryField))
    form.append(head)
  }
  const hint = state.canAttach
    ? '可粘贴截图或添加 PNG、JPEG、PDF、TXT、LOG 文件。最多 3 个，每个不超过 3 MB，合计不超过 6 MB。'
    : '附件上传暂不可用，可先发送文字。'
  const foot = element('footer')
  foot.append(status, submit)
  form.append(editor.container, element('small', '', t(hint)), foot)
  return form
}
