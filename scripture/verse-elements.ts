// Builds the elements of verses: one below the other, as flowing text, and beside other editions. The names
// that a frame's layout fields may hold stand here too.

import type { ComparisonLayout, ScriptureTranslation, Verse, VerseLayout } from '../common/frames/scripture.ts'
import { element } from '../common/ui-actions.ts'
import { alignScriptureVerses, bibleEditions } from './bible-versions.ts'
import { verseLabel } from './scripture.ts'

const nonBreakingSpace = '\u00a0'

export const normalizeScriptureVerseLayout = (value: unknown): VerseLayout =>
  value === 'continuous' ? 'continuous' : 'per-verse'

export const normalizeScriptureComparisonLayout = (value: unknown): ComparisonLayout =>
  value === 'columns' ? 'columns' : 'stacked'

/** Without an Enter before or behind it, which would tear a running passage apart. */
export const verseText = (text: string): string => text.replace(/^\s*\n|\n\s*$/g, '')

function numberElement(label: string, isRange: boolean): HTMLElement {
  return element('span', isRange ? 'stage-number is-range' : 'stage-number', label)
}

function renderVerse(verse: Verse, chapter = ''): [number: HTMLElement, text: HTMLElement] {
  return [
    numberElement(`${chapter}${verseLabel(verse)}`, Boolean(verse.endNumber)),
    element('span', 'stage-text', verseText(verse.text)),
  ]
}

/** Continuous text takes at least two verses. */
export function renderScriptureVerses(verses: readonly Verse[], layout: VerseLayout): HTMLElement[] {
  if (layout === 'continuous' && verses.length > 1) {
    const paragraph = element('p', 'scripture-continuous')
    for (const [index, verse] of verses.entries()) {
      const previous = verses[index - 1]
      const [number, text] = renderVerse(
        verse,
        previous && previous.chapter !== verse.chapter ? `${verse.chapter}:` : '',
      )
      if (previous) paragraph.append(' ')
      paragraph.append(number, nonBreakingSpace, text)
    }
    return [paragraph]
  }
  return verses.map(verse => {
    const paragraph = element('p', 'scripture-verse')
    paragraph.append(...renderVerse(verse))
    return paragraph
  })
}

interface ShownEdition {
  version: string
  language?: string
  verses: readonly Verse[]
}

/** The editions of one passage, the primary one first. */
function shownEditions(
  group: readonly Verse[],
  translations: readonly ScriptureTranslation[],
  index: number,
): ShownEdition[] {
  const first = group[0]
  const version =
    first?.bibleVersion || bibleEditions.find(edition => edition.language === first?.language)?.id || 'cuvs'
  return [
    { version, language: first?.language, verses: group },
    ...translations.map(({ version, language, groups }) => ({ version, language, verses: groups[index] ?? [] })),
  ]
}

/** A row's number; the chapter stands with it where it changes. */
function rowNumber(first: Verse, last: Verse, previousChapter: number | undefined): HTMLElement {
  const spansChapters = first.chapter !== last.chapter
  const showsChapter = spansChapters || (previousChapter !== undefined && previousChapter !== first.chapter)
  const chapter = showsChapter ? `${first.chapter}:` : ''
  if (first === last) return numberElement(chapter + verseLabel(first), Boolean(first.endNumber))
  const lastChapter = spansChapters ? `${last.chapter}:` : ''
  return numberElement(`${chapter}${first.number}–${lastChapter}${last.endNumber ?? last.number}`, true)
}

/** One passage in several editions, verse beside verse. */
export function renderComparison(
  group: readonly Verse[],
  translations: readonly ScriptureTranslation[],
  index: number,
): HTMLElement {
  const editions = shownEditions(group, translations, index)
  const block = element('div', 'scripture-comparison')
  let previousChapter: number | undefined
  for (const cells of alignScriptureVerses(editions)) {
    const numbered = cells.find(cell => cell.length)!
    const last = numbered.at(-1)!
    const row = element('div', 'scripture-comparison-verse')
    const texts = element('div', 'scripture-comparison-text')
    for (const [column, cell] of cells.entries()) {
      if (!cell.length) continue
      const edition = element('div', 'scripture-comparison-edition')
      if (column === 0) edition.dataset.primary = ''
      edition.lang = editions[column]?.language || cell[0]!.language || ''
      edition.style.setProperty('--comparison-column', String((column % 2) + 1))
      edition.style.setProperty('--comparison-row', String(Math.floor(column / 2) + 1))
      edition.append(...cell.map(verse => element('span', 'stage-text', verseText(verse.text))))
      texts.append(edition)
    }
    row.append(rowNumber(numbered[0]!, last, previousChapter), texts)
    block.append(row)
    previousChapter = last.chapter
  }
  return block
}
