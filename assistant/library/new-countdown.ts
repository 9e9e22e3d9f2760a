// The short form for a countdown that is wanted now. What else it can have is set in the countdown library.

import type { CountdownContent } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { storage } from '../../common/storage.ts'
import { button, element } from '../../common/ui-actions.ts'
import { openDialog } from '../dialog.ts'
import type { LibraryVisit } from './library-entries.ts'

type Countdown = CountdownContent & { title: string; duration: number }

interface NewCountdownOptions {
  visit: LibraryVisit
  /** Answers whether the save went well. */
  save(action: () => Promise<void>): Promise<boolean>
  pick(entry: Countdown): Promise<unknown>
  saved(): void
}

/**
 * Builds the form in a dialog and returns at once; the rest happens on submit. The countdown is
 * stored, then picked, and only when both went well does the dialog close and `saved` run.
 */
export function newCountdown({ visit, save, pick, saved }: NewCountdownOptions): void {
  const dialog = openDialog(t('新建倒计时'))
  const [form, body, footer] = [element('form'), element('div', 'dialog-body'), element('footer')]
  /** The list may refuse the countdown when it is stored already: the next try takes the same place. */
  const id = crypto.randomUUID()

  // `value` is assigned last, when the input already has its final type, and `rules` may replace
  // the text type before it.
  function addField(caption: string, value: string, rules: Partial<HTMLInputElement>): HTMLInputElement {
    const field = element('label', 'field')
    const input = Object.assign(element('input'), { type: 'text', autocomplete: 'off', ...rules, value })
    field.append(element('span', '', caption), input)
    body.append(field)
    return input
  }

  // `required` alone would accept spaces. The pattern asks for one visible character, so the
  // trimmed title is not empty.
  const notBlank = { required: true, pattern: String.raw`.*\S.*` }
  const title = addField(t('名称'), t('活动开始倒计时'), { name: 'title', maxLength: 80, ...notBlank })
  // Given in minutes: 0.0167 is about one second and 1440 is a whole day. Any fraction between
  // them is accepted.
  const limits = { type: 'number', min: '0.0167', max: '1440', step: 'any', required: true }
  const minutes = addField(t('分钟'), '10', { name: 'minutes', ...limits })
  const text = addField(t('提示文字'), t('活动即将开始，请稍候'), { name: 'text', maxLength: 160 })
  const finish = addField(t('结束文字'), t('活动开始'), { name: 'finish', maxLength: 160 })

  // Each try keeps the id but gets a new revision and time. Minutes become whole seconds, at least
  // one: 10 gives 600, 0.5 gives 30. An empty finish text falls back to the default, while the
  // prompt text may stay empty.
  const readTask = (): Countdown['task'] => ({
    id,
    revision: crypto.randomUUID(),
    updated: Date.now(),
    title: title.value.trim(),
    text: text.value,
    finish: finish.value || t('活动开始'),
    timing: 'duration',
    seconds: Math.max(1, Math.round(minutes.valueAsNumber * 60)),
    clock: '10:10',
    background: 'navy',
    music: 'none',
    volume: 50,
    showReminder: false,
  })

  async function submit(): Promise<void> {
    if (!visit.isActive() || visit.isResting()) return
    const task = readTask()
    const isSaved = await save(async () => {
      // Stored before it is picked, so a failed write adds nothing to the list. A second try has
      // the same key and overwrites the first record.
      await storage.write(access => access.put('countdowns', `task:${id}`, task))
      await pick({ kind: 'countdown', title: task.title, duration: task.seconds, task })
    })
    // Another dialog may have taken its place meanwhile.
    if (!isSaved || !form.isConnected) return
    dialog.close()
    saved()
  }

  // As a submit button it leaves the work to the form's submit event, which the Enter key raises
  // too, and which comes only after the browser has checked the fields.
  const submitButton = button(visit.isPinning ? t('保存并固定') : t('保存并加入待播'), () => {}, 'primary')
  submitButton.type = 'submit'
  form.addEventListener('submit', event => {
    event.preventDefault()
    void submit()
  })
  footer.append(submitButton)
  form.append(body, footer)
  dialog.append(form)
  title.focus()
  // The suggested name is selected, so typing replaces it.
  title.select()
}
