// The library pane of the scripture mode: the books of one testament, or what the search found.

import type { Book, Verse } from '../common/frames/scripture.ts'
import { t } from '../common/i18n.ts'
import { drawNow, drawn } from '../common/signals.ts'
import { $, button, element, emptyState, namedGroup, renderIcon, setFeedback } from '../common/ui-actions.ts'
import { choose, jump, openBook, openingChapter, sampleNotice } from './panel.ts'
import { panelState } from './panel-state.ts'
import { bookName, books, normalizeText, type ParsedReference, parseReference, reference } from './scripture.ts'
import { surroundings } from './surroundings.ts'

/**
 * Limits the rows, not the count in the title. The notice in showVerses has the number 80 written
 * into its text, so the two must change together.
 */
const maxResults = 80

function titlePane(icon: string, title: string, count: string): void {
  renderIcon($('#library-icon'), icon)
  $('#library-title').textContent = title
  $('#book-count').textContent = count
}

/**
 * A click redraws the pane, which replaces the tabs and the list. That is why the handler looks
 * both up again after drawNow instead of using the tab it belongs to.
 */
function testamentTab(testament: Book['testament'], caption: string, label: string): HTMLButtonElement {
  const tab = button(caption, () => {
    panelState.testament = testament
    drawNow()
    // showBooks carries the old scroll position over, which means nothing in the other testament.
    $('#library-content > .book-list').scrollTop = 0
    $('#library-content [aria-pressed="true"]').focus({ preventScroll: true })
  })
  tab.ariaPressed = String(panelState.testament === testament)
  tab.ariaLabel = label
  return tab
}

function bookButton(book: Book): HTMLButtonElement {
  const open = button(bookName(book, true), () => openBook(book, openingChapter(book), 'chapter-select'))
  open.title = open.ariaLabel = bookName(book)
  // showBooks looks for this attribute to bring the open book into sight.
  if (book.id === panelState.currentBook) open.ariaCurrent = 'true'
  return open
}

/** Scrolls the list, and nothing around it, until the element is in sight. */
function keepInSight(list: HTMLElement, shown: Element | null): void {
  if (!shown) return
  const frame = list.getBoundingClientRect()
  const box = shown.getBoundingClientRect()
  // With a list from 100 to 500, an element whose top is at 80 scrolls it back by 20, and one
  // whose bottom is at 530 scrolls it on by 30. An element already in sight moves nothing.
  if (box.top < frame.top) list.scrollTop += box.top - frame.top
  else if (box.bottom > frame.bottom) list.scrollTop += box.bottom - frame.bottom
}

/** Without an edition the pane keeps telling why there is none. */
function showBooks(): void {
  titlePane('book', t('经文目录'), t('66 卷'))
  // Leaves the content as it is, so a load error that was put there stays readable under the new
  // title.
  if (!panelState.verses.length) return
  const pane = $('#library-content')
  // Must be read before replaceChildren discards the old list. After search results there is no
  // book list, and the new one starts at 0.
  const scroll = pane.querySelector('.book-list')?.scrollTop ?? 0
  const tabs = namedGroup('segmented', t('选择新约或旧约'))
  tabs.append(testamentTab('old', t('旧约'), t('旧约书卷')), testamentTab('new', t('新约'), t('新约书卷')))
  const head = element('div', 'library-head')
  head.append(tabs)
  const list = element('div', 'pane-scroll book-list')
  const grid = element('div', 'choice-grid')
  grid.append(...books.filter(({ testament }) => testament === panelState.testament).map(bookButton))
  list.append(grid)
  pane.replaceChildren(head, list)
  // Only a list that is in the document can be scrolled, so this follows replaceChildren.
  list.scrollTop = scroll
  keepInSight(list, grid.querySelector('[aria-current]'))
}

function result(title: string, text: string, follow: () => void): HTMLButtonElement {
  const found = button('', () => {
    follow()
    // Draws at once, so that the chosen verse already has its pressed state when the next line
    // looks for it.
    drawNow()
    // The button is gone with the list; the passage is where the work goes on.
    document.querySelector<HTMLElement>('#reading-content .verse[aria-pressed="true"]')?.focus({ preventScroll: true })
  })
  found.append(element('strong', '', title), element('span', '', text))
  return found
}

/**
 * A reference with verses shows their text; a book alone has no start and offers its chapters
 * instead.
 */
function referenceResult(found: Exclude<ParsedReference, { error: string }>): HTMLButtonElement {
  return found.start
    ? result(reference(found.start, found.end), found.start.text, () => jump(found))
    : result(bookName(found.book), t('浏览章节'), () => jump(found))
}

function openVerse(verse: Verse): void {
  surroundings.clearSearch()
  choose(verse, verse, { navigate: true, scroll: true })
}

/** Every verse contains an empty key, so it finds none. */
function findVerses(text: string): Verse[] {
  const key = normalizeText(text)
  return key ? panelState.verses.filter(verse => verse.key.includes(key)) : []
}

/**
 * The count may be larger than the number of rows, as with 200 verses found and 80 shown. Notes go
 * below the rows, or into the empty state when there are none.
 */
function showResults(count: number, results: HTMLElement[], notes: string[]): void {
  titlePane('search', t('查找结果'), t('{0} 项', [count]))
  const list = element('div', 'pane-scroll result-list')
  if (results.length) list.append(...results, ...notes.map(note => element('p', 'empty-text', note)))
  else list.append(emptyState('search', ...notes.map(note => element('p', '', note))))
  $('#library-content').replaceChildren(list)
}

/** Shows where the text leads: to a passage, or to the verses that hold it. */
export function searchScripture(text: string): void {
  // Only stores the query; drawPane reads it and decides what to show.
  panelState.query = text.trim()
  if (!panelState.query) setFeedback()
}

function drawPane(): void {
  if (!surroundings.isShown()) return
  const { query } = panelState
  if (!query) {
    showBooks()
    return
  }
  // No result means that the text is not a reference, so its words are searched. A reference with
  // an error is explained and counts as 0.
  const found = parseReference(query)
  if (!found) showVerses(findVerses(query))
  else if (found.error !== undefined) showResults(0, [], [found.error])
  else showResults(1, [referenceResult(found)], [])
}

function showVerses(verses: Verse[]): void {
  // Cuts the list before any buttons are built, so a common word does not create thousands of
  // them.
  const results = verses.slice(0, maxResults).map(verse => result(reference(verse), verse.text, () => openVerse(verse)))
  const notes = []
  if (!verses.length) notes.push(sampleNotice() ?? t('没有找到经文。换个关键词或检查经文位置。'))
  if (verses.length > maxResults) notes.push(t('显示前 80 节。输入更多词可缩小范围。'))
  showResults(verses.length, results, notes)
}

/** The arrow keys lead from the search box into the results, along them and back. */
function wireResultKeys(): void {
  const search = $('#search')
  const move = (event: KeyboardEvent) => {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
    const places = [search, ...document.querySelectorAll<HTMLElement>('#library-content > .result-list > button')]
    // While an input method is composing, the arrows belong to its list of candidates. With the
    // search box as the only place, there are no results to walk through and the key keeps its
    // usual effect.
    if (!step || event.isComposing || !surroundings.isShown() || places.length === 1) return
    event.preventDefault()
    event.stopPropagation()
    // Up from the search box gives index -1 and down from the last row an index past the end; both
    // find nothing, so the focus stays.
    places[places.indexOf(document.activeElement as HTMLElement) + step]?.focus()
  }
  search.addEventListener('keydown', move)
  $('#library-content').addEventListener('keydown', move)
}

/** Enter in the search box: a passage is opened at once, a text is searched. */
export function submitScriptureSearch(text: string): void {
  const found = parseReference(text)
  // A faulty reference goes to the search as well, where drawPane shows its error.
  if (found && found.error === undefined) jump(found)
  else searchScripture(text)
}

export function setupLibraryPane(): void {
  wireResultKeys()
  drawn(drawPane)
}
