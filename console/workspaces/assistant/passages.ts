// Passages of the installed edition for the assistant: found by typing, chosen from the books, longer or shorter.

import type { AssistantOptions, ScriptureCue } from '../../../assistant/live-assistant.ts'
import type { VerseRange } from '../../../common/frames/scripture.ts'
import { outputState } from '../../../output/state.ts'
import { sameScriptureEdition } from '../../../scripture/bible-versions.ts'
import { panelState } from '../../../scripture/console.ts'
import { findScriptureRanges } from '../../../scripture/range-search.ts'
import { bookById, bookName, books, reference, verseLabel } from '../../../scripture/scripture.ts'

/**
 * Both ends are indexes into the installed edition's verse list and both are included, hence the
 * slice up to to + 1: from 4 and to 6 give three verses.
 */
function scriptureCue({ from, to }: VerseRange): ScriptureCue {
  const { bibleEdition, verses, preview } = panelState
  return {
    kind: 'scripture',
    title: reference(verses[from]!, verses[to]),
    state: {
      ranges: [{ from, to }],
      groups: [verses.slice(from, to + 1)],
      queue: false,
      bibleVersion: bibleEdition?.id,
      scriptureRevision: bibleEdition?.revision,
      scroll: 0,
      textZoom: preview.scriptureZoom,
    },
  }
}

type Passages = Pick<AssistantOptions, 'searchScripture' | 'recentScripture' | 'adjustScripture' | 'scriptureDirectory'>

export const passages: Passages = {
  // The highlights are split off because they belong beside the cue, not in its range; without
  // them the key is left out.
  searchScripture: query =>
    findScriptureRanges(query, panelState.verses).map(({ highlights, ...range }) => ({
      ...scriptureCue(range),
      ...(highlights && { highlights }),
    })),
  // Reversing changes the spread copy alone, so the map keeps its order; the entry inserted last
  // comes first.
  recentScripture: () => [...outputState.sceneScripture.values()].reverse(),
  adjustScripture({ state }, delta) {
    const { bibleEdition, verses } = panelState
    const [range, ...others] = state.ranges ?? []
    // Indexes mean the same verses only in the edition they were taken from, so a cue of another
    // edition, or with no range or several, can't be adjusted.
    if (!range || others.length || !bibleEdition || !sameScriptureEdition(state, bibleEdition)) return undefined
    const { from } = range
    const to = range.to + delta
    // Only the end moves. From 10 to 10 with a delta of -1 would end at 9, before its start, and
    // gives nothing; an end beyond the list finds no verse and fails the comparison of ids.
    return to >= from && verses[to]?.id === verses[from]?.id ? scriptureCue({ from, to }) : undefined
  },
  // Answers one level at a time: books while the id is unknown, then chapters, then the verses of
  // a chapter that the book has.
  scriptureDirectory(bookId = '', chapter = 0) {
    const book = bookById.get(bookId)
    if (!book) {
      const choices = books
        .filter(({ chapters }) => chapters.size > 0)
        .map(each => ({
          value: each.id,
          label: bookName(each, true),
          name: bookName(each),
          testament: each.testament,
        }))
      return { choices }
    }
    const verses = book.chapters.get(chapter)
    const choices = verses
      ? verses.map(verse => ({ value: verse.number, label: verseLabel(verse) }))
      : [...book.chapters.keys()].map(number => ({ value: number, label: String(number) }))
    return { book: bookName(book), choices }
  },
}
