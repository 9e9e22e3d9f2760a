// The hymn preview: the current song as the live controls would send it.

import type { HymnFrame } from '../../common/frames/hymn.ts'
import { type FrameMarks, uncovered } from '../../common/frames/live-state.ts'
import { t } from '../../common/i18n.ts'
import { screens } from '../../output/screens.ts'
import { clampScoreWidth, clampTextZoom, hymnFormatLabel, renderHymnStage, renderStage } from '../../stage/stage.ts'
import { consoleState } from '../state.ts'
import { titleLibrary } from './headings.ts'
import { showsHymn } from './matching.ts'
import type { Mode } from './mode.ts'
import { createOutcomes, type Outcome } from './outcome.ts'
import { previewReadingScroll } from './scripture.ts'

export const previewedHymn = (): HymnFrame | undefined =>
  consoleState.hymnLive.decorate(consoleState.hymnWorkspace.current())

export const hymnIsLive = (): boolean => showsHymn(screens.live(), previewedHymn())

const liveHymn = (): HymnFrame | undefined => (hymnIsLive() ? (screens.live() as HymnFrame) : undefined)

export const hymnSections = (hymn: HymnFrame | undefined) => hymn?.sections ?? hymn?.slides ?? []

/** A song without lyric lines shows the pages of its score. */
export const isScore = (hymn: HymnFrame | undefined): boolean => {
  const first = hymnSections(hymn)[0]
  return first !== undefined && !('lines' in first)
}

/** The word for the previewed song's material. */
export function previewedFormat(): string | undefined {
  const hymn = previewedHymn()
  return hymn && hymnFormatLabel(hymn.format, hymnSections(hymn) as typeof hymn.sections)
}

/** Size of lyrics and width of scores: the screens' while the song is live, else the console's. */
export function hymnSizes(live = liveHymn()): { textZoom: number; scoreWidth: number } {
  const { textZoom, scoreWidth } = live ?? consoleState.preview
  return { textZoom: clampTextZoom(textZoom), scoreWidth: clampScoreWidth(scoreWidth) }
}

/** A song that was put on for a moment keeps the way back while its lyrics are turned. */
function interruptionOf({ songId, format }: HymnFrame): FrameMarks {
  const live = screens.live()
  const isSameSong = live?.kind === 'hymn' && live.songId === songId && live.format === format
  const mark = isSameSong ? live.assistantInterruption : undefined
  return mark === undefined ? {} : { assistantInterruption: mark }
}

function hymnPushState(): (HymnFrame & FrameMarks) | undefined {
  const hymn = previewedHymn()
  return hymn && { ...hymn, ...interruptionOf(hymn), scroll: previewReadingScroll(hymnIsLive()), ...hymnSizes() }
}

const scores = createOutcomes()

const scoreKey = ({ songId, songRevision, format, sections, slides }: HymnFrame): string =>
  JSON.stringify([songId, songRevision, format, sections ?? slides])

/** Words stand at once; the pages of a score have to be read. */
export function hymnStatus(hymn = previewedHymn()): Outcome | undefined {
  if (!hymn) return undefined
  return isScore(hymn) ? scores.of(scoreKey(hymn)) : 'ready'
}

/** `retry` reads a score again that could not be shown. */
export function drawHymn(stage: HTMLElement, retry = false): void {
  const hymn = previewedHymn()
  if (!hymn) {
    renderStage(stage, undefined)
    return
  }
  const live = liveHymn()
  const onScreens = live ? undefined : uncovered(screens.live())
  const read = onScreens?.kind === 'hymn' ? onScreens : undefined
  const scroll = live && (live.scroll ?? 0)
  const rendered = renderHymnStage(stage, { ...hymn, ...hymnSizes(live), scroll }, { retry, read })
  if (isScore(hymn)) scores.follow(scoreKey(hymn), rendered)
}

export const hymns: Mode = {
  icon: 'audio',
  panes: ['hymn-library', 'hymn-reading'],
  title: '选择诗歌',
  pushLabel: '上屏诗歌',
  open() {
    titleLibrary(t('诗歌目录'))
    consoleState.hymnWorkspace.search('')
    void consoleState.hymnWorkspace.open()
  },
  find(live) {
    if (live.kind !== 'hymn') return undefined
    return () => {
      consoleState.hymnLive.reset()
      return consoleState.hymnWorkspace.restore(live, '', { liveSnapshot: true })
    }
  },
  search: (text, submitted) => consoleState.hymnWorkspace.search(text, submitted),
  caption: () => previewedHymn()?.title ?? t('请先选择诗歌'),
  draw: stage => drawHymn(stage),
  isLive: hymnIsLive,
  isReady: () => hymnStatus() === 'ready',
  push() {
    const frame = hymnPushState()
    return frame && { frame }
  },
}
