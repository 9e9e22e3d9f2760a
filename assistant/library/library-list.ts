// The list of the library: one kind of content, with a debounced field to find it by.

import { hymnFormats, kinds } from '../../common/flow-records.ts'
import type { HymnFormat } from '../../common/frames/hymn.ts'
import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import {
  actionIcon,
  button,
  createLongList,
  element,
  isFocusLost,
  type LongRow,
  searchBox,
  selectOf,
} from '../../common/ui-actions.ts'
import { guarded } from '../busy.ts'
import { given } from '../given.ts'
import type { AddOptions } from '../list/adding.ts'
import { normalize, sameSource } from '../list/cues.ts'
import { isPinned } from '../list/shortcuts.ts'
import type { AssistantOptions, HymnCue } from '../options.ts'
import { joined, titleLine } from '../panel/row-parts.ts'
import { state } from '../state.ts'
import { type LibraryEntry, type LibraryKind, type LibraryVisit, readEntries } from './library-entries.ts'

/**
 * The pause after the last change before a search for songs starts.
 */
const delayMs = 180
/**
 * Rows shown for one search. One more is asked for, to learn whether there are others.
 */
const mostSongs = 60

/**
 * The search knows nothing of rows: it hands over songs or a text, and the list decides how they
 * look.
 */
interface SongSearchOptions {
  field: HTMLInputElement
  searchHymns: AssistantOptions['searchHymns']
  show(songs: readonly HymnCue[], note: string): void
  /** In place of the songs. */
  report(text: string): void
}

/** Finds songs while their name is typed, and begins at once. Answers the choice between lyrics and scores. */
function searchSongs({ field, searchHymns, show, report }: SongSearchOptions): HTMLSelectElement {
  const formats = Object.entries(hymnFormats).map(([format, label]) => [format, t(label)])
  const format = selectOf(Object.fromEntries(formats))
  format.ariaLabel = t('诗歌类型')
  format.dataset.compactSelect = ''
  let timer: ReturnType<typeof setTimeout> | undefined
  /** Grows with every change: what an older search still finds is not shown any more. */
  let latest = 0

  // The number is fixed when the search is scheduled. If search 1 is still running when a letter
  // is typed, latest becomes 2, and the answer or error of search 1 is dropped. The same happens
  // once the field has left the page.
  async function search(own: number): Promise<void> {
    const isLatest = () => own === latest && field.isConnected
    try {
      // With 61 songs found, 60 are shown along with the advice to narrow the search. With exactly
      // 60 there is no advice, since nothing is held back.
      const songs = await searchHymns(field.value.trim(), format.value as HymnFormat, mostSongs + 1)
      const note = songs.length > mostSongs ? t('请输入首号或名称缩小范围。') : ''
      if (isLatest()) show(songs.slice(0, mostSongs), note)
    } catch (error) {
      if (isLatest()) report(interfaceErrorMessage(error))
    }
  }

  // Raising the number first makes a running search outdated at once, even before the new one
  // starts. The timer only stops a search that has not begun.
  function searchAgain(delay: number): void {
    latest += 1
    report(t('正在读取…'))
    clearTimeout(timer)
    timer = setTimeout(search, delay, latest)
  }

  field.addEventListener('input', () => searchAgain(delayMs))
  format.addEventListener('change', () => searchAgain(delayMs))
  // Even without a delay it runs from a timer, so the select has been returned by then.
  searchAgain(0)
  return format
}

/**
 * What the list needs from the library around it. It decides neither where an entry goes nor
 * whether the operator is still there.
 */
interface ListOptions {
  visit: LibraryVisit
  /** Ends with the list. */
  panel: HTMLElement
  /**
   * The answer is not used; a rejection is reported by guarded.
   */
  pick(entry: LibraryEntry, position: AddOptions['position']): Promise<unknown>
}

/**
 * What the button of a row says and does. The position is passed on to pick.
 */
interface RowAction {
  label: string
  icon: string
  position?: AddOptions['position']
}

/** A song shows the material that it has, which need not be what was asked for. */
const textOf = (entry: LibraryEntry): string =>
  entry.kind === 'hymn' ? joined(entry.title, t(hymnFormats[entry.state.format] ?? '')) : entry.title

/** Answers what shows one kind in place of another. */
export function createLibraryList({ visit, panel, pick }: ListOptions) {
  /** Nothing for what is pinned already. */
  function actionOf(entry: LibraryEntry): RowAction | undefined {
    // Documents come first, before the questions about pins and waiting songs, which concern other
    // content.
    if (entry.kind === 'presentation') return { label: t('加入整份文档'), icon: 'plus' }
    if (visit.isPinning) return isPinned(entry) ? undefined : { label: t('固定到常用'), icon: 'pin' }
    // Only songs are compared with the list. Other content keeps its ordinary button, however
    // often it is in there.
    const isQueued = entry.kind === 'hymn' && state.items.some(cue => sameSource(cue, entry))
    if (isQueued) return { label: t('设为下一项'), icon: 'insertNext', position: 'next' }
    return { label: t('加入流程'), icon: 'plus' }
  }

  /** The controls of one kind, in place of the note that it is being read. */
  function fill(results: HTMLElement, kind: LibraryKind, entries: readonly LibraryEntry[]): void {
    const { box, field } = searchBox(kind === 'hymn' ? t('诗歌首号或名称') : t('搜索 {0}', [t(kinds[kind])]))
    const tools = element('div', 'library-search')
    const rows = element('ul', 'rows')
    const longList = createLongList(rows)
    const note = element('p', 'empty-text')
    note.role = 'status'
    // What the rows show at present. choose looks up its index here and drawRows draws from it, so
    // show has to set it first.
    let matches = entries

    /** The row of the action may be another one now, or without a button. */
    function focusFrom(index: number): void {
      // Starts at the row that was pressed and skips rows without a button. If row 1 of three has
      // just been pinned, the focus goes to row 2; after the last one it goes to the search field.
      const following = [...rows.querySelectorAll('.row')].slice(index).map(row => row.querySelector('button'))
      const next = following.find(control => control) ?? field
      next.focus({ preventScroll: true })
    }

    async function choose(entry: LibraryEntry, { position }: RowAction, control: HTMLButtonElement): Promise<void> {
      if (!visit.isActive() || visit.isResting()) return
      // Noted before the button is disabled, because a disabled button can lose the focus.
      const hadFocus = document.activeElement === control
      const index = matches.indexOf(entry)
      control.disabled = true
      await guarded(() => pick(entry, position))
      control.disabled = false
      // Another kind was chosen or the library was left during the wait, so these rows are gone.
      if (!results.isConnected) return
      // Whoever moved the focus elsewhere in the meantime is not pulled back.
      const isFree = isFocusLost() || document.activeElement === control
      // A song waits in the list now, and what was pinned can't be pinned again.
      if (visit.isPinning || entry.kind === 'hymn') drawRows()
      // Comes after the redraw, which replaces the buttons.
      if (hadFocus && isFree) focusFrom(index)
    }

    function createControl(entry: LibraryEntry): HTMLElement {
      const action = actionOf(entry)
      if (!action) return element('span', 'tag', t('已固定'))
      const control = button(action.label, () => void choose(entry, action, control), 'text')
      control.title = action.label
      // Many buttons have the same text, so the spoken name adds the title.
      control.ariaLabel = t('{0}：{1}', [action.label, entry.title])
      return actionIcon(control, action.icon)
    }

    // The row starts with its text only. Its button is made when the long list calls complete.
    function createRow(entry: LibraryEntry, hymnal?: string): LongRow {
      const row = element('li', 'row')
      const text = element('span', 'row-text')
      text.append(titleLine(textOf(entry)))
      if (hymnal) text.append(element('small', '', hymnal))
      row.append(text)
      return { element: row, complete: () => row.append(createControl(entry)) }
    }

    function drawRows(): void {
      // Songs of a single book give a set of one and need no book name; two books give two, and
      // each row names its own. Other content yields only undefined, which also counts as one.
      const hymnals = matches.map(entry => (entry.kind === 'hymn' ? entry.state.book : undefined))
      // They share many titles.
      const areSeveral = new Set(hymnals).size > 1
      longList.show(matches.map((entry, index) => createRow(entry, areSeveral ? hymnals[index] : undefined)))
    }

    // For a new result, hence the return to the top. A redraw after a pick calls drawRows directly
    // and keeps the place. An empty result replaces the given note.
    function show(found: readonly LibraryEntry[], text = ''): void {
      matches = found
      drawRows()
      results.scrollTop = 0
      note.textContent = found.length ? text : t('没有匹配内容。')
    }

    tools.append(box)
    // Has to come before the search for songs, which drops its results when the field is not in
    // the page.
    results.replaceChildren(tools, rows, note)
    // Songs are filtered by the search itself, so the local filter below is not attached for them.
    if (kind === 'hymn') {
      const report = (text: string) => {
        longList.show([])
        note.textContent = text
      }
      tools.append(searchSongs({ field, searchHymns: given.searchHymns, show, report }))
      return
    }
    field.addEventListener('input', () => {
      const text = normalize(field.value)
      // Filters the full entries and not the current matches, so deleting letters brings rows
      // back.
      show(entries.filter(({ title }) => normalize(title).includes(text)))
    })
    show(entries)
  }

  // Each call makes a new container and removes the old one. That is how a slow answer for an
  // earlier kind is recognised: its container is no longer in the page.
  return async function showLibraryKind(kind: LibraryKind): Promise<void> {
    const results = element('div')
    results.id = 'assistant-library-results'
    results.append(element('p', 'empty-text', t('正在读取…')))
    // The old container has the same id, so it goes before the new one is added.
    panel.querySelector(`#${results.id}`)?.remove()
    panel.append(results)
    const isCurrent = () => results.isConnected && visit.isActive()
    try {
      // Songs start with nothing, and their search fills the list.
      const entries = kind === 'hymn' ? [] : await readEntries(kind)
      if (isCurrent()) fill(results, kind, entries)
    } catch (error) {
      if (isCurrent()) results.replaceChildren(element('p', 'empty-text', interfaceErrorMessage(error)))
    }
  }
}
