// The form in which the operator writes a reminder, with its picture and its times as they will be.
import { createEditorGuard } from '../../common/editor-guard.ts'
import { t } from '../../common/i18n.ts'
import { $, cutText, type FeedbackState, rememberFocus, writeHidden, writeText } from '../../common/ui-actions.ts'
import type { ReminderState, ReminderTask } from '../records.ts'
import { nextReminderTime, scaleValue } from '../reminders-schedule.ts'
import { reminderScene, usualBackground } from './scene.ts'
import { update } from './shared-state.ts'
import { formatMoment } from './texts.ts'

/** The kit's widgets. The screens load this module as well, and have no kit. */
export interface ReminderWidgets {
  renderReminderBadge(host: HTMLElement, count: number, active?: boolean): void
  enhanceTimeInput(input: HTMLInputElement, label: string): void
  enhanceTextColor(input: HTMLInputElement, label: string): void
}

export interface ReminderEditorOptions {
  widgets: ReminderWidgets
  report(text: string, state: FeedbackState): void
  fail(error: unknown): void
  /** The operator has gone back without saving. */
  closed(): void
  saved(state: ReminderState): void
}

export interface ReminderEditor {
  /** Without a task a new one begins; a copy becomes one when it is saved. */
  open(task?: ReminderTask, copy?: boolean): void
  isSaving(): boolean
  /** Says when the reminder would come if it were saved now. */
  renderTimes(): void
  /** What it holds counts as unchanged from now on. */
  leave(): void
}

/** Leaves room for the mark of a copy. */
const copiedTitleLength = 54

type Fields = Omit<ReminderTask, 'id' | 'revision' | 'completed' | 'dueAt'>

const newReminder = (): Fields => ({
  title: '',
  text: t('乘坐 21 点公交车的弟兄姊妹，可以提前离开。'),
  clock: '20:50',
  count: 2,
  durationSeconds: 30,
  intervalMinutes: 5,
  background: usualBackground,
  titleScale: 100,
  textScale: 100,
  enabled: false,
})

/** The fields in the order that all windows write, since they compare the records as text. */
function createTask(id: string, fields: Fields): ReminderTask {
  const { title, text, clock, count, durationSeconds, intervalMinutes, background, titleScale, textScale, enabled } =
    fields
  return {
    id,
    revision: crypto.randomUUID(),
    title,
    text,
    clock,
    count,
    durationSeconds,
    intervalMinutes,
    background,
    titleScale: scaleValue(titleScale),
    textScale: scaleValue(textScale),
    enabled,
    completed: 0,
    dueAt: enabled ? nextReminderTime(clock) : null,
  }
}

export function createReminderEditor(options: ReminderEditorOptions): ReminderEditor {
  const { widgets, report } = options
  const form = $<HTMLFormElement>('#reminder-form')
  const field = (name: string) => $<HTMLInputElement>(`#reminder-${name}`)
  const text = $<HTMLTextAreaElement>('#reminder-text')
  const scales = [field('title-scale'), field('text-scale')]
  const schedule = [field('clock'), field('count'), field('duration'), field('interval')]
  const presets = [...form.querySelectorAll<HTMLButtonElement>('.reminder-colors > button')]
  const paint = reminderScene($('#reminder-preview'), $('#reminder-preview-title'), $('#reminder-preview-text'))

  /** The stored task that is being edited, as it was when the editor opened. */
  let edited: Pick<ReminderTask, 'id' | 'revision'> | undefined
  let isSaving = false

  const guard = createEditorGuard({
    panel: $('#reminder-workspace'),
    form,
    prefix: 'reminder',
    close: options.closed,
    busy: () => isSaving,
  })

  const readFields = (): Fields => ({
    title: field('title').value.trim(),
    text: text.value.trim(),
    clock: field('clock').value,
    count: field('count').valueAsNumber,
    durationSeconds: field('duration').valueAsNumber,
    intervalMinutes: field('interval').valueAsNumber,
    background: field('background').value,
    titleScale: field('title-scale').valueAsNumber,
    textScale: field('text-scale').valueAsNumber,
    enabled: field('enabled').checked,
  })

  function writeFields(values: Fields): void {
    field('title').value = values.title
    text.value = values.text
    field('clock').value = values.clock
    field('count').valueAsNumber = values.count
    field('duration').valueAsNumber = values.durationSeconds
    field('interval').valueAsNumber = values.intervalMinutes
    field('background').value = values.background
    field('title-scale').valueAsNumber = scaleValue(values.titleScale)
    field('text-scale').valueAsNumber = scaleValue(values.textScale)
    field('enabled').checked = values.enabled
  }

  function renderTimes(): void {
    const line = $('#reminder-times')
    const isValid = schedule.every(each => each.value && each.validity.valid)
    writeHidden(line, !isValid)
    if (!isValid) return
    const { clock, count, durationSeconds, intervalMinutes } = readFields()
    const first = nextReminderTime(clock)
    const last = first + (count - 1) * (durationSeconds + intervalMinutes * 60) * 1000
    const moments = [first, last + durationSeconds * 1000].map(time => formatMoment(time, { seconds: true }))
    writeText(line, t('首次 {0}，预计 {1} 全部结束。', moments))
  }

  function renderPreview(): void {
    renderTimes()
    const fields = readFields()
    paint({ ...fields, text: fields.text || t('提醒内容预览') })
    for (const scale of scales) form.querySelector(`[for="${scale.id}"]`)!.textContent = `${scale.value}%`
    for (const preset of presets) preset.ariaPressed = String(preset.dataset.color === fields.background)
  }

  function setSaving(saving: boolean): void {
    isSaving = saving
    for (const id of ['close', 'cancel']) $<HTMLButtonElement>(`#reminder-${id}`).disabled = saving
    // The group alone would do for the form, but not for the widgets in front of its fields.
    for (const each of form.elements) (each as HTMLInputElement).disabled = saving
  }

  /** Puts the task first. A showing of the old version ends, and the loop starts the new one when it is due. */
  function store(state: ReminderState, fields: Fields): ReminderState {
    const stored = state.tasks.find(task => task.id === edited?.id)
    if (edited && stored?.revision !== edited.revision) throw new Error(t('提醒已被更新，请重新打开编辑。'))
    const task = createTask(edited?.id ?? crypto.randomUUID(), fields)
    return {
      tasks: [task, ...state.tasks.filter(each => each !== stored)],
      active: state.active?.taskId === task.id ? null : state.active,
    }
  }

  async function save(): Promise<void> {
    if (isSaving) return
    const fields = readFields()
    if (!fields.title || !fields.text) {
      report(t('请填写提醒名称和内容。'), 'error')
      return
    }
    const giveFocusBack = rememberFocus()
    setSaving(true)
    try {
      const saved = await update(state => store(state, fields))
      setSaving(false)
      options.saved(saved)
    } catch (error) {
      setSaving(false)
      giveFocusBack()
      options.fail(error)
    }
  }

  widgets.enhanceTimeInput(field('clock'), t('首次提醒时刻'))
  widgets.enhanceTextColor(field('background'), t('背景底色'))
  form.addEventListener('submit', event => {
    event.preventDefault()
    void save()
  })
  for (const each of schedule) each.addEventListener('input', renderTimes)
  for (const each of [text, field('background'), ...scales]) each.addEventListener('input', renderPreview)
  for (const preset of presets) {
    preset.addEventListener('click', () => {
      field('background').value = preset.dataset.color ?? usualBackground
      renderPreview()
    })
  }
  for (const step of form.querySelectorAll<HTMLButtonElement>('[data-scale-step]')) {
    step.addEventListener('click', () => {
      const scale = step.parentElement!.querySelector('input')!
      scale.valueAsNumber = scaleValue(scale.valueAsNumber + Number(step.dataset.scaleStep))
      scale.dispatchEvent(new Event('input', { bubbles: true }))
    })
  }
  $('#reminder-cancel').addEventListener('click', guard.requestClose)

  return {
    open(task, copy = false) {
      edited = task && !copy ? { id: task.id, revision: task.revision } : undefined
      form.reset()
      const fields = task ?? newReminder()
      const copied = { title: t('{0}（副本）', [cutText(fields.title, copiedTitleLength)]), enabled: false }
      writeFields(copy ? { ...fields, ...copied } : fields)
      renderPreview()
      guard.reset()
    },
    isSaving: () => isSaving,
    renderTimes,
    leave: guard.reset,
  }
}
