// Finds the text lines that the edges of a viewport cut, so that the page style can leave them out.
import { drawnScale } from './drawn-scale.ts'

const textElements = '.stage-text, .stage-group-ref, .hymn-line, .hymn-credits, .hymn-next-line'
/** Characters leave this share of their line free above and below. */
const freeShare = 0.06

/** Top and bottom of the characters of each line; the boxes of lines themselves overlap. */
function* linesOf(text: Element, scale: number): Generator<{ top: number; bottom: number }> {
  const range = document.createRange()
  range.selectNodeContents(text)
  const half = Number.parseFloat(getComputedStyle(text).fontSize) * scale * (0.5 - freeShare)
  for (const { top, bottom } of range.getClientRects()) {
    const middle = (top + bottom) / 2
    yield { top: middle - half, bottom: middle + half }
  }
}

export function markCutLines(viewport: HTMLElement): void {
  const { top, bottom } = viewport.getBoundingClientRect()
  const scale = drawnScale(viewport)
  let above = 0
  let below = 0
  if (viewport.scrollHeight - viewport.clientHeight > 1) {
    for (const text of viewport.querySelectorAll(textElements)) {
      const box = text.getBoundingClientRect()
      if ((box.top >= top && box.bottom <= bottom) || box.bottom <= top || box.top >= bottom) continue
      for (const line of linesOf(text, scale)) {
        if (line.top < top && line.bottom > top) above = Math.max(above, line.bottom - top)
        if (line.bottom > bottom && line.top < bottom) below = Math.max(below, bottom - line.top)
      }
    }
  }
  viewport.toggleAttribute('data-cut-lines', above > 0 || below > 0)
  viewport.style.setProperty('--cut-above', `${above / scale}px`)
  viewport.style.setProperty('--cut-below', `${below / scale}px`)
}
