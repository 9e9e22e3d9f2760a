// Draws a hymn frame: the lyrics as one text, one screen at a time or as title page, and score pages.

import type { HymnFrame, LyricStyle, ScorePage } from '../common/frames/hymn.ts'
import { t } from '../common/i18n.ts'
import { element, screenText } from '../common/ui-actions.ts'
import { renderNextCue, renderStanza, writeLyricStyle } from '../hymns/lyric-elements.ts'
import { type DisplaySection, type LyricPage, lyricPages, lyricSections, lyricStyle } from '../hymns/lyrics.ts'
import { sameSong } from '../hymns/same-song.ts'
import { localScoreSongs } from '../hymns/scores.ts'
import { fitStage } from './fit.ts'
import { animateHymnSection } from './hymn-motion.ts'
import { clampScoreWidth, clampTextZoom } from './limits.ts'
import { applyTextAppearance, prepareStage } from './prepare.ts'
import { isScoreError, loadScore } from './score-cache.ts'
import {
  dropScrollView,
  finishLayout,
  isBehind,
  readPlace,
  type ScrollView,
  scrollView,
  setScrollView,
} from './scroll-view.ts'
import { applyZoom, updateScrollStage } from './zoom.ts'

/** What a frame shows, worked out before anything is drawn. */
interface HymnScene {
  isLyrics: boolean
  style: LyricStyle
  /** Only in split playback. */
  pages?: LyricPage[]
  page?: LyricPage
  sections: (DisplaySection | ScorePage)[]
  /** Equal for two screens of the same song. */
  song?: string
  /**
   * Decides between a new drawing and an update in place. Zoom and scroll position are left out,
   * so a frame that differs only in them keeps its elements.
   */
  key: string
  zoom: number
}

function readScene(frame: HymnFrame): HymnScene {
  const given = frame.sections ?? frame.slides ?? []
  // The first section speaks for all. An empty list counts as no lyrics, which does no harm
  // because the renderer returns before it draws one.
  const isLyrics = Boolean(given[0] && 'lines' in given[0] && Array.isArray(given[0].lines))
  const style = lyricStyle(frame.lyricStyle)
  const isPaged = isLyrics && !frame.lyricTitlePage && Number.isInteger(frame.lyricPage)
  const pages = isPaged ? lyricPages(frame) : undefined
  // An index outside the song gives no page, and the scene then falls back to the whole text.
  const page = pages?.[frame.lyricPage!]
  const sections = page ? [page] : isLyrics ? lyricSections(frame) : (given as ScorePage[])
  const { songId, songRevision, title, format } = frame
  // Holds the words of all screens, so a correction on one of them makes it a different song for
  // motion and font size. It stays undefined when no single screen is shown.
  const song =
    page &&
    JSON.stringify([songId, title, songRevision, format, style, pages!.map(({ label, lines }) => [label, lines])])
  return {
    isLyrics,
    style,
    pages: page && pages,
    page,
    sections,
    song,
    key: song
      ? JSON.stringify([song, frame.lyricPage])
      : JSON.stringify([
          songId,
          title,
          songRevision,
          format,
          sections,
          frame.lyricStyle,
          frame.lyricTitlePage,
          frame.lyricCredits,
        ]),
    zoom: isLyrics ? clampTextZoom(frame.textZoom) : clampScoreWidth(frame.scoreWidth),
  }
}

interface HymnElements {
  frame: HTMLElement
  heading: HTMLElement
  viewport: HTMLElement
  track: HTMLElement
}

function buildFrame(hymn: HymnFrame, scene: HymnScene): HymnElements {
  const frame = element('div', 'stage-frame hymn-stage')
  frame.classList.toggle('hymn-paged', Boolean(scene.page))
  frame.classList.toggle('hymn-title', scene.isLyrics && Boolean(hymn.lyricTitlePage))
  frame.classList.toggle('hymn-score', !scene.isLyrics)
  const heading = element('h1', 'stage-ref', screenText(hymn.title))
  const viewport = element('div', 'hymn-viewport stage-scroll-viewport')
  viewport.setAttribute('role', 'region')
  viewport.setAttribute('aria-label', t('整首诗歌'))
  const track = element('div', 'hymn-track')
  // The scene's style is filled in even when the frame names none, so the frame's own field
  // decides whether anything is written to the elements.
  if (scene.isLyrics && hymn.lyricStyle) {
    applyTextAppearance(frame, scene.style)
    writeLyricStyle(frame, scene.style)
    heading.hidden = !scene.style.showTitle && !hymn.lyricTitlePage
  }
  const label = scene.page?.screenLabel ?? (scene.isLyrics && hymn.lyricTitlePage ? t('歌名与署名') : undefined)
  if (label) {
    viewport.dataset.lyricPageLabel = label
    viewport.setAttribute('aria-label', label)
  }
  viewport.append(track)
  frame.append(heading, viewport)
  return { frame, heading, viewport, track }
}

function fillLyrics(hymn: HymnFrame, scene: HymnScene, view: ScrollView): void {
  const { track } = view
  track.classList.add('stage-lines')
  // A title page ends here, without a cue or a lyric scale.
  if (hymn.lyricTitlePage) {
    track.append(element('div', 'hymn-credits', screenText(hymn.lyricCredits?.text ?? '')))
    return
  }
  const sections = scene.sections as DisplaySection[]
  track.append(...sections.filter(({ lines }) => lines.length).map(section => renderStanza(section, scene.style)))
  // After the last screen the index points past the list, and undefined is handed on as the page
  // that follows.
  const cue = scene.page && renderNextCue(scene.pages?.[hymn.lyricPage! + 1], scene.style)
  if (cue) track.append(cue)
  view.nextCue = cue
  // Percent become a factor: a size of 80 gives 0.8. The fitting limits the cue with it, so this
  // must be set before fitStage runs.
  view.lyricScale = (scene.style.bilingual ? scene.style.primarySize : scene.style.size) / 100
}

let builtInSongs: ReturnType<typeof localScoreSongs> | undefined

/** Frames that an earlier release saved name pictures that are gone; the built-in song has them. */
async function scorePages(hymn: HymnFrame, pages: ScorePage[]): Promise<ScorePage[]> {
  const isRetired =
    hymn.format === 'numbered' && hymn.songId.startsWith('canaan:') && hymn.songRevision.startsWith('canaan-hd-')
  if (!isRetired) return pages
  try {
    // The promise itself is kept, so calls that overlap share one reading of the list. After a
    // failure it is cleared, and the next score tries again.
    builtInSongs ??= localScoreSongs('canaan')
    return (await builtInSongs).find(song => song.id === hymn.songId)?.sourcePages ?? pages
  } catch {
    builtInSongs = undefined
    return pages
  }
}

async function fillScore(stage: HTMLElement, hymn: HymnFrame, view: ScrollView, retry: boolean): Promise<boolean> {
  const { track } = view
  // Compares the view, not the hymn: the same hymn drawn again also ends this loading. It has to
  // be asked after every await, since a newer frame may have taken the stage meanwhile.
  const isShown = (): boolean => scrollView(stage) === view
  track.textContent = t('正在载入歌谱…')
  track.setAttribute('aria-busy', 'true')
  applyZoom(view)
  const pages = await scorePages(hymn, (hymn.sections ?? hymn.slides ?? []) as ScorePage[])
  if (!isShown()) return false
  // One placeholder for each page fixes the order, so pictures may arrive in whatever order they
  // like.
  const places = pages.map((_, index) => element('div', 'score-page-loading', t('正在载入第 {0} 页…', [index + 1])))
  track.replaceChildren(...places)
  const shown = await Promise.all(
    pages.map(async (page, index) => {
      const picture = await loadScore(page, hymn.title, index, { revision: hymn.songRevision, retry })
      if (!isShown()) return false
      places[index]!.replaceWith(picture)
      // Each picture changes the height of the track, so the layout is completed again for each
      // and not once at the end.
      finishLayout(stage, view)
      return !isScoreError(picture)
    }),
  )
  if (!isShown()) return false
  track.removeAttribute('aria-busy')
  // A page that failed has its error in its place, and the others stay; only the answer turns
  // false.
  return shown.every(Boolean)
}

/**
 * Names the text that a reading place belongs to. Title and revision are absent, so a corrected
 * song keeps its place, and a missing title page flag equals false.
 */
const textOf = ({ songId, format, lyricTitlePage = false, lyricPage }: HymnFrame): string =>
  JSON.stringify([songId, format, lyricTitlePage, lyricPage])

interface HymnStageOptions {
  retry?: boolean
  /** What people read. The same song without a scroll position goes on where they are. */
  read?: HymnFrame
}

/** True once the frame stands on the stage; false when a newer one replaced it or a score page failed. */
export async function renderHymnStage(
  stage: HTMLElement,
  hymn: HymnFrame,
  { retry = false, read }: HymnStageOptions = {},
): Promise<boolean> {
  const text = textOf(hymn)
  const former = scrollView(stage)?.hymn
  // Another song begins at its top, also one with the same number.
  if (former && !sameSong(former, hymn)) dropScrollView(stage)
  const readText = read && sameSong(read, hymn) ? textOf(read) : undefined
  if (hymn.scroll === undefined && isBehind(stage, text, readText, read?.scroll)) {
    // Draws what people read first, so that the new frame can take its place from it. It needs no
    // await, since the view is set before the call first yields, and the scroll position it is
    // given keeps it from repeating itself.
    void renderHymnStage(stage, { ...read!, scroll: read!.scroll ?? 0 })
  }
  const scene = readScene(hymn)
  if (!scene.sections.length) {
    dropScrollView(stage)
    prepareStage(stage, false, false)
    return true
  }
  // Read again, because the steps above may have dropped or replaced the view.
  const current = scrollView(stage)
  const isInPlace = current?.kind === 'hymn' && stage.contains(current.viewport)
  if (!retry && isInPlace && current.key === scene.key) {
    updateScrollStage(stage, current, scene.zoom, hymn.scroll)
    // A score still loading hands out its pending answer; lyrics have none and count as done.
    return current.ready ?? true
  }
  // Two texts that aren't split both have an undefined song, which must not pass for the same one.
  const isSameSong = scene.song !== undefined && current?.sectionSong === scene.song
  // Zero means no motion, also while an earlier one is still running. From screen 1 to 4 gives 1,
  // just like a single step; the motion itself checks for the neighbour.
  const direction =
    !retry && isInPlace && isSameSong && !current.finishSectionMotion
      ? Math.sign(hymn.lyricPage! - (current.sectionIndex ?? 0))
      : 0
  // Has to come before the drop, while the former view is still there to be read.
  const place = readPlace(stage, text, hymn.scroll)
  dropScrollView(stage)
  prepareStage(stage, false, true, hymn.pattern)

  const { frame, viewport, track } = buildFrame(hymn, scene)
  const view: ScrollView = {
    kind: 'hymn',
    key: scene.key,
    text,
    viewport,
    track,
    zoom: scene.zoom,
    displayedZoom: scene.zoom,
    progress: place.progress,
    scrollTop: 0,
    zoomFrame: 0,
    hymn,
    sectionSong: scene.song,
    sectionIndex: scene.page && hymn.lyricPage,
    lyricPages: scene.pages,
    lyricStyle: scene.style,
    songFit: isSameSong ? current?.songFit : undefined,
  }
  // Must precede the filling and fitting, which look the view up by its stage: a score would
  // otherwise take itself for replaced and stop.
  setScrollView(stage, view)
  // Only an attached frame has a height, and fitting does nothing without one.
  stage.append(frame)
  if (!scene.isLyrics) {
    view.ready = fillScore(stage, hymn, view, retry)
    return view.ready
  }
  fillLyrics(hymn, scene, view)
  fitStage(stage)
  place.goOn?.(view)
  if (direction && current) {
    // Measuring takes a while, and the answer doesn't wait for it. The eye sees nothing before this frame.
    requestAnimationFrame(() => {
      // A newer frame may have arrived before this callback; its stage must not get the old
      // motion.
      if (scrollView(stage) === view) animateHymnSection(stage, current, view, direction)
    })
  }
  return true
}
