// The rows of the countdown tasks, and which of them a search finds.
import { t } from '../../common/i18n.ts'
import { $, button, createLongList, element, type LongRow, moveInList, renderIcon } from '../../common/ui-actions.ts'
import { backgrounds } from './backgrounds.ts'
import { countdownState, countdownTarget } from './timing.ts'
import { tracks } from './tracks.ts'
import { isSameVersion, type StoredTask } from './versions.ts'

/**
 * 'file' is no built-in background, so the name of the chosen file takes its place, or a general
 * label if there is none.
 */
const backgroundOf = ({ background, wallpaperName }: StoredTask): string =>
  t(backgrounds.get(background)) || wallpaperName || t('自选背景')

const musicOf = ({ music, soundtrackName }: StoredTask): string =>
  music === 'file' ? soundtrackName || t('自选音乐') : t(tracks.get(music)) || t('无音乐')

const timingOf = (task: StoredTask): string =>
  task.timing === 'clock' ? task.clock + t(' 开始') : countdownTarget(countdownState(task, { preview: true }))

/** Without signs that nobody sees; words stay apart. */
const normalize = (text: string): string =>
  text
    .normalize('NFKC')
    .toLocaleLowerCase()
    .replace(/\p{Cf}/gu, '')
    .replace(/\s+/g, ' ')
    .trim()

/** Every word of the search occurs somewhere in the task. */
export function findTasks(tasks: readonly StoredTask[], search: string): StoredTask[] {
  // An empty search becomes one empty word, which every text includes, so all tasks are found.
  // Since `normalize` leaves single spaces, no other empty words arise.
  const words = normalize(search).split(' ')
  return tasks.filter(task => {
    const { title, text, finish, clock, music, soundtrackName } = task
    // Names are searched as the operator reads them, in the language of the console. Missing ones
    // join as empty text, and the spaces keep a word from matching across two fields.
    const parts = [title, text, finish, clock, backgroundOf(task), t(tracks.get(music)), soundtrackName]
    const searched = normalize(parts.join(' '))
    return words.every(word => searched.includes(word))
  })
}

export interface TaskListActions {
  pick(task: StoredTask): void
  /** Opens the menu of the task at its button; from the keyboard it takes the focus. */
  openMenu(task: StoredTask, trigger: HTMLButtonElement, fromKeyboard: boolean): void
}

export interface TaskList {
  draw(tasks: readonly StoredTask[], selected: StoredTask | undefined): void
  /** The selected task, when the list shows it. */
  current(): HTMLElement | undefined
  focusFirst(): void
}

export function createTaskList({ pick, openMenu }: TaskListActions): TaskList {
  const list = $('#countdown-list')
  const longList = createLongList(list)
  // Asked anew each time, because every drawing makes new rows.
  const picks = () => [...list.querySelectorAll<HTMLElement>('.imported-file-pick')]

  function line(className: string, text: string): HTMLElement {
    const made = element('span', className, text)
    made.title = text
    return made
  }

  /** Its menu opens at the row too. */
  function createMenuButton(task: StoredTask, row: HTMLElement): HTMLButtonElement {
    const toggle = (event: MouseEvent) => {
      // Else the browser would show the system's menu, or close this one again.
      event.preventDefault()
      // A click by Enter or Space has a `detail` of 0, one by mouse at least 1. The type is
      // checked as well, since `contextmenu` may also carry 0.
      openMenu(task, more, event.type === 'click' && event.detail === 0)
    }
    const more = button('', toggle, 'countdown-task-more icon-only')
    renderIcon(more, 'more')
    more.title = t('更多')
    // Names the task, so that a screen reader can tell the buttons of the rows apart.
    more.ariaLabel = `${t('更多')} ${task.title}`
    more.ariaHasPopup = 'menu'
    more.ariaExpanded = 'false'
    row.addEventListener('contextmenu', toggle)
    return more
  }

  // Title, button and mark are there at once; the rest waits for `complete`. Selecting and moving
  // by keyboard therefore don't depend on it. It may run only once for a row, as each run appends
  // its parts again.
  function createRow(task: StoredTask, isCurrent: boolean): LongRow {
    const open = button('', () => pick(task), 'imported-file-pick')
    if (isCurrent) open.setAttribute('aria-current', 'true')
    const heading = element('span', 'countdown-task-heading')
    heading.append(line('imported-file-name', task.title))
    open.append(heading)
    const row = element('li', 'row')
    if (isCurrent) row.dataset.state = 'chosen'
    row.append(open)

    function complete(): void {
      heading.append(element('span', 'imported-file-meta', timingOf(task)))
      const media = `${backgroundOf(task)} · ${musicOf(task)}`
      open.append(line('countdown-task-text', task.text), line('countdown-task-media', media))
      row.append(createMenuButton(task, row))
    }
    return { element: row, complete }
  }

  // Listens on the list itself, so it outlasts the rows.
  list.addEventListener('keydown', event => moveInList(event, picks()))

  return {
    draw(tasks, selected) {
      // Compares versions, not ids: if an older version is selected, no row is marked and
      // `current` gives `undefined`.
      longList.show(tasks.map(task => createRow(task, isSameVersion(task, selected))))
      list.hidden = !tasks.length
    },
    current: () => list.querySelector<HTMLElement>('[aria-current]') ?? undefined,
    // Does nothing when the search finds no task.
    focusFirst: () => picks()[0]?.focus(),
  }
}
