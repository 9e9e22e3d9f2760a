// The search line of the scripture browser: finds a passage by its place, else by its words.

import { t } from '../../common/i18n.ts'
import { button, element, searchBox, whenTyped } from '../../common/ui-actions.ts'
import { bookName, normalizeText, parseReference, reference } from '../../scripture/scripture.ts'
import type { BookContent, InsertState } from '../types.ts'
import { scriptureBooks } from './library-books.ts'

const mostMatches = 30

/** One end of a passage. */
export interface VersePlace {
  id: string
  chapter: number
  number: number
}

/**
 * Carries its own place, so a match can be handed to `pickRange` as both start and end.
 */
interface KeyedVerse extends VersePlace {
  /** What the words are looked for in. */
  key: string
  /** Made when it is needed. */
  label(): string
}

export interface ScriptureSearch {
  line: HTMLElement
  input: HTMLInputElement
}

interface Actions {
  pickRange(start: VersePlace, end: VersePlace): void
  browse(book: string): void
}

/** The keys take some time: they are made once for each loaded library. */
const keyedVerses = new WeakMap<readonly BookContent[], readonly KeyedVerse[]>()

/**
 * The cache goes by the identity of the array, not by its content: books changed in place would
 * keep their old keys. Being weak, it lets go of the keys together with the library.
 */
function versesOf(books: readonly BookContent[]): readonly KeyedVerse[] {
  let verses = keyedVerses.get(books)
  if (!verses) {
    verses = books.flatMap(({ id, title, chapters }) =>
      chapters.flatMap(({ number: chapter, verses }) =>
        verses.map(({ number, label, text }) => ({
          id,
          chapter,
          number,
          key: normalizeText(text),
          // A function, so that the long text is put together only for the matches that show and
          // not for the whole library.
          label: () => `${title} ${chapter}:${label}\u3000${text}`,
        })),
      ),
    )
    keyedVerses.set(books, verses)
  }
  return verses
}

function findWords(text: string, books: readonly BookContent[]): KeyedVerse[] {
  const key = normalizeText(text)
  const found: KeyedVerse[] = []
  // Every string includes the empty one, so text that normalizes to nothing would otherwise match
  // all verses.
  if (!key) return found
  for (const verse of versesOf(books)) {
    if (!verse.key.includes(key)) continue
    found.push(verse)
    // Stops at the limit, so the matches are the first ones in the order of the library.
    if (found.length === mostMatches) break
  }
  return found
}

/** Takes a passage by its place or by its words. */
export function passageSearchBox(className: string): ScriptureSearch {
  const { box: line, field: input } = searchBox(t('查找要插入的经文'))
  line.classList.add(className)
  input.id = 'slide-scripture-search'
  input.placeholder = t('如 约 3 16 18，或经文关键词')
  input.spellcheck = false
  return { line, input }
}

export function createScriptureSearch(state: InsertState, { pickRange, browse }: Actions): ScriptureSearch {
  const { line, input } = passageSearchBox('scripture-search')
  input.className = 'scripture-quick-search'
  const results = element('div', 'scripture-search-results')
  results.hidden = true
  line.append(results)

  // A place goes before words. Text that can't be read as a reference is looked for in the verses;
  // a faulty reference gives its message; a book alone offers to browse it; a full one offers the
  // passage. Messages are plain strings, so only real results are buttons.
  function findResults(text: string): (HTMLElement | string)[] {
    const found = parseReference(text)
    if (!found) {
      const matches = findWords(text, scriptureBooks(state))
      if (!matches.length) return [t('没有找到经文，试试书卷名或其他关键词。')]
      return matches.map(verse => button(verse.label(), () => pickRange(verse, verse)))
    }
    if (found.error !== undefined) return [found.error]
    if (!found.start) return [button(t('浏览 {0}', [bookName(found.book)]), () => browse(found.book.id))]
    const { start, end } = found
    return [button(`${reference(start, end)}\u3000${start.text}`, () => pickRange(start, end))]
  }

  function search(): void {
    const text = input.value.trim()
    results.hidden = !text
    results.replaceChildren(...(text ? findResults(text) : []))
  }

  whenTyped(input, search)
  line.addEventListener('keydown', event => {
    // While a syllable or character is being composed, Enter and Escape belong to the input
    // method.
    if (event.isComposing) return
    // Only in the field: on a focused result, Enter has to press that very button and not the
    // first one.
    if (event.key === 'Enter' && event.target === input) {
      event.preventDefault()
      // Takes the first result. A message holds no button, so Enter then does nothing.
      results.querySelector('button')?.click()
    } else if (event.key === 'Escape' && !results.hidden) {
      // The panel around it stays open.
      event.preventDefault()
      event.stopPropagation()
      input.value = ''
      // Setting the value from code fires no input event, so the results are cleared by hand.
      search()
      input.focus()
    }
  })
  return { line, input }
}
