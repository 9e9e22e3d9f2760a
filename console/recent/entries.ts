// The entries of the recent list: frames that were on the screens, each with what reopens it.
import type { HymnFormat, HymnFrame } from '../../common/frames/hymn.ts'
import type { Frame } from '../../common/frames/live-state.ts'
import type { PresentationFrame } from '../../common/frames/presentation.ts'
import type { ScripturePassage, VerseRange } from '../../common/frames/scripture.ts'
import { scriptureVersionOf } from '../../scripture/bible-versions.ts'
import { rangesOf } from '../../scripture/ranges.ts'
import { references } from '../../scripture/scripture.ts'

/**
 * The new entry counts too: an eleventh pushes out the oldest.
 */
const recentLimit = 10

/**
 * Holds no page content, so an entry with a revision can be reopened only while its deck can still
 * be found.
 */
export interface RecentPresentation
  extends Pick<
    PresentationFrame,
    'kind' | 'deckId' | 'revision' | 'title' | 'page' | 'pages' | 'step' | 'revealCounts'
  > {
  id: string
}

export interface RecentHymn {
  id: string
  kind: 'hymn'
  songId: string
  songRevision: string
  format: HymnFormat
  title: string
  book?: string
  sections?: HymnFrame['sections']
  scoreWidth?: number
  textZoom?: number
}

/**
 * The ranges are positions in the verses of one edition, so they mean nothing without the version
 * and revision kept beside them.
 */
export interface RecentScripture
  extends Pick<
    ScripturePassage,
    | 'bibleVersion'
    | 'scriptureRevision'
    | 'groups'
    | 'scriptureTranslations'
    | 'scriptureComparisonLayout'
    | 'manualEditId'
    | 'textZoom'
  > {
  id: string
  kind: 'scripture'
  title?: string
  ranges: VerseRange[]
  queue: boolean
  /** Remembered when the operator emptied the screens. */
  cleared: boolean
}

/**
 * The kind tells the three apart in memory; in storage a passage goes without it.
 */
export type RecentEntry = RecentPresentation | RecentHymn | RecentScripture

/**
 * Songs and documents pass by id and kind alone; their other fields are not looked at. Anything
 * else is taken for a passage and needs a list of ranges, which may be empty but must yield at
 * least one range when it is not.
 */
function isEntry(value: unknown): value is RecentEntry {
  const entry = value as { id?: unknown; kind?: unknown; ranges?: VerseRange[] } | null
  if (typeof entry?.id !== 'string') return false
  if (entry.kind === 'hymn' || entry.kind === 'presentation') return true
  return Array.isArray(entry.ranges) && (entry.ranges.length === 0 || rangesOf(entry).length > 0)
}

/** Passages are stored without a kind. */
export const readRecentEntries = (saved: unknown): RecentEntry[] =>
  Array.isArray(saved)
    ? saved.filter(isEntry).map(entry => ({ ...entry, kind: entry.kind ?? 'scripture' }) as RecentEntry)
    : []

/**
 * JSON.stringify leaves out a kind that is undefined, and readRecentEntries puts it back. The
 * passage is copied for this, so the entry in memory keeps its kind.
 */
export const writtenEntries = (entries: readonly RecentEntry[]): object[] =>
  entries.map(entry => (entry.kind === 'scripture' ? { ...entry, kind: undefined } : entry))

/** The state's own entry, or nothing for a frame that can't be reopened. */
export function recentEntryOf(state: Frame, cleared: boolean): RecentEntry | undefined {
  if (state.kind === 'presentation') {
    // A page of quick use is in no library.
    if (state.quickUse) return undefined
    const { kind, deckId, revision, title, page, pages, step, revealCounts } = state
    // The id names the deck alone, so a deck has one entry: page 5 shown after page 3 replaces it.
    // A new revision replaces it as well.
    return { id: JSON.stringify([kind, deckId]), kind, deckId, revision, title, page, pages, step, revealCounts }
  }
  if (state.kind === 'hymn') {
    const { kind, songId, songRevision, format, title, book, scoreWidth, textZoom } = state
    const sections = state.sections ?? state.slides
    // Revision and format are part of the id, so the lyrics and the score of one song stand as two
    // entries.
    const id = JSON.stringify([songId, songRevision, format])
    return { id, kind, songId, songRevision, format, title, book, sections, scoreWidth, textZoom }
  }
  if (state.kind !== 'scripture') return undefined
  const ranges = rangesOf(state)
  // Without a range there is nothing to choose when the entry is restored.
  if (!ranges.length) return undefined
  // A frame that does not say whether it was a queue is judged by its ranges: two make a queue,
  // one does not.
  const queue = state.queue ?? ranges.length > 1
  const bibleVersion = scriptureVersionOf(state)
  // Copied, so that a later change to the frame's groups can't reach the remembered entry.
  const groups = structuredClone(state.groups ?? [])
  // The same ranges shown alone and as a queue get different ids and stand side by side. Whether
  // the screens were cleared is not in the id, so a cleared queue replaces its earlier entry.
  return {
    id: JSON.stringify([bibleVersion, queue, ranges]),
    kind: 'scripture',
    ranges,
    queue,
    cleared,
    bibleVersion,
    scriptureRevision: state.scriptureRevision ?? 6,
    title: state.title ?? references(groups),
    groups,
    scriptureTranslations: structuredClone(state.scriptureTranslations),
    scriptureComparisonLayout: state.scriptureComparisonLayout,
    manualEditId: state.manualEditId,
    textZoom: state.textZoom,
  }
}

/** The newest entry stands first, each only once. */
export const withRecentEntry = (entries: readonly RecentEntry[], entry: RecentEntry): RecentEntry[] =>
  [entry, ...entries.filter(each => each.id !== entry.id)].slice(0, recentLimit)
