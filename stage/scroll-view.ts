// The text or score that stands on a stage: its scroll position, the whole lines at its edges, and what its fitting
// remembers.

import type { HymnFrame, LyricStyle } from '../common/frames/hymn.ts'
import type { LiveState } from '../common/frames/live-state.ts'
import { readFrame } from '../common/frames/stored.ts'
import { liveKey, localState, readLocal } from '../common/storage.ts'
import { element } from '../common/ui-actions.ts'
import { findLine, type LyricPage } from '../hymns/lyrics.ts'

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
  /** Equal for two texts of the same song or passage, whatever was corrected or laid out anew between them. */
  readonly text: string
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
  hymn?: HymnFrame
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

/** Which text stands on the stage: see `ScrollView`. */
const shownText = (stage: HTMLElement): string | undefined => stageViewport(stage) && views.get(stage)?.text

/** How far people had read of the stage's text when it was last drawn beside their screens. */
const readScrolls = new WeakMap<HTMLElement, number>()

/** Whether the text that people read stands elsewhere than on the stage: it is new there, or they have read on. */
export function isBehind(stage: HTMLElement, text: string, readText?: string, scroll = 0): boolean {
  if (readText !== text) {
    readScrolls.delete(stage)
    return false
  }
  const hasMoved = readScrolls.get(stage) !== scroll
  readScrolls.set(stage, scroll)
  return shownText(stage) === text ? hasMoved : scroll > 0
}

/** Where the stage's text stands that people read as well, also while all of it fits there. */
export const stageProgress = (stage: HTMLElement): number =>
  (readScrolls.has(stage) && stageViewport(stage) && views.get(stage)?.progress) || 0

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

/** How much smaller than laid out an element is drawn: the console's previews are, the screens are not. */
export const drawnScale = (part: HTMLElement): number => part.getBoundingClientRect().height / part.offsetHeight || 1

/** By what a reader finds the place: lines of a song, numbers of verses. */
function landmarksOf({ viewport, track }: ScrollView): { name: string; top: number; height: number }[] {
  const scale = drawnScale(viewport)
  const start = viewport.getBoundingClientRect().top - viewport.scrollTop * scale
  return Array.from(track.querySelectorAll('.hymn-line, .stage-number'), mark => {
    const { top, height } = mark.getBoundingClientRect()
    return { name: mark.textContent, top: (top - start) / scale, height: height / scale }
  })
}

interface Place {
  /** Fraction of the scroll range. */
  progress: number
  /** Once the new text is laid out. */
  goOn?(view: ScrollView): void
}

/**
 * Where a text begins: at the scroll position that it comes with, else where the stage's former text of the same song or
 * passage stands, else at its top. The line that people have come to stays at its height of the screen.
 */
export function readPlace(stage: HTMLElement, text: string, scroll?: number): Place {
  const former = views.get(stage)
  if (scroll !== undefined || !former?.progress || shownText(stage) !== text) return { progress: scroll ?? 0 }
  const { progress, viewport } = former
  // As far down the screen as the text is scrolled: the first line at its top, the last one at its end.
  const reached = progress * viewport.scrollHeight
  const marks = landmarksOf(former)
  const last = Math.max(
    0,
    marks.findLastIndex(({ top }) => top <= reached),
  )
  const namesOf = (landmarks: typeof marks) => landmarks.map(({ name }) => name)
  return {
    progress,
    goOn(view) {
      const newMarks = landmarksOf(view)
      const mark = marks[last]
      const newMark = newMarks[findLine(namesOf(marks), last, namesOf(newMarks))]
      const range = scrollRange(view)
      if (!mark || !newMark || range <= 0) return
      const newlyReached = newMark.top + ((reached - mark.top) * newMark.height) / (mark.height || 1)
      const offset = newlyReached - progress * view.viewport.clientHeight
      applyScroll(view, Math.min(1, Math.max(0, offset / range)))
    },
  }
}

const textElements =
  '.stage-number, .stage-text, .stage-group-ref, .hymn-stanza-label, .hymn-line, .hymn-credits, .hymn-next-line'

interface Extent {
  top: number
  bottom: number
}

/** Characters are drawn on whole pixels. */
const roundingPx = 1
/** How far characters may reach beyond their measured line, on the screens as in the console's small previews. */
const overhangPx = 2

let measuring: CanvasRenderingContext2D | undefined

/** Where the characters of each line begin and end: a font leaves room round them, more above than below. */
function linesOf(text: Element, scale: number): Extent[] {
  measuring ??= element('canvas').getContext('2d')!
  const { fontStyle, fontWeight, fontSize, fontFamily } = getComputedStyle(text)
  measuring.font = `${fontStyle} ${fontWeight} ${fontSize} ${fontFamily}`
  const font = measuring.measureText(text.textContent)
  const above = (font.fontBoundingBoxAscent - font.actualBoundingBoxAscent - roundingPx) * scale
  const below = (font.fontBoundingBoxDescent - font.actualBoundingBoxDescent - roundingPx) * scale
  const range = document.createRange()
  range.selectNodeContents(text)
  return Array.from(range.getClientRects(), ({ top, bottom }) => ({ top: top + above, bottom: bottom - below }))
}

/** Moves an edge to the far side of each line that it cuts, until it cuts none. */
function clearEdge(lines: readonly Extent[], edge: number, farSide: keyof Extent): number {
  const cut = lines.find(({ top, bottom }) => top < edge && bottom > edge)
  return cut ? clearEdge(lines, cut[farSide], farSide) : edge
}

/** The page style leaves out the lines that the edges of the viewport cut. */
function markCutLines(viewport: HTMLElement): void {
  const { top, bottom } = viewport.getBoundingClientRect()
  const scale = drawnScale(viewport)
  const range = viewport.scrollHeight - viewport.clientHeight
  const lines = [...(range > 1 ? viewport.querySelectorAll(textElements) : [])]
    .filter(text => {
      const box = text.getBoundingClientRect()
      return box.bottom > top && box.top < bottom
    })
    .flatMap(text => linesOf(text, scale))
  // Nothing lies beyond the beginning and the end, though the figures of a font may reach over the edge by a pixel.
  const above = viewport.scrollTop > 0 ? clearEdge(lines, top, 'bottom') - top : 0
  const below = range - viewport.scrollTop > 1 ? bottom - clearEdge(lines, bottom, 'top') : 0
  const hiddenPart = (cut: number) => `${cut > 0 ? (cut + overhangPx) / scale : 0}px`
  viewport.toggleAttribute('data-cut-lines', above > 0 || below > 0)
  viewport.style.setProperty('--cut-above', hiddenPart(above))
  viewport.style.setProperty('--cut-below', hiddenPart(below))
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

/** Keeps where the reader scrolled to, for every screen; nothing when the frame has left or stands there already. */
export function saveStageScroll(frameId: string, scroll: number): LiveState | undefined {
  const live = readLocal<LiveState | undefined>(liveKey, undefined)
  if (!live || live.frameId !== frameId || live.scroll === scroll) return undefined
  const scrolled: LiveState = { ...live, scroll }
  try {
    localState.setItem(liveKey, JSON.stringify(scrolled))
    return readFrame(scrolled)
  } catch {
    return undefined
  }
}
