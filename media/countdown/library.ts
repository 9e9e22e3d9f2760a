// The countdown workspace of the console: the saved tasks, which of them is selected, and what can be done with them.
import type { CountdownFrame } from '../../common/frames/media.ts'
import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import type { Screens } from '../../common/screens.ts'
import { change, followed } from '../../common/signals.ts'
import { localState } from '../../common/storage.ts'
import {
  $,
  answerOf,
  type FeedbackState,
  setupSearchKeys,
  showFeedback,
  writeHidden,
  writeText,
} from '../../common/ui-actions.ts'
import { createTaskEditor } from './editor.ts'
import { createTaskList, findTasks } from './list.ts'
import { createTaskMenu, type TaskActions } from './task-menu.ts'
import { isSameVersion, readTasks, readVersion, type StoredTask, writeTask } from './versions.ts'

export interface CountdownWorkspaceOptions {
  /** Says which task's version the screens still need. */
  screens: Screens
}

export interface CountdownWorkspace {
  /** Reads the tasks once. */
  open(): Promise<void>
  /**
   * Also remembers the choice for the next start; `undefined` clears it.
   */
  select(task: StoredTask | undefined): void
  /** Reads the tasks again after another part of the console has written them. */
  refreshLibrary(): Promise<void>
  /** The selected task. Its files are read where they are needed. */
  current(): StoredTask | undefined
  /** False when the task's version is gone. */
  selectLive(state: CountdownFrame): Promise<boolean>
}

const selectedKey = 'hanxing-countdown-selection'

/** A selection that can't be remembered still holds in this window. */
function saveSelection(task: StoredTask | undefined): void {
  // Only the id is kept, so the selection outlives new versions of its task.
  try {
    if (task) localState.setItem(selectedKey, task.id)
    else localState.removeItem(selectedKey)
  } catch {}
}

export function createCountdownWorkspace({ screens }: CountdownWorkspaceOptions): CountdownWorkspace {
  const search = $<HTMLInputElement>('#countdown-search')
  const create = $('#countdown-create')
  // `selected` is held apart from `tasks` because it may be a version that the list doesn't have,
  // as after `selectLive`.
  const state = followed<{ tasks: readonly StoredTask[]; selected?: StoredTask; isLoaded: boolean }>({
    tasks: [],
    selected: undefined,
    isLoaded: false,
  })
  // Shared by all calls of `open`, and emptied when reading fails so that the next call tries
  // again.
  let loading: Promise<void> | undefined

  const report = (message = '', state?: FeedbackState) => showFeedback($('#countdown-feedback'), message, state)

  const editor = createTaskEditor({
    sent: screens.sent,
    saved(task) {
      // The saved task goes to the front and takes the place of its earlier version: with a, b, c,
      // saving b gives b, a, c.
      state.tasks = [task, ...state.tasks.filter(({ id }) => id !== task.id)]
      // Must come before `select`, which draws the list: an old search could hide the task just
      // saved.
      search.value = ''
      select(task)
      report(t('倒计时任务已保存。'), 'success')
    },
    focusLibrary,
  })
  const actions: TaskActions = {
    edit: task => editor.open(task),
    copy: task => editor.open(task, true),
    remove: askToDelete,
  }
  const menu = createTaskMenu(actions)
  const list = createTaskList({
    pick(task) {
      // Clears the last message. The focus is set last, because `select` draws new rows and the
      // clicked one is replaced.
      report()
      select(task)
      focusLibrary()
    },
    openMenu: menu.open,
  })

  function render(): void {
    // The menu belongs to a button in a row that is about to be replaced.
    menu.close()
    const { tasks, selected } = state
    const found = findTasks(tasks, search.value)
    list.draw(found, selected)
    const hasTasks = tasks.length > 0
    // Looks through all tasks, not just those found, so a selected task that the search hides can
    // still be edited, copied, deleted and located. An outdated version doesn't count as listed.
    const isListed = tasks.some(task => isSameVersion(task, selected))
    writeHidden(create, !hasTasks)
    // Waits for the first reading, else the console would claim to have no tasks while they are
    // still being read.
    writeHidden($('#countdown-empty'), !state.isLoaded || hasTasks)
    writeHidden($('.countdown-search-row'), !hasTasks)
    // With a search "3 / 12", without one "12"; blanks alone are no search.
    const counts = search.value.trim() ? `${found.length} / ${tasks.length}` : tasks.length
    writeText($('#countdown-list-count'), counts + t(' 个任务'))
    writeHidden($('#countdown-clear-search'), !search.value)
    writeHidden($('#countdown-search-empty'), !hasTasks || found.length > 0)
    $<HTMLButtonElement>('#countdown-locate').disabled = !isListed
    writeHidden($('#countdown-task-actions'), !isListed)
    writeText($('#countdown-selected-title'), selected?.title ?? '')
  }

  function select(task: StoredTask | undefined): void {
    state.selected = task
    saveSelection(task)
    render()
  }

  /** To where the selected task is, else to what begins one. */
  function focusLibrary(): void {
    // A search may hide the selected row, and without tasks `create` is hidden too, so each step
    // falls back on something that can take the focus.
    const target = list.current() ?? (create.hidden ? $('#countdown-create-empty') : create)
    target.focus({ preventScroll: true })
  }

  function find(text: string): void {
    search.value = text
    render()
  }

  async function load(): Promise<void> {
    try {
      state.tasks = await readTasks()
    } catch {
      loading = undefined
      report(t('无法读取倒计时任务，请检查本机存储。'))
      return
    }
    state.isLoaded = true
    report()
    const savedId = localState.getItem(selectedKey)
    // A selection made during the reading stays. Otherwise the remembered task is chosen, then the
    // first; an empty list selects nothing.
    if (state.selected) render()
    else select(state.tasks.find(({ id }) => id === savedId) ?? state.tasks[0])
  }

  function open(): Promise<void> {
    loading ??= load()
    return loading
  }

  async function askToDelete(task: StoredTask): Promise<void> {
    $('#countdown-delete-name').textContent = task.title
    if ((await answerOf($('#countdown-delete-dialog'))) === 'delete') await deleteTask(task)
  }

  async function deleteTask(task: StoredTask): Promise<void> {
    try {
      // No new version means deletion. The list changes only after this succeeds, so a failure
      // leaves the task in its row.
      await writeTask(undefined, task, screens.sent())
    } catch (error) {
      report(interfaceErrorMessage(error, '无法删除任务。'))
      return
    }
    state.tasks = state.tasks.filter(({ id }) => id !== task.id)
    // Only the loss of the selected task moves the selection, to the first one left. Either branch
    // draws the list, which must happen before the focus is set.
    if (state.selected?.id === task.id) select(state.tasks[0])
    else render()
    report(t('倒计时任务已删除。'), 'success')
    focusLibrary()
  }

  search.addEventListener('input', render)
  setupSearchKeys(search, list.focusFirst)
  $('#countdown-clear-search').addEventListener('click', () => {
    find('')
    search.focus()
  })
  $('#countdown-locate').addEventListener('click', () => {
    // Without the search the row is back in the list, so `current` can find it.
    find('')
    list.current()?.scrollIntoView({ block: 'nearest' })
    focusLibrary()
  })
  for (const each of [create, $('#countdown-create-empty')]) {
    // Waits for the reading, which replaces `tasks` as a whole and could drop a task saved in the
    // meantime.
    each.addEventListener('click', () => void open().then(() => editor.open()))
  }
  const withSelected = (id: string, act: (task: StoredTask) => void) => {
    $(id).addEventListener('click', () => {
      // Read at the click, so the button acts on the selection of that moment.
      if (state.selected) act(state.selected)
    })
  }
  withSelected('#countdown-edit', actions.edit)
  withSelected('#countdown-copy', actions.copy)
  withSelected('#countdown-delete', actions.remove)

  return {
    open,
    select,
    async refreshLibrary() {
      // Unlike `open`, passes a failed reading on to the caller. The selection stays, even if its
      // version is no longer in the list.
      change(state, { tasks: await readTasks(), isLoaded: true })
      render()
    },
    current: () => state.selected,
    async selectLive(frame) {
      // Finds the very version of the frame, which may be older than the one listed. If it is
      // gone, the selection stays as it was.
      const task = await readVersion(frame)
      if (task) select(task)
      return task !== undefined
    },
  }
}
