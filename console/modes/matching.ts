// Whether a preview shows the very content that is live, by kind of content.

import type { HymnFrame, LyricSection, ScorePage } from '../../common/frames/hymn.ts'
import type { LiveState } from '../../common/frames/live-state.ts'
import type { CountdownFrame, VideoFrame } from '../../common/frames/media.ts'
import type { PresentationState } from '../../common/frames/presentation.ts'
import type { ScriptureFrame } from '../../common/frames/scripture.ts'
import { scriptureTextStyle } from '../../common/projection-text-style.ts'
import { lyricStyle, normalizeScriptureComparisonLayout, normalizeScriptureVerseLayout } from '../../output/stage.ts'
import { scriptureVersionOf } from '../../scripture/bible-versions.ts'
import { sameRanges } from '../../scripture/ranges.ts'

type Live = LiveState | undefined

export const showsCountdown = (live: Live, task: Pick<CountdownFrame, 'id' | 'revision'> | undefined): boolean =>
  live?.kind === 'countdown' && live.id === task?.id && live.revision === task.revision

export const showsVideo = (live: Live, item: VideoFrame | undefined): boolean =>
  live?.kind === 'video' && live.mediaId === item?.mediaId

export const showsSlide = (live: Live, state: PresentationState | undefined): boolean =>
  live?.kind === 'presentation' &&
  live.deckId === state?.deckId &&
  live.revision === state.revision &&
  live.page === state.page &&
  (live.step ?? 1) === (state.step ?? 1)

type Fields = Record<string, unknown>

/** Equal as JSON text, and quick enough to ask with every answer of a screen. */
function sameJson(first: unknown, second: unknown): boolean {
  if (first === second) return true
  if (typeof first !== 'object' || typeof second !== 'object' || !first || !second) return false
  if (Array.isArray(first) !== Array.isArray(second)) return false
  const names = new Set([...Object.keys(first), ...Object.keys(second)])
  for (const name of names) {
    if (!sameJson((first as Fields)[name], (second as Fields)[name])) return false
  }
  return true
}

/** What the operator can change on a song without choosing another one. */
function hymnDetails({ lyricPage, lyricTitlePage, lyricCredits, lyricStyle: style, sections, slides }: HymnFrame) {
  const marks = ((sections ?? slides ?? []) as (LyricSection & ScorePage)[]).map(section => [
    section.cueLabel ?? '',
    section.stageNote ?? '',
  ])
  const credits = [lyricCredits?.text ?? '', lyricCredits?.hideCreditLines ?? false]
  return [lyricPage ?? null, Boolean(lyricTitlePage), credits, lyricStyle(style), marks]
}

export const showsHymn = (live: Live, hymn: HymnFrame | undefined): boolean =>
  hymn !== undefined &&
  live?.kind === 'hymn' &&
  live.songId === hymn.songId &&
  live.songRevision === hymn.songRevision &&
  live.format === hymn.format &&
  sameJson(hymnDetails(live), hymnDetails(hymn))

/** A queue that has come down to one passage looks like that passage by itself. */
const isQueue = ({ queue = true, ranges }: ScriptureFrame): boolean => queue && (ranges?.length ?? 0) > 1

const appearance = ({ scriptureStyle, scriptureVerseLayout }: ScriptureFrame) => [
  scriptureStyle ? scriptureTextStyle(scriptureStyle) : null,
  normalizeScriptureVerseLayout(scriptureVerseLayout),
]

type Comparison = Pick<ScriptureFrame, 'scriptureTranslations' | 'scriptureComparisonLayout'>

/** The comparison editions are asked for last: finding their verses takes the longest. */
export function showsPassage(live: Live, passage: ScriptureFrame, comparisonOf: () => Comparison): boolean {
  if (!live || (live.kind !== undefined && live.kind !== 'scripture')) return false
  const isSamePassage =
    live.manualEditId === passage.manualEditId &&
    sameJson(appearance(live), appearance(passage)) &&
    scriptureVersionOf(live) === scriptureVersionOf(passage) &&
    (live.scriptureRevision ?? 6) === (passage.scriptureRevision ?? 6) &&
    isQueue(live) === isQueue(passage) &&
    sameRanges(live.ranges ?? [], passage.ranges ?? [])
  if (!isSamePassage) return false
  const { scriptureTranslations = [], scriptureComparisonLayout } = comparisonOf()
  return (
    sameJson(live.scriptureTranslations ?? [], scriptureTranslations) &&
    (!scriptureTranslations.length ||
      normalizeScriptureComparisonLayout(live.scriptureComparisonLayout) ===
        normalizeScriptureComparisonLayout(scriptureComparisonLayout))
  )
}
