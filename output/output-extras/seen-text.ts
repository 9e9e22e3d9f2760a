// What the congregation sees of a text that may be longer than its screens. The frame says only how far they
// are scrolled, so it is laid out here as on the first of them, and never shown.

import type { LiveState } from '../../common/frames/live-state.ts'
import { element } from '../../common/ui-actions.ts'
import { drawFrame, isScrolled, stageViewport } from '../../stage/stage.ts'
import { startNoticeDisplay } from './notice.ts'

/** Verses and lyric lines, by their place among the lines of the frame's plain text. */
export interface SeenText {
  /** The line at the top of the screens. */
  top: number
  /** The line at their top once they are scrolled to the end; the first one when they show the whole text. */
  lastTop: number
  /** For each place to which they may be scrolled: the line at their top, and the first one that is below them. */
  screens: readonly (readonly [first: number, end: number])[]
}

/** The edition that is shown as text elsewhere, and lyrics. */
const lineElements = ':is(.stage-text, .hymn-line):not(.scripture-comparison-edition:not([data-primary]) *)'

/** The line at the top once the text is scrolled so far. The edge hides what it cuts, so a whole row must be left. */
function lineAt(text: HTMLElement, scrollTop: number): number {
  const edge = text.getBoundingClientRect().top + scrollTop
  const lines = [...text.querySelectorAll(lineElements)]
  const first = lines.findIndex(line => {
    const row = Number.parseFloat(getComputedStyle(line).fontSize)
    return line.getBoundingClientRect().bottom > edge + row
  })
  return lines.slice(0, first).reduce((count, { textContent }) => count + textContent.split('\n').length, 0)
}

/** What stands wholly on the screens, whichever line is at their top. */
function screensOf(text: HTMLElement, height: number, lastTop: number): SeenText['screens'] {
  let line = 0
  const lines = [...text.querySelectorAll(lineElements)].map(element => {
    const { top, bottom } = element.getBoundingClientRect()
    const first = line
    line += element.textContent.split('\n').length
    return { first, end: line, top, bottom }
  })
  const screens = lines.map(({ first, top }, index): [number, number] => [
    first,
    lines.slice(index).findLast(({ bottom }) => bottom <= top + height)?.end ?? first,
  ])
  return screens.filter(([first]) => first <= lastTop)
}

export function createSeenText(): (live: LiveState) => SeenText {
  const screen = element('div', 'unseen-screen')
  const stage = element('div', 'stage')
  screen.append(stage)
  document.body.append(screen)
  // There it takes its room from the text.
  startNoticeDisplay('audience', screen)
  let layout = ''
  return live => {
    const { textZoom } = live as { textZoom?: number }
    const next = [stage.clientWidth, stage.clientHeight, textZoom].join(' ')
    // On an empty stage a new zoom and a new size hold at once.
    if (next !== layout) stage.replaceChildren()
    layout = next
    if (isScrolled(live)) void drawFrame(stage, live)
    else stage.replaceChildren()

    const viewport = stageViewport(stage)
    const text = viewport?.firstElementChild as HTMLElement | undefined
    const range = viewport && text ? text.offsetHeight - viewport.clientHeight : 0
    if (range <= 0) return { top: 0, lastTop: 0, screens: [] }
    const lastTop = lineAt(text!, range)
    return {
      top: lineAt(text!, viewport!.scrollTop),
      lastTop,
      screens: screensOf(text!, viewport!.clientHeight, lastTop),
    }
  }
}
