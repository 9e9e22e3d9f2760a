// The current text of a role display, and the room that it shares with the texts beside it. Nobody scrolls there:
// where they are too long together, what comes next and the stage note get smaller first, then the current text. What
// is still too long follows the scrolling of the congregation's screens by whole lines.

import type { LiveState } from '../../common/frames/live-state.ts'
import type { DisplayRole } from '../../common/projection-status.ts'
import { element, screenText } from '../../common/ui-actions.ts'
import { largestFit, type RoleText } from '../../stage/stage.ts'
import { createSeenText } from './seen-text.ts'

const leastScale = 0.5
/** Where the congregation sees the whole text, nobody scrolls, and only smaller words show its end here. */
const leastWholeScale = 0.35
/** What comes next and the stage note. */
const leastBesideScale = 0.5
/** With more rows than this a caption needs the place of its title. */
const mostTitledRows = 4
/** Heights that differ by less are equal but for rounding. */
const roundingPx = 1

export interface CurrentText {
  element: HTMLElement
  /** Shows the text of the live state, beside which the role's other texts already stand. */
  show(live: LiveState | null | undefined, text: RoleText): void
  /** Its place has another size. */
  refit(): void
}

const pixels = (element: HTMLElement, property: 'height' | 'fontSize' | 'lineHeight'): number =>
  Number.parseFloat(getComputedStyle(element)[property])

/** How far down a line of the text begins. */
function lineTop(words: HTMLElement, line: number): number {
  const text = words.firstChild
  if (!line || !(text instanceof Text)) return 0
  const start = text.data.split('\n').slice(0, line).join('\n').length + 1
  const range = document.createRange()
  range.setStart(text, Math.min(start, text.length))
  range.setEnd(text, Math.min(start + 1, text.length))
  const lineHeight = pixels(words, 'lineHeight')
  const distance = range.getBoundingClientRect().top - words.getBoundingClientRect().top
  return Math.round(distance / lineHeight) * lineHeight
}

export function createCurrentText(role: DisplayRole): CurrentText {
  const viewport = element('div', 'role-current')
  const words = element('div')
  viewport.append(words)
  const readSeen = createSeenText()
  let shown: LiveState | null | undefined
  let shownText = ''
  let room = 0
  let largest = 0
  let isLong = false
  /** The line from which on the text fits its place. */
  let fittedFrom: number | undefined

  const wholeLines = () => {
    const lineHeight = pixels(words, 'lineHeight')
    return Math.floor((room + roundingPx) / lineHeight) * lineHeight
  }
  const fitFrom = (line: number, smallest: number) => {
    largestFit(largest * smallest, largest, fontSize => {
      words.style.fontSize = `${fontSize}px`
      return pixels(words, 'height') - lineTop(words, line) <= wholeLines() + roundingPx
    })
  }
  const follow = () => {
    if (!shown || !isLong) return
    const { top, lastTop } = readSeen(shown)
    if (lastTop !== fittedFrom) fitFrom(lastTop, lastTop ? leastScale : leastWholeScale)
    fittedFrom = lastTop
    viewport.style.maxHeight = `${wholeLines()}px`
    viewport.scrollTop = top > 0 && top === lastTop ? words.offsetHeight : lineTop(words, top)
  }
  /** Gives the current text all the room that the texts beside it can spare. */
  const shareRoom = (section: HTMLElement) => {
    section.removeAttribute('data-crowded')
    const fits = (scale: number) => {
      section.style.setProperty('--role-beside-scale', `${scale}`)
      return pixels(words, 'height') <= pixels(viewport, 'height')
    }
    const scale = largestFit(leastBesideScale, 1, fits)
    if (scale > leastBesideScale || fits(scale)) return
    // Rather than hide lines of theirs, the current text gets smaller too.
    words.style.fontSize = `${largest * leastScale}px`
    section.toggleAttribute('data-crowded', !fits(scale))
    words.style.fontSize = ''
  }
  const refit = () => {
    const section = viewport.parentElement
    // The place is as large as the style allows once the text is too long for it.
    viewport.style.maxHeight = ''
    words.style.fontSize = ''
    largest = pixels(words, 'fontSize')
    if (role === 'broadcast') {
      const rows = Math.round(pixels(words, 'height') / pixels(words, 'lineHeight'))
      section?.toggleAttribute('data-long', rows > mostTitledRows)
    } else if (section) {
      shareRoom(section)
    }
    room = pixels(viewport, 'height')
    const overflows = () => pixels(words, 'height') > room + roundingPx
    isLong = overflows()
    // Captions rather get small than leave something out; a speaker display is read from afar.
    if (isLong && role === 'broadcast') {
      fitFrom(0, leastScale)
      isLong = overflows()
    }
    fittedFrom = undefined
    follow()
    section?.style.setProperty('--role-text-size', `${pixels(words, 'fontSize')}px`)
  }
  return {
    element: viewport,
    show(live, text) {
      shown = live
      const next = JSON.stringify(text)
      if (next === shownText) return follow()
      shownText = next
      words.textContent = screenText(text.text)
      refit()
    },
    refit,
  }
}
