// Fits the text of a stage to its size.

import { element } from '../common/ui-actions.ts'
import { renderNextCue, renderStanza } from '../hymns/lyric-elements.ts'
import { fitLines } from './fit-lines.ts'
import { textZooms } from './limits.ts'
import { fitQuickPage } from './quick-page.ts'
import { finishLayout, type ScrollView, scrollView } from './scroll-view.ts'
import { applyZoom, cueScale } from './zoom.ts'

/**
 * One font size for all screens of a song, so that turning a page never changes it: the largest at which each fits
 * together with the cue of the one after it.
 */
function fitHymnPages(view: ScrollView, maximum: number): number {
  const { track, viewport, lyricPages = [], lyricStyle, songFit } = view
  const width = track.clientWidth
  const height = viewport.clientHeight
  if (!lyricStyle) return maximum
  if (songFit?.width === width && songFit.height === height && songFit.maximum === maximum) return songFit.fontSize

  const measure = element('div', `${track.className} hymn-measure`)
  measure.style.width = `${width}px`
  measure.append(
    ...lyricPages.map((page, index) => {
      const screen = element('div')
      const cue = renderNextCue(lyricPages[index + 1], lyricStyle)
      // In em, so that the cue follows the sizes that are tried.
      cue?.style.setProperty('--hymn-next-font-limit', `${(view.lyricScale ?? 1) * cueScale}em`)
      screen.append(renderStanza(page, lyricStyle), ...(cue ? [cue] : []))
      return screen
    }),
  )
  viewport.append(measure)
  const fontSize = fitLines(measure, height, 1, (maximum * textZooms.max) / 100)
  measure.remove()
  view.songFit = { width, height, maximum, fontSize }
  return fontSize
}

/**
 * The smallest sizes that texts on the wall shrink to: in pixels, and as a share of the largest size of their scene. What
 * is still too long then scrolls.
 */
const smallest = {
  pixels: 13,
  passage: 68 / 72,
  comparison: { columns: 0.78, rows: 0.7 },
  /** Several passages share the screen. */
  combined: { pixels: 8, share: 0.34 },
  /** Of the height of the stage. */
  hymn: 0.046,
}

function smallestFont(stage: HTMLElement, view: ScrollView, maximum: number): number {
  const atLeast = (size: number, pixels = smallest.pixels) => Math.min(maximum, Math.max(pixels, size))
  if (view.kind === 'hymn') return atLeast(stage.clientHeight * smallest.hymn)
  const frame = view.viewport.parentElement
  if (frame?.classList.contains('is-multilingual')) {
    const { columns, rows } = smallest.comparison
    return atLeast(maximum * (frame.dataset.comparisonLayout === 'columns' ? columns : rows))
  }
  const { pixels, share } = smallest.combined
  if (frame?.classList.contains('is-combined')) return atLeast(maximum * share, pixels)
  return Math.max(smallest.pixels, maximum * smallest.passage)
}

/** Fits the stage's text and puts zoom and scroll back in place; nothing while the stage is hidden. */
export function fitStage(stage: HTMLElement): void {
  const view = scrollView(stage)
  if (!view) fitQuickPage(stage)
  if (!view?.viewport.clientHeight) return
  const { track, viewport } = view
  if (track.classList.contains('stage-lines')) {
    // The style rules set the largest size of each kind of scene.
    track.style.removeProperty('font-size')
    const style = getComputedStyle(track)
    const maximum = Number.parseFloat(style.fontSize)
    const leastScale = Number(style.getPropertyValue('--least-text-scale')) || 1
    const minimum = smallestFont(stage, view, maximum) * leastScale
    view.fittedFontSize = view.sectionSong
      ? Math.min(maximum, Math.max(minimum, fitHymnPages(view, maximum)))
      : fitLines(track, viewport.clientHeight, minimum, maximum)
    applyZoom(view)
  }
  finishLayout(stage, view)
}
