// Leads to a verse by its book, chapter and number, in the room of one small panel.

import { t } from '../../common/i18n.ts'
import { button, element } from '../../common/ui-actions.ts'
import type { BookContent } from '../types.ts'
import { shortBookName, type Testament, testaments } from './library-books.ts'

type ChapterContent = BookContent['chapters'][number]

export interface ChosenVerse {
  book: BookContent
  chapter: ChapterContent
  verse: ChapterContent['verses'][number]
}

/**
 * `book` and `chapter` tell the level: with neither set the grid lists books, with a book its
 * chapters, with both the verses. Only a verse calls `choose`; the other buttons move between
 * levels.
 */
export function createScriptureDirectory(
  getBooks: () => readonly BookContent[],
  choose: (chosen: ChosenVerse) => void,
): HTMLDetailsElement {
  const directory = element('details', 'slide-resource-directory')
  const toolbar = element('div')
  const grid = element('div', 'choice-grid')
  directory.append(element('summary', '', t('按卷章节点选')), toolbar, grid)

  let testament: Testament = 'new'
  let book: BookContent | undefined
  let chapter: ChapterContent | undefined

  // An argument left out clears its level, so `open()` leads back to the books and `open(book)` to
  // the chapters. Focus moves to the first button of the new grid, because the one just pressed
  // may be gone.
  function open(nextBook?: BookContent, nextChapter?: ChapterContent): void {
    book = nextBook
    chapter = nextChapter
    renderDirectory(true)
  }

  function testamentButton(id: Testament, name: string): HTMLButtonElement {
    const made = button(name, () => {
      testament = id
      renderDirectory()
      // The redraw replaces the button that was pressed, so the focus is put on its successor.
      toolbar.querySelector<HTMLElement>('[aria-pressed="true"]')?.focus()
    })
    made.ariaPressed = String(id === testament)
    return made
  }

  function bookButton(each: BookContent): HTMLButtonElement {
    const made = button(shortBookName(each), () => open(each))
    made.title = made.ariaLabel = each.title
    return made
  }

  function numberButton(text: string, label: string, action: () => void): HTMLButtonElement {
    const made = button(text, action)
    made.ariaLabel = label
    return made
  }

  /** Chapters, or the verses of the open chapter. */
  function numbersOf(book: BookContent): HTMLButtonElement[] {
    // Reads the chapter that `open` has set, so both must be set before the grid is drawn.
    if (!chapter) {
      return book.chapters.map(each =>
        numberButton(String(each.number), t('第 {0} 章', [each.number]), () => open(book, each)),
      )
    }
    // A constant keeps its narrowed type inside the click handlers, and they hold on to this
    // chapter even if the shared variable changes.
    const opened = chapter
    return opened.verses.map(verse =>
      numberButton(verse.label, t('第 {0} 节', [verse.label]), () => choose({ book, chapter: opened, verse })),
    )
  }

  function renderDirectory(focus = false): void {
    toolbar.className = book ? 'slide-resource-location' : 'segmented'
    if (book) {
      const opened = book
      const place = chapter ? `${book.title} · ${t('{0} 章', [chapter.number])}` : book.title
      toolbar.replaceChildren(
        button(t('选择书卷'), () => open(), 'text'),
        ...(chapter ? [button(t('选择章号'), () => open(opened), 'text')] : []),
        element('span', '', place),
      )
      grid.replaceChildren(...numbersOf(book))
    } else {
      toolbar.replaceChildren(...testaments().map(([id, name]) => testamentButton(id, name)))
      // The books are asked for at each draw of this level, so a library loaded later shows up
      // without a new directory.
      const books = getBooks().filter(each => each.testament === testament)
      grid.replaceChildren(...books.map(bookButton))
    }
    if (focus) grid.querySelector('button')?.focus()
  }

  // The event also comes on closing, when there is nothing to draw. The level isn't reset, so the
  // directory opens again where it was left.
  directory.addEventListener('toggle', () => {
    if (directory.open) renderDirectory()
  })
  return directory
}
