// The current text of a role display, and the room that it shares with the texts beside it. Nobody scrolls there:
// where they are too long together, what comes next and the stage note get a little smaller first, then the current
// text, then the others again. What is still too long is scrolled by the same share as the congregation's screens, by
// whole lines.

import type { LiveState } from '../../common/frames/live-state.ts'
import type { DisplayRole } from '../../common/projection-status.ts'
import { element, screenText } from '../../common/ui-actions.ts'
import { largestFit, type RoleText } from '../../stage/stage.ts'

/** Captions rather get small than leave something out. */
const leastWholeScale = 0.3
/** A speaker display is read from afar. */
const leastReadScale = 0.5
/** What comes next and the stage note: before the current text gets smaller, and after it. */
const besideScales = { readable: 0.7, least: 0.5 }
/** Of the size that the current text would have alone: a long next page must not press it down further. */
const leastSharedScale = 0.7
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

export function createCurrentText(role: DisplayRole): CurrentText {
  const viewport = element('div', 'role-current')
  const words = element('div')
  viewport.append(words)
  let scroll = 0
  let shownText = ''
  let room = 0

  const fits = () => pixels(words, 'height') <= room + roundingPx
  const follow = () => {
    if (fits()) return
    const lineHeight = pixels(words, 'lineHeight')
    const seen = Math.floor((room + roundingPx) / lineHeight)
    viewport.style.maxHeight = `${seen * lineHeight}px`
    viewport.scrollTop = Math.round((pixels(words, 'height') / lineHeight - seen) * scroll) * lineHeight
  }
  /** Gives the current text all the room that the texts beside it can spare. */
  const shareRoom = (section: HTMLElement, largest: number) => {
    section.removeAttribute('data-crowded')
    const fits = (scale: number) => {
      section.style.setProperty('--role-beside-scale', `${scale}`)
      return pixels(words, 'height') <= pixels(viewport, 'height')
    }
    const fitsBetween = (least: number, most: number) => fits(largestFit(least, most, fits))
    if (fitsBetween(besideScales.readable, 1)) return
    // The current text will get smaller, too.
    const alone = largestFit(leastReadScale, 1, scale => {
      words.style.fontSize = `${largest * scale}px`
      return fits(0)
    })
    words.style.fontSize = `${largest * Math.max(leastReadScale, alone * leastSharedScale)}px`
    section.toggleAttribute('data-crowded', !fitsBetween(besideScales.least, besideScales.readable))
    words.style.fontSize = ''
  }
  const refit = () => {
    const section = viewport.parentElement
    // The place is as large as the style allows once the text is too long for it.
    viewport.style.maxHeight = ''
    words.style.fontSize = ''
    const largest = pixels(words, 'fontSize')
    if (role === 'stage' && section) shareRoom(section, largest)
    const fitsAt = (scale: number) => {
      const size = `${largest * scale}px`
      words.style.fontSize = size
      // The title of captions is never larger than their words, and so leaves them more room.
      section?.style.setProperty('--role-text-size', size)
      room = pixels(viewport, 'height')
      return fits()
    }
    largestFit(role === 'stage' ? leastReadScale : leastWholeScale, 1, fitsAt)
    follow()
  }
  return {
    element: viewport,
    show(live, text) {
      scroll = live?.scroll ?? 0
      const next = JSON.stringify(text)
      if (next === shownText) return follow()
      shownText = next
      words.textContent = screenText(text.text)
      refit()
    },
    refit,
  }
}
