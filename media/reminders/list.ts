// The list of saved reminders. It is drawn anew while the operator works in it, and the focus stays on the same
// action of the same reminder.
import { t } from '../../common/i18n.ts'
import { $, actionIcon, button, element, focusFirst, isFocusLost } from '../../common/ui-actions.ts'
import type { ReminderState, ReminderTask } from '../records.ts'
import { formatMoment, progressText } from './texts.ts'

export interface ReminderActions {
  toggle(task: ReminderTask): void
  edit(task: ReminderTask): void
  copy(task: ReminderTask): void
  remove(task: ReminderTask): void
}

export interface ReminderList {
  /** An unchanged state draws nothing. */
  draw(state: ReminderState): void
  /** While a change is written no other one begins. Afterwards the list is drawn in full. */
  lock(isLocked: boolean): void
}

export function createReminderList(actions: ReminderActions): ReminderList {
  const list = $('#reminder-list')
  let drawn = ''
  let isLocked = false
  /** The action that had the focus when its button was disabled. */
  let lost: HTMLElement | undefined

  function createAction(task: ReminderTask, name: keyof ReminderActions, label: string): HTMLButtonElement {
    const made = button(label, () => actions[name](task))
    made.disabled = isLocked
    made.dataset.action = name
    return made
  }

  function createItem(task: ReminderTask, activeId: string | undefined): HTMLElement {
    const isActive = task.id === activeId
    const state = isActive ? 'active' : task.enabled ? 'enabled' : 'disabled'
    const item = element('li', 'reminder-item')
    item.dataset.taskId = task.id
    item.dataset.state = state
    const badge = element('span', 'tag', t({ active: '正在提醒', enabled: '已开启', disabled: '已关闭' }[state]))
    if (isActive) badge.dataset.state = 'live'
    const heading = element('div', 'reminder-name')
    heading.append(element('strong', '', task.title), badge)

    const meta = element('p', 'reminder-meta')
    if (state === 'enabled' && task.dueAt !== null) {
      meta.append(element('span', '', t('下次提醒 {0}', [formatMoment(task.dueAt)])), ' · ')
    }
    if (state === 'disabled') meta.append(element('span', '', task.clock), ' · ')
    meta.append(element('small', '', progressText(task)))

    const toggle = createAction(task, 'toggle', t(task.enabled ? '关闭提醒' : '开启提醒'))
    toggle.ariaPressed = String(task.enabled)
    toggle.ariaLabel = `${t('开启提醒')} · ${task.title}`
    const edit = actionIcon(createAction(task, 'edit', t('编辑')), 'edit')
    const copy = actionIcon(createAction(task, 'copy', t('复制')), 'copy')
    const remove = actionIcon(createAction(task, 'remove', t('删除')), 'trash')
    for (const quiet of [edit, copy, remove]) quiet.classList.add('text')
    remove.classList.add('danger')
    const buttons = element('div', 'reminder-actions')
    buttons.append(toggle, edit, copy, remove)
    item.append(heading, element('p', 'reminder-words', task.text), meta, buttons)
    return item
  }

  /** Goes from a button that has left the page to the one in its place. */
  function moveFocus(before: HTMLElement): void {
    const taskId = before.closest<HTMLElement>('[data-task-id]')?.dataset.taskId
    const item = [...list.children].find(each => (each as HTMLElement).dataset.taskId === taskId)
    const same = item?.querySelector<HTMLElement>(`[data-action="${before.dataset.action}"]`)
    // While the list is locked nobody takes it, and the next drawing tries again.
    focusFirst(same ?? $('#reminder-heading'))
  }

  function draw(state: ReminderState): void {
    const text = JSON.stringify(state)
    if (text === drawn) return
    drawn = text
    const { activeElement } = document
    const focused = list.contains(activeElement) ? (activeElement as HTMLElement) : lost
    list.replaceChildren(...state.tasks.map(task => createItem(task, state.active?.taskId)))
    if (focused && isFocusLost() && list.checkVisibility()) moveFocus(focused)
    if (!isLocked) lost = undefined
  }

  return {
    draw,
    lock(locked) {
      const { activeElement } = document
      if (locked) lost = list.contains(activeElement) ? (activeElement as HTMLElement) : undefined
      isLocked = locked
      drawn = ''
      for (const each of list.querySelectorAll('button')) each.disabled = locked
    },
  }
}
