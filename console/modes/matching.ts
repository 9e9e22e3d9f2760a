// Whether a preview shows the very content that is live, by kind of content.

import type { HymnFrame, LyricSection, ScorePage } from '../../common/frames/hymn.ts'
import type { LiveState } from '../../common/frames/live-state.ts'
import type { CountdownFrame, VideoFrame } from '../../common/frames/media.ts'
import type { PresentationFrame } from '../../common/frames/presentation.ts'
import { sameJson } from '../../common/same-json.ts'
import { lyricStyle } from '../../stage/stage.ts'

type Live = LiveState | undefined

/**
 * Without a task the id is compared with undefined and fails, so task.revision is read only when
 * there is a task.
 */
export const showsCountdown = (live: Live, task: Pick<CountdownFrame, 'id' | 'revision'> | undefined): boolean =>
  live?.kind === 'countdown' && live.id === task?.id && live.revision === task.revision

export const showsVideo = (live: Live, item: VideoFrame | undefined): boolean =>
  live?.kind === 'video' && live.mediaId === item?.mediaId

/**
 * A missing step counts as the first on either side.
 */
export const showsSlide = (live: Live, state: PresentationFrame | undefined): boolean =>
  live?.kind === 'presentation' &&
  live.deckId === state?.deckId &&
  live.revision === state.revision &&
  live.page === state.page &&
  (live.step ?? 1) === (state.step ?? 1)

/** What the operator can change on a song without choosing another one. */
function hymnDetails({ lyricPage, lyricTitlePage, lyricCredits, lyricStyle: style, sections, slides }: HymnFrame) {
  // Only the labels and stage notes are compared here; a change in the words themselves shows only
  // through songRevision.
  const marks = ((sections ?? slides ?? []) as (LyricSection & ScorePage)[]).map(section => [
    section.cueLabel ?? '',
    section.stageNote ?? '',
  ])
  const credits = [lyricCredits?.text ?? '', lyricCredits?.hideCreditLines ?? false]
  // null stands for no chosen page and keeps it apart from page 0. The style goes through
  // lyricStyle first, so a missing style equals an empty one.
  return [lyricPage ?? null, Boolean(lyricTitlePage), credits, lyricStyle(style), marks]
}

/**
 * The details are compared last, once kind, song, revision and format agree.
 */
export const showsHymn = (live: Live, hymn: HymnFrame | undefined): boolean =>
  hymn !== undefined &&
  live?.kind === 'hymn' &&
  live.songId === hymn.songId &&
  live.songRevision === hymn.songRevision &&
  live.format === hymn.format &&
  sameJson(hymnDetails(live), hymnDetails(hymn))
