// The books, chapters and verses of a passage that becomes a page, in four columns. Drawn anew with every change.

import { t } from '../../common/i18n.ts'
import { $, button, element, namedGroup, type Testament, testaments } from '../../common/ui-actions.ts'
import { renderRangeSelects } from '../../common/widgets/kit.ts'
import type { BookContent, InsertState, ScriptureChoice } from '../types.ts'
import { scriptureBooks, shortBookName } from './library-books.ts'
import { createScriptureSearch, type VersePlace } from './scripture-search.ts'

type VerseContent = BookContent['chapters'][number]['verses'][number]

/** How far below the top of its list the chosen one shows. */
const chosenOffsetPx = 44

/** The answer draws the browser in the host; `render` asks for it after each change. */
export function createScriptureBrowser(
  state: InsertState,
  host: HTMLElement,
  render: () => void,
): (choice: ScriptureChoice) => void {
  // The same object is read and changed in place through this name, so each draw sees the passage
  // as it stands now.
  const { insertSelection } = state
  /** Tells what became of the last insertion. */
  const status = $('#slide-insert-status')
  /** The one whose books are listed. */
  let insertTestament: Testament | undefined
  /** The field for the end chapter shows. */
  let insertCrossChapter = false
  // Outlives the redraws, while `lists` is filled again by each one. A key names the book, the
  // chapter and the side, such as `JOH:3:start`, so a list seen before returns to its old place,
  // and one without an entry scrolls to its chosen button.
  const scriptureScrollPositions = new Map<string, number>()
  /** Those that show, by the key of their position. */
  const lists = new Map<string, HTMLElement>()
  // Made once and used again by each draw, so the select is rendered into the same element and not
  // into a new one every time.
  const endChapterField = element('div', 'scripture-end-chapter')

  // The way in which books, verses and found passages change the selection. A key given as
  // undefined clears the old value, since `Object.assign` copies it too. Rendering comes last,
  // because the columns are built from the changed selection.
  function select(change: Partial<typeof insertSelection>): void {
    Object.assign(insertSelection, change)
    status.textContent = ''
    render()
  }

  function selectBook(book: string): void {
    insertCrossChapter = false
    // Chapter and verses belong to the old book, so they are cleared along with it and not carried
    // over.
    select({ book, chapter: undefined, verse: undefined, endChapter: undefined, endVerse: undefined })
  }

  const testamentOf = (book: string) => scriptureBooks(state).find(({ id }) => id === book)?.testament

  // Shows a passage that the search found, wherever it lies.
  function pickRange(start: VersePlace, end: VersePlace): void {
    // Both lists of verses are to show the passage.
    for (const key of [`${start.id}:${start.chapter}:start`, `${start.id}:${end.chapter}:end`]) {
      scriptureScrollPositions.delete(key)
      // The next draw first saves the scroll position of each list still registered here. Deleting
      // the position alone would let that step write the old one back, and the passage could stay
      // out of sight.
      lists.delete(key)
    }
    // Has to be set here, since a draw fills in the testament only while there is none yet.
    insertTestament = testamentOf(start.id)
    // A passage such as 3:40–4:2 needs the field for the end chapter, and one within a chapter
    // closes it.
    insertCrossChapter = start.chapter !== end.chapter
    select({
      book: start.id,
      chapter: start.chapter,
      verse: start.number,
      endChapter: end.chapter,
      endVerse: end.number,
    })
  }

  function browse(book: string): void {
    insertTestament = testamentOf(book)
    selectBook(book)
  }

  // The id stays the same from draw to draw, which lets the focus find the new button in place of
  // the old one. The pressed state also marks the button that a list scrolls to.
  function choiceButton(id: string, text: string, isChosen: boolean, action: () => void): HTMLButtonElement {
    const made = button(text, action)
    made.id = `slide-scripture-${id}`
    made.ariaPressed = String(isChosen)
    return made
  }

  // The first piece of content goes beside the heading and the others below it. A column without
  // such an action passes undefined first, or its first piece would land in the header.
  function column(name: string, ...content: (HTMLElement | undefined)[]): HTMLElement {
    const section = element('section')
    section.ariaLabel = name
    const [action, ...rest] = content
    const heading = element('header')
    heading.append(element('h5', '', name), ...(action ? [action] : []))
    section.append(heading, ...rest.filter(each => each !== undefined))
    return section
  }

  // Registers the list under its key, so that the draw can scroll it once it is on the page.
  function list(key: string, label: string, className: string, buttons: readonly HTMLElement[]): HTMLElement {
    const made = namedGroup(className, label, ...buttons)
    lists.set(key, made)
    return made
  }

  function verseButton({ number, label, text }: VerseContent, ending: boolean): HTMLButtonElement {
    const { chapter, verse = 0, endChapter, endVerse = 0 } = insertSelection
    const isOneChapter = chapter === endChapter
    const isChosen = number === (ending ? endVerse : verse)
    const made = choiceButton(`${ending ? 'end-verse' : 'verse'}-${number}`, label, isChosen, () => {
      // A start moved past the end takes the end with it: from 16–18, choosing 20 gives 20–20,
      // while choosing 17 gives 17–18. When the end lies in another chapter the numbers can't be
      // compared, so the end stays.
      if (ending) select({ endVerse: number })
      else select({ verse: number, ...(isOneChapter && endVerse < number && { endVerse: number }) })
    })
    made.title = text
    made.ariaLabel = ending ? t('结束节：第 {0} 节', [label]) : t('开始节：第 {0} 节', [label])
    // Keeps the end from lying before the start. With a start at verse 20 the end verses below 20
    // are disabled, but only while both lie in one chapter.
    made.disabled = ending && isOneChapter && number < verse
    return made
  }

  function bookColumn(books: readonly BookContent[]): HTMLElement {
    const switches = namedGroup('segmented', t('选择新约或旧约'))
    switches.append(
      ...testaments().map(([id, name]) =>
        choiceButton(id, name, id === insertTestament, () => {
          // Changes only which books are listed. The chosen passage stays until a book is clicked.
          insertTestament = id
          render()
        }),
      ),
    )
    const buttons = books
      .filter(({ testament }) => testament === insertTestament)
      .map(book => {
        const { id, title } = book
        const made = choiceButton(`book-${id}`, shortBookName(book), id === insertSelection.book, () => selectBook(id))
        made.title = title
        return made
      })
    return column(t('卷'), undefined, switches, list(`books:${insertTestament}`, t('选择书卷'), 'choice-grid', buttons))
  }

  function chapterColumn({ id, title, chapters }: BookContent, { fields }: ScriptureChoice): HTMLElement {
    const field = fields.find(({ id }) => id === 'slide-insert-chapter')
    // A chapter goes through the `onChange` of the field that the choice supplies, not through
    // `select`. Without that field the click does nothing.
    const buttons = chapters.map(({ number }) => {
      const isChosen = number === insertSelection.chapter
      const made = choiceButton(`chapter-${number}`, String(number), isChosen, () => field?.onChange(number))
      made.ariaLabel = t('第 {0} 章', [number])
      return made
    })
    const name = element('small', '', title)
    return column(t('章'), name, list(`${id}:chapters`, t('选择章节'), 'scripture-numbers', buttons))
  }

  function startColumn({ id, chapters }: BookContent): HTMLElement {
    const { chapter } = insertSelection
    const verses = chapters.find(({ number }) => number === chapter)?.verses ?? []
    // Takes the numbers of the first and last rows instead of 1 and the row count, as a row may
    // join several verses. The end chapter is set too, which ends a passage that ran into another
    // chapter.
    const whole = button(
      t('选整章'),
      () => select({ verse: verses[0]?.number, endChapter: chapter, endVerse: verses.at(-1)?.number }),
      'text',
    )
    whole.id = 'slide-scripture-whole-chapter'
    const buttons = verses.map(verse => verseButton(verse, false))
    return column(t('开始节'), whole, list(`${id}:${chapter}:start`, t('选择开始节'), 'scripture-numbers', buttons))
  }

  function endColumn({ id, chapters }: BookContent, { fields }: ScriptureChoice): HTMLElement {
    const { endChapter } = insertSelection
    const verses = chapters.find(({ number }) => number === endChapter)?.verses ?? []
    // Shows or hides the field only. An end chapter chosen before stays in the selection when the
    // field is closed, and the list below goes on showing its verses.
    const toggle = button(
      insertCrossChapter ? t('收起跨章') : t('跨章选择'),
      () => {
        insertCrossChapter = !insertCrossChapter
        render()
      },
      'text',
    )
    toggle.id = 'slide-scripture-cross-chapter'
    toggle.ariaExpanded = String(insertCrossChapter)
    if (insertCrossChapter) {
      const field = fields.filter(({ id }) => id === 'slide-insert-endChapter')
      renderRangeSelects(endChapterField, field, { compact: true })
    }
    return column(
      t('结束节'),
      toggle,
      insertCrossChapter ? endChapterField : undefined,
      list(
        `${id}:${endChapter}:end`,
        t('选择结束节'),
        'scripture-numbers',
        verses.map(verse => verseButton(verse, true)),
      ),
    )
  }

  return choice => {
    // Focus and scroll positions are read before anything is replaced, as elements taken off the
    // page lose both.
    const focused = host.contains(document.activeElement) ? document.activeElement : undefined
    // A list that is off the page would report 0 and overwrite the position worth keeping.
    for (const [key, list] of lists) if (list.isConnected) scriptureScrollPositions.set(key, list.scrollTop)
    lists.clear()
    const books = scriptureBooks(state)
    const book = books.find(({ id }) => id === insertSelection.book)
    // Without a matching book the host keeps what it showed.
    if (!book) return
    // Only the first draw takes the testament from the book. Later ones would otherwise undo a
    // switch made to look through the other testament.
    insertTestament ??= book.testament

    const { line, input } = createScriptureSearch(state, { pickRange, browse })
    const layout = element('div', 'scripture-browser-layout scripture-four-columns')
    layout.append(bookColumn(books), chapterColumn(book, choice), startColumn(book), endColumn(book, choice))
    host.replaceChildren(line, layout)

    for (const [key, list] of lists) {
      const chosen = list.querySelector<HTMLElement>('[aria-pressed="true"]')
      // Runs after the layout is on the page, since offsets and scrolling need it. A remembered
      // position wins. Otherwise a chosen button at offset 400 gives 356, which leaves some rows
      // above it in view.
      list.scrollTop = scriptureScrollPositions.get(key) ?? (chosen ? chosen.offsetTop - chosenOffsetPx : 0)
    }
    // A search result has no place any more: the next search is at hand.
    if (focused) (document.getElementById(focused.id) ?? input).focus({ preventScroll: true })
  }
}
