// The reminder workspace over the console, its entry in the rail and the bar that says what shows now.
import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import {
  $,
  answerOf,
  closeWorkspace,
  type FeedbackState,
  openWorkspace,
  rememberFocus,
  setFeedbackState,
  writeHidden,
  writeText,
} from '../../common/ui-actions.ts'
import type { ReminderState, ReminderTask } from '../records.ts'
import { advanceReminders, emptyState, nextReminderTime } from '../reminders-schedule.ts'
import { createReminderEditor, type ReminderWidgets } from './editor.ts'
import { createReminderList } from './list.ts'
import { poll, readReminders, update } from './shared-state.ts'
import { countdownText, outlookText, showingText } from './texts.ts'

/** A changed version, which an editor that is open on the old one will not write over. */
const changed = (task: ReminderTask, fields: Partial<ReminderTask>): ReminderTask => ({
  ...task,
  revision: crypto.randomUUID(),
  ...fields,
})

const toggled = (task: ReminderTask): ReminderTask =>
  task.enabled
    ? changed(task, { enabled: false })
    : changed(task, { enabled: true, completed: 0, dueAt: nextReminderTime(task.clock) })

/** `isSeen` tells whether people see what covers the screens now. */
export function setupReminders(widgets: ReminderWidgets, isSeen: () => boolean): void {
  const panel = $('#reminder-workspace')
  const opener = $<HTMLButtonElement>('#reminder-open')
  const heading = $('#reminder-heading')
  const dialog = $<HTMLDialogElement>('#reminder-delete-dialog')
  let state = emptyState()
  let isChanging = false

  const report = (text = '', kind: FeedbackState = '') => {
    const line = $('#reminder-status')
    if (line.textContent !== text || line.dataset.feedback !== kind) setFeedbackState(line, text, kind)
  }
  const fail = (error: unknown) => report(interfaceErrorMessage(error, '提醒设置保存失败，请重试。'), 'error')

  const editor = createReminderEditor({
    widgets,
    report,
    fail,
    closed() {
      showList()
      report()
      $('#reminder-create').focus()
    },
    saved(stored) {
      state = stored
      showList()
      report(t('已保存提醒。'), 'success')
      $('#reminder-create').focus()
    },
  })
  const list = createReminderList({
    toggle: task => void change(task.id, toggled),
    edit: task => edit(task),
    copy: task => edit(task, true),
    async remove(task) {
      if (isChanging || dialog.open) return
      $('#reminder-delete-name').textContent = task.title
      if ((await answerOf(dialog)) === 'delete') await change(task.id, () => undefined)
    },
  })

  function showView(isEditing: boolean, title: string): void {
    heading.textContent = title
    for (const id of ['form', 'cancel', 'save']) $(`#reminder-${id}`).hidden = !isEditing
    for (const id of ['library', 'close', 'create']) $(`#reminder-${id}`).hidden = isEditing
  }

  function showList(): void {
    showView(false, t('定时自动提醒'))
    editor.leave()
    drawList()
  }

  function edit(task?: ReminderTask, copy = false): void {
    showView(true, t(copy ? '复制提醒' : task ? '编辑提醒' : '新建提醒'))
    report()
    editor.open(task, copy)
    panel.scrollTop = 0
    $('#reminder-title').focus({ preventScroll: true })
  }

  function drawList(): void {
    const { tasks, active } = state
    writeHidden($('#reminder-live'), !active)
    if (active) writeText($('#reminder-live-message'), showingText(active, isSeen()))
    writeHidden($('#reminder-empty'), tasks.length > 0)
    list.draw(state)
  }

  /** Writes a change of one task, without one its removal, and lets the schedule follow at once. */
  async function change(id: string, apply: (task: ReminderTask) => ReminderTask | undefined): Promise<void> {
    if (isChanging) return
    isChanging = true
    report()
    list.lock(true)
    try {
      state = await update(({ tasks, active }) => {
        if (!tasks.some(task => task.id === id)) throw new Error(t('该提醒已被移除，请重新选择。'))
        const next = tasks.flatMap(task => (task.id === id ? (apply(task) ?? []) : task))
        return advanceReminders({ tasks: next, active })
      })
    } catch (error) {
      fail(error)
    }
    isChanging = false
    list.lock(false)
    drawList()
    renderConsole()
  }

  /** Ends all showings of the task that is on the screens. */
  async function stop(): Promise<void> {
    if (!state.active) return
    const giveFocusBack = rememberFocus()
    await change(state.active.taskId, task => changed(task, { enabled: false }))
    // The button has left with the showing.
    giveFocusBack(panel.hidden ? opener : heading)
  }

  /** What the console shows beside its workspaces. */
  function renderConsole(): void {
    const { tasks, active } = state
    widgets.renderReminderBadge($('#reminder-open-status'), tasks.filter(task => task.enabled).length, active !== null)
    const outlook = outlookText(state)
    if (opener.title !== outlook) opener.title = outlook
    writeHidden($('#reminder-console-status'), !active)
    document.body.classList.toggle('reminder-shown', active !== null)
    document.body.classList.toggle('reminder-unseen', active !== null && !isSeen())
    if (active) writeText($('#reminder-console-message'), countdownText(active, isSeen()))
  }

  async function open(): Promise<void> {
    opener.disabled = true
    report()
    try {
      // The loop's first answer may still be on its way.
      state = await readReminders()
      openWorkspace(panel)
      if (state.tasks.length) showList()
      else edit()
    } catch (error) {
      openWorkspace(panel)
      showList()
      fail(error)
    }
    opener.disabled = false
  }

  function close(): void {
    if (editor.isSaving()) return
    closeWorkspace(panel)
    opener.focus()
  }

  opener.addEventListener('click', () => void open())
  $('#reminder-close').addEventListener('click', close)
  $('#reminder-create').addEventListener('click', () => edit())
  for (const id of ['reminder-stop', 'reminder-console-stop']) $(`#${id}`).addEventListener('click', () => void stop())

  /** What the loop has reported, until it goes on. */
  let loopFailure = ''
  const receive = (next: ReminderState) => {
    if (loopFailure && loopFailure === $('#reminder-status').textContent) report()
    loopFailure = ''
    state = next
    renderConsole()
    window.reminderWindowControl?.sync()
    if (panel.hidden) return
    drawList()
    // What is today's time of day while it is written may be tomorrow's a moment later.
    editor.renderTimes()
  }
  poll(receive, error => {
    fail(error)
    loopFailure = $('#reminder-status').textContent
  })
}
