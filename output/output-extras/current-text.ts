// The current text of a role display, and the room that it shares with the texts beside it. Nobody scrolls there:
// where they are too long together, what comes next and the stage note get smaller first, then the current text. What
// is still too long follows the scrolling of the congregation's screens by whole lines.

import type { LiveState } from '../../common/frames/live-state.ts'
import type { DisplayRole } from '../../common/projection-status.ts'
import { element, screenText } from '../../common/ui-actions.ts'
import { largestFit, type RoleText } from '../../stage/stage.ts'
import { createSeenText, type SeenText } from './seen-text.ts'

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

/** How far down each line of the text begins. */
function lineTops(words: HTMLElement): number[] {
  const text = words.firstChild
  if (!(text instanceof Text)) return [0]
  const lineHeight = pixels(words, 'lineHeight')
  const { top } = words.getBoundingClientRect()
  const range = document.createRange()
  let start = 0
  return text.data.split('\n').map((line, index) => {
    range.setStart(text, Math.min(start, text.length))
    range.setEnd(text, Math.min(start + 1, text.length))
    start += line.length + 1
    return index && Math.round((range.getBoundingClientRect().top - top) / lineHeight) * lineHeight
  })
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
  /** The screens of the congregation whose lines fit its place. */
  let fittedScreens = ''

  const wholeLines = () => {
    const lineHeight = pixels(words, 'lineHeight')
    return Math.floor((room + roundingPx) / lineHeight) * lineHeight
  }
  /** Whatever the congregation reads between two turns must find its place here. */
  const fitScreens = (screens: SeenText['screens'], smallest: number) => {
    largestFit(largest * smallest, largest, fontSize => {
      words.style.fontSize = `${fontSize}px`
      const tops = lineTops(words)
      const height = pixels(words, 'height')
      return screens.every(([first, end]) => (tops[end] ?? height) - tops[first]! <= wholeLines() + roundingPx)
    })
  }
  const follow = () => {
    if (!shown || !isLong) return
    const { top, lastTop, screens } = readSeen(shown)
    const needed = [...screens, [lastTop, Number.POSITIVE_INFINITY] as const]
    if (needed.join() !== fittedScreens) fitScreens(needed, lastTop ? leastScale : leastWholeScale)
    fittedScreens = needed.join()
    viewport.style.maxHeight = `${wholeLines()}px`
    viewport.scrollTop = top > 0 && top === lastTop ? words.offsetHeight : (lineTops(words)[top] ?? 0)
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
      fitScreens([[0, Number.POSITIVE_INFINITY]], leastScale)
      isLong = overflows()
    }
    fittedScreens = ''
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
