// The zoom of a text or score, and its short way from one value to the next.
import { reducedMotion } from '../common/ui-actions.ts'
import { applyScroll, finishLayout, type ScrollView, scrollView } from './scroll-view.ts'

const zoomMs = 200
/** The cue of the next screen always stays smaller than the lines that it announces. */
export const cueScale = 0.74

/** Draws the view at its displayed zoom. */
export function applyZoom(view: ScrollView): void {
  const { track, displayedZoom, fittedFontSize, songFit, nextCue } = view
  if (!track.classList.contains('stage-lines')) {
    track.style.setProperty('--score-width', `${displayedZoom}%`)
    return
  }
  if (!fittedFontSize) return
  const limit = view.sectionSong && songFit ? songFit.fontSize : Number.POSITIVE_INFINITY
  const fontSize = Math.min((fittedFontSize * displayedZoom) / 100, limit)
  track.style.fontSize = `${fontSize}px`
  nextCue?.style.setProperty('--hymn-next-font-limit', `${fontSize * (view.lyricScale ?? 1) * cueScale}px`)
}

/** Takes over the scroll and zoom of a frame whose content already stands on the stage. */
export function updateScrollStage(stage: HTMLElement, view: ScrollView, zoom: number, scroll?: number): void {
  if (scroll !== undefined && scroll !== view.progress) applyScroll(view, scroll)
  if (zoom === view.zoom) return
  view.zoom = zoom
  cancelAnimationFrame(view.zoomFrame)
  const from = view.displayedZoom
  const durationMs = reducedMotion().matches || from === zoom ? 0 : zoomMs
  const start = performance.now()
  const step = (now: number): void => {
    if (scrollView(stage) !== view) return
    const progress = durationMs ? Math.min(1, Math.max(0, (now - start) / durationMs)) : 1
    view.displayedZoom = progress < 1 ? from + (zoom - from) * (1 - (1 - progress) ** 3) : zoom
    applyZoom(view)
    if (progress < 1) {
      applyScroll(view)
      view.zoomFrame = requestAnimationFrame(step)
    } else {
      view.zoomFrame = 0
      finishLayout(stage, view)
    }
  }
  if (durationMs) view.zoomFrame = requestAnimationFrame(step)
  else step(start)
}
