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

/** The smallest size that a view shrinks to; what is still too long then scrolls. */
function smallestFont(stage: HTMLElement, view: ScrollView, maximum: number): number {
  if (view.kind === 'hymn') return Math.min(maximum, Math.max(13, stage.clientHeight * 0.046))
  const frame = view.viewport.parentElement
  if (frame?.classList.contains('is-multilingual')) {
    const share = frame.dataset.comparisonLayout === 'columns' ? 0.78 : 0.7
    return Math.min(maximum, Math.max(13, maximum * share))
  }
  if (frame?.classList.contains('is-combined')) return Math.min(maximum, Math.max(8, maximum * 0.34))
  return Math.max(13, (maximum * 68) / 72)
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
