// The text or score that stands on a stage: its scroll position and what its fitting remembers.

import type { LyricStyle } from '../common/frames/hymn.ts'
import type { LyricPage } from '../hymns/lyrics.ts'
import { markCutLines } from './cut-lines.ts'

interface SongFit {
  width: number
  height: number
  maximum: number
  fontSize: number
}

export interface ScrollView {
  readonly kind: 'scripture' | 'hymn'
  /** Two frames with the same key differ in scroll and zoom only. */
  readonly key: string
  readonly viewport: HTMLElement
  /** The element whose font size is fitted, or the column of score pages. */
  readonly track: HTMLElement
  /** Per cent, as asked for. */
  zoom: number
  /** Per cent, as drawn; it moves towards `zoom`. */
  displayedZoom: number
  /** Fraction of the scroll range. */
  progress: number
  /** The last offset in px that the view set or saw, to tell the reader's scrolling from its own. */
  scrollTop: number
  fittedFontSize?: number
  zoomFrame: number

  // Songs.
  /** Equal for two screens of the same song that is cut into the same screens. */
  sectionSong?: string
  sectionIndex?: number
  lyricPages?: LyricPage[]
  lyricStyle?: LyricStyle
  songFit?: SongFit
  nextCue?: HTMLElement
  lyricScale?: number
  ready?: Promise<boolean>
  finishSectionMotion?: () => void
}

const views = new WeakMap<HTMLElement, ScrollView>()

export const scrollView = (stage: HTMLElement): ScrollView | undefined => views.get(stage)

export function setScrollView(stage: HTMLElement, view: ScrollView): void {
  views.set(stage, view)
  view.viewport.addEventListener('scroll', () => markCutLines(view.viewport))
}

/** Ends what still runs on the stage's view and forgets it. */
export function dropScrollView(stage: HTMLElement): void {
  const view = views.get(stage)
  if (!view) return
  cancelAnimationFrame(view.zoomFrame)
  view.finishSectionMotion?.()
  views.delete(stage)
}

/** The scrolling element of the stage's text; nothing when a slide or a video stands in its place. */
export function stageViewport(stage: HTMLElement): HTMLElement | undefined {
  const viewport = views.get(stage)?.viewport
  return viewport && stage.contains(viewport) ? viewport : undefined
}

const scrollRange = ({ viewport }: ScrollView): number => viewport.scrollHeight - viewport.clientHeight

/** How much text lies above and below what the stage shows. What is just moving onto the stage doesn't count. */
export function hiddenText(stage: HTMLElement): { above: number; below: number } {
  const view = views.get(stage)
  if (!view || !stageViewport(stage) || view.viewport.tabIndex < 0) return { above: 0, below: 0 }
  const above = view.viewport.scrollTop
  return { above, below: Math.max(0, scrollRange(view) - above) }
}

export function applyScroll(view: ScrollView, progress = view.progress): void {
  view.viewport.scrollTop = progress * scrollRange(view)
  view.progress = progress
  // The browser rounds the offset: only what it made of it is known to be the view's own.
  view.scrollTop = view.viewport.scrollTop
}

/** After every change of the layout: the reading position holds, and only what overflows takes the focus. */
export function finishLayout(stage: HTMLElement, view: ScrollView): void {
  applyScroll(view)
  markCutLines(view.viewport)
  view.viewport.tabIndex = scrollRange(view) > 1 ? 0 : -1
  stage.dispatchEvent(new Event('stagelayout'))
}

/** The new fraction when the reader scrolled the stage's text; nothing for the view's own scrolling. */
export function readStageScroll(stage: HTMLElement, scrolled: EventTarget | null): number | undefined {
  const view = views.get(stage)
  if (!view || scrolled !== view.viewport || view.viewport.scrollTop === view.scrollTop) return undefined
  view.scrollTop = view.viewport.scrollTop
  const range = scrollRange(view)
  if (range <= 0) return undefined
  view.progress = view.scrollTop / range
  return view.progress
}
