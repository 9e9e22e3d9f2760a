// Where a text is turned: the first verse or stanza that wasn't wholly readable comes to the top. The stops follow from
// the layout alone, so that the way back finds them again.

import { type Extent, linesWithin } from './cut-lines.ts'
import { drawnScale } from './drawn-scale.ts'

const wholes =
  '.scripture-comparison-verse, :not(.scripture-comparison-edition) > .stage-text, .hymn-stanza, .hymn-next-cue, .hymn-credits'
/** The name of a passage stays with its first verse. */
const passageName = '.stage-group-ref'
/** Two languages that are sung to the same notes. */
const lineGroup = '.hymn-line-group'
/** What is higher than the screen comes to the top only when that leads on by this share of the screen. */
const leastTurn = 0.35
/** So many lines at the end are no screen of their own. */
const restLines = 2
/** Screens of different sizes don't round their lines alike. */
const samePlace = 0.02
/** The last screen is never emptier than this. */
const mostRoom = 0.5

interface Whole extends Extent {
  lines(): Extent[]
}

/** All places are px from the beginning of the text, as it is laid out. */
interface LongText {
  wholes: readonly Whole[]
  lineHeight: number
  screenHeight: number
  /** Where the last line comes into sight. */
  end: number
  /** How far the text can be scrolled. */
  range: number
}

const highest = (lines: readonly Extent[]) => Math.min(...lines.map(({ top }) => top))
const lowest = (lines: readonly Extent[]) => Math.max(...lines.map(({ bottom }) => bottom))

/** How far a text is scrolled when its last line comes into sight; `beginLastScreen` leaves room below it. */
export const textEnd = ({ scrollHeight, clientHeight, style }: HTMLElement): number =>
  scrollHeight - clientHeight - (Number.parseFloat(style.paddingBottom) || 0)

function readText(viewport: HTMLElement): LongText {
  const { clientHeight, scrollHeight, scrollTop } = viewport
  const scale = drawnScale(viewport)
  const start = viewport.getBoundingClientRect().top - scrollTop * scale
  const placed = ({ top, bottom }: Extent): Extent => ({ top: (top - start) / scale, bottom: (bottom - start) / scale })
  const linesOf = (block: Element): Extent[] => {
    const groups = [...block.querySelectorAll(lineGroup)].map(group => linesWithin(group, scale))
    const lines = groups.length
      ? groups.filter(({ length }) => length).map(group => ({ top: highest(group), bottom: lowest(group) }))
      : linesWithin(block, scale)
    return lines.map(placed)
  }
  let nameTop: number | undefined
  const found: Whole[] = []
  for (const block of viewport.querySelectorAll(`${wholes}, ${passageName}`)) {
    const { top, bottom } = placed(block.getBoundingClientRect())
    if (block.matches(passageName)) nameTop = top
    else {
      found.push({ top: nameTop ?? top, bottom, lines: () => linesOf(block) })
      nameTop = undefined
    }
  }
  return {
    wholes: found,
    lineHeight: Number.parseFloat(getComputedStyle(viewport.firstElementChild!).lineHeight),
    screenHeight: clientHeight,
    end: textEnd(viewport),
    range: scrollHeight - clientHeight,
  }
}

function stopAfter({ wholes, lineHeight, screenHeight, end, range }: LongText, from: number): number {
  const edge = from + screenHeight
  const isUnread = ({ bottom }: Extent) => bottom > edge
  const whole = wholes.find(whole => isUnread(whole) && whole.lines().some(isUnread))
  if (!whole) return range
  const lines = whole.lines()
  const unread = highest(lines.filter(isUnread))
  const isHigh = lowest(lines) - whole.top > screenHeight
  let stop = whole.top
  if (isHigh && stop < from + leastTurn * screenHeight) {
    // By lines: the last one that was read stays in sight.
    const read = lines.filter(({ top, bottom }) => top > from + lineHeight / 2 && bottom <= unread)
    stop = (read.length ? Math.max(...read.map(({ top }) => top)) : unread) - lineHeight / 10
  }
  if (stop < end && end <= unread && end - stop <= restLines * lineHeight) return end
  return Math.min(stop, range)
}

function stopBefore(text: LongText, from: number): number {
  let stop = 0
  for (let next = 0; next < from - samePlace * text.screenHeight; next = stopAfter(text, next)) stop = next
  return stop
}

/** How far to scroll for the next or the previous screen of a text. */
export function verseTurn(viewport: HTMLElement, direction: 1 | -1): number {
  const text = readText(viewport)
  const { scrollTop } = viewport
  return (direction === 1 ? stopAfter : stopBefore)(text, scrollTop) - scrollTop
}

/**
 * Before the text is laid out anew for a place of another size. What is answered brings the verse that stood at the top
 * back there: by the fraction that is scrolled alone, half of it could be hidden. Nothing at the beginning of a text.
 */
export function holdVerse(viewport: HTMLElement): (() => void) | undefined {
  const { scrollTop } = viewport
  const { wholes, lineHeight } = readText(viewport)
  const index = wholes.findIndex(({ bottom }) => bottom > scrollTop + lineHeight / 2)
  const held = wholes[index]
  if (!held || scrollTop < 1) return undefined
  const share = (scrollTop - held.top) / (held.bottom - held.top)
  return () => {
    const whole = readText(viewport).wholes[index]
    if (whole) viewport.scrollTop = whole.top + share * (whole.bottom - whole.top)
  }
}

/** Leaves so much room below a long text that its last screen, too, begins with a whole verse. */
export function beginLastScreen(viewport: HTMLElement): void {
  const end = textEnd(viewport)
  const first = end > 1 ? readText(viewport).wholes.find(({ top }) => top >= end) : undefined
  const room = first ? first.top - end : 0
  viewport.style.paddingBottom = room < mostRoom * viewport.clientHeight ? `${room}px` : ''
}
