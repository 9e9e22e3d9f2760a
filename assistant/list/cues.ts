// The rules on single cues: what kind of thing each is, and where it belongs.

import { pageKeyOf, sameRevision } from '../../common/deck-records.ts'
import type {
  Cue,
  CueContent,
  CueMarks,
  CueOf,
  FlowDocument,
  MediaContent,
  RunMode,
} from '../../common/flow-records.ts'
import type { PresentationFrame } from '../../common/frames/presentation.ts'
import { t } from '../../common/i18n.ts'
import { sameSong } from '../../hymns/same-song.ts'

export type PageCue = CueOf<'presentation'>
type Content = CueContent & CueMarks

/** A page of a document that the library lists, not a slide made for the moment. */
export function documentPage<T extends Content>(cue: T): cue is T & PageCue {
  return cue.kind === 'presentation' && !cue.state.quickUse
}

/** A page of this very document; without one there is none. */
export function isPageOf(cue: Cue, deckId: string | undefined): cue is PageCue {
  return documentPage(cue) && cue.state.deckId === deckId
}

/** The pages of this version of the document that are in the list. */
export const queuedPages = (
  list: readonly Cue[],
  deck: Pick<PresentationFrame, 'deckId' | 'revision'>,
): ReadonlySet<number> =>
  new Set(list.flatMap(cue => (documentPage(cue) && sameRevision(cue.state, deck) ? cue.state.page : [])))

/** Cues of earlier versions say it by their id. */
export function isTemporary({ temporary, id }: Pick<Cue, 'temporary' | 'id'>): boolean {
  return temporary ?? !id.startsWith('slide:')
}

export function runMode({ kind, runMode }: Pick<MediaContent, 'kind' | 'runMode'>): RunMode {
  return runMode ?? (kind === 'audio' ? 'background' : 'screen')
}

/** Plays in the console, while the screens keep their frame. */
export function isBackground(cue: CueContent): boolean {
  return (cue.kind === 'video' || cue.kind === 'audio') && runMode(cue) === 'background'
}

/** Cues with the same source play the same thing, but for two songs that share a number. */
export function shortcutSource(cue: CueContent): string {
  switch (cue.kind) {
    case 'hymn':
      return `hymn:${cue.state.songId}:${cue.state.format}`
    case 'countdown':
      return `countdown:${cue.task.id}`
    case 'video':
    case 'audio':
      return `${cue.kind}:${cue.mediaId}`
    case 'presentation':
    case 'quick-page':
    case 'scripture':
      return ''
  }
}

/** They play the same thing. */
export const sameSource = (one: CueContent, other: CueContent): boolean =>
  shortcutSource(one) === shortcutSource(other) &&
  (one.kind !== 'hymn' || other.kind !== 'hymn' || sameSong(one.state, other.state))

export function pageKey({ pageKey, state }: PageCue): string {
  return pageKey ?? pageKeyOf(state.page)
}

/** The run of a document's cues that one inserted at this position belongs to: only between two of them. */
export function flowDocumentAt(list: readonly Cue[], index: number): FlowDocument | undefined {
  const before = list[index - 1]?.flowDocument
  return before && list[index]?.flowDocument?.id === before.id ? before : undefined
}

/** Moves one cue. `to` is counted without it. It belongs where it then stands, unless it is a document's own page. */
export function moveCue(list: readonly Cue[], from: number, to: number): Cue[] {
  const rest = list.toSpliced(from, 1)
  const cue = { ...list[from]! }
  delete cue.missingPageAnchor
  if (!documentPage(cue)) cue.flowDocument = flowDocumentAt(rest, to)
  return rest.toSpliced(to, 0, cue)
}

/** The play order of a document as cues for a saved flow. */
export function copyDocumentOrder(
  { deckId, title }: Pick<PresentationFrame, 'deckId' | 'title'>,
  cues: readonly Cue[],
): Cue[] {
  const flowDocument = { id: crypto.randomUUID(), deckId, title }
  return cues.map(cue => ({ ...structuredClone(cue), id: crypto.randomUUID(), flowDocument, temporary: false }))
}

/** Minutes and seconds, or nothing when the length isn't known. */
export function durationText(seconds: number | undefined): string {
  if (seconds === undefined || !Number.isFinite(seconds)) return ''
  return `${Math.floor(seconds / 60)}:${String(Math.floor(seconds % 60)).padStart(2, '0')}`
}

/** How long it plays. A countdown to a time of day is as long as the time until then. */
export function lengthText(cue: CueContent & { duration?: number }): string {
  const isUntilClock = cue.kind === 'countdown' && cue.task.timing === 'clock'
  return isUntilClock ? t('到 {0}', [cue.task.clock]) : durationText(cue.duration)
}

/** How the filters of lists compare texts: without white space, and without signs that nobody sees. */
export function normalize(text: string): string {
  return text
    .normalize('NFKC')
    .toLocaleLowerCase()
    .replace(/[\s\p{Cf}]+/gu, '')
}
