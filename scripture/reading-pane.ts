// The reading pane of the scripture mode: one chapter, in which the operator marks the passage.

import type { Verse } from '../common/frames/scripture.ts'
import { t } from '../common/i18n.ts'
import { drawn } from '../common/signals.ts'
import { $, actionIcon, button, element, writeText } from '../common/ui-actions.ts'
import { choose, sampleNotice } from './panel.ts'
import { panelState } from './panel-state.ts'
import { createReadingFields, type ReadingFields } from './range-fields.ts'
import { bookById, bookName, verseLabel } from './scripture.ts'
import { surroundings } from './surroundings.ts'
import { isSermonSelection, pinSermonTopic } from './theme-passage.ts'

interface Pane {
  name: HTMLElement
  pin: HTMLButtonElement
  fields: ReadingFields
  list: HTMLElement
  /** The verses on view, and their buttons in the same order. */
  verses: Verse[] | undefined
  buttons: HTMLButtonElement[]
}

/** Room above the first chosen verse, so that it does not stick to the edge. */
const scrollMargin = 10

let pane: Pane | undefined

function chooseChapter(): void {
  const verses = pane?.verses
  if (verses) choose(verses[0]!, verses.at(-1)!, { scroll: true })
}

/** With Shift the selection reaches from its anchor to the verse, which leaves the anchor where it is. */
function pressVerse(verse: Verse, extend: boolean): void {
  const { anchor } = panelState
  const from = extend && anchor?.id === verse.id ? anchor : verse
  const isForward = from.index <= verse.index
  choose(isForward ? from : verse, isForward ? verse : from)
  panelState.anchor = from
}

function verseButton(verse: Verse): HTMLButtonElement {
  const press = button('', event => pressVerse(verse, event.shiftKey), 'verse')
  press.append(element('span', 'row-number', verseLabel(verse)), element('span', '', verse.text))
  return press
}

function buildPane(): Pane {
  const actions = element('div', 'column-actions')
  const pin = actionIcon(button(t('设为主题经文'), pinSermonTopic, 'text'), 'pin')
  pin.id = 'pin-theme'
  pin.title = t('固定当前选中的经文，供演示时快速返回')
  actions.append(pin, button(t('选整章'), chooseChapter, 'text'))

  const head = element('div', 'reading-head')
  const name = element('h3', 'book-name')
  const fields = createReadingFields()
  head.append(name, ...fields.elements)

  const list = element('div', 'pane-scroll verse-list')
  list.role = 'region'
  list.ariaLabel = t('本章经节')
  list.tabIndex = 0
  $('#reading-content').replaceChildren(actions, head, list)
  const notice = sampleNotice()
  if (notice) {
    const line = element('p', '', notice)
    line.dataset.feedback = 'error'
    list.before(line)
  }
  return { name, pin, fields, list, verses: undefined, buttons: [] }
}

function showChapter(pane: Pane): void {
  const book = bookById.get(panelState.currentBook)!
  const verses = book.chapters.get(panelState.chapter) ?? []
  if (pane.verses === verses) return
  pane.verses = verses
  pane.name.textContent = pane.name.title = bookName(book)
  pane.buttons = verses.map(verseButton)
  pane.list.replaceChildren(...pane.buttons)
  pane.list.scrollTop = 0
}

/** Each row counts with all the verse numbers that it carries. */
const countVerses = (verses: readonly Verse[]): number =>
  verses.reduce((count, { number, endNumber = number }) => count + endNumber - number + 1, 0)

/** The last wish to see the first chosen verse that was met. */
let revealed: object | undefined

/** Shows the current chapter and selection. */
function renderReading(): void {
  const { selection, verses } = panelState
  if (!surroundings.isShown()) return
  if (!selection) {
    writeText($('#selection-count'), '—')
    return
  }
  pane ??= buildPane()
  showChapter(pane)
  const from = selection.start.index
  const to = selection.end.index
  for (const [position, { index }] of pane.verses!.entries()) {
    pane.buttons[position]!.ariaPressed = String(from <= index && index <= to)
  }
  pane.pin.ariaPressed = String(isSermonSelection())
  $('#selection-count').textContent = t('已选 {0} 节', [countVerses(verses.slice(from, to + 1))])
  if (revealed !== panelState.revealed) {
    revealed = panelState.revealed
    const first = pane.buttons[pane.verses!.indexOf(selection.start)]
    if (first)
      pane.list.scrollTop += first.getBoundingClientRect().top - pane.list.getBoundingClientRect().top - scrollMargin
  }
  pane.fields.refresh()
}

export const setupReadingPane = (): void => void drawn(renderReading)
