// Finds the text lines that the edges of a viewport cut, so that the page style can leave them out.
import { element } from '../common/ui-actions.ts'
import { drawnScale } from './drawn-scale.ts'

const textElements =
  '.stage-number, .stage-text, .stage-group-ref, .hymn-stanza-label, .hymn-line, .hymn-credits, .hymn-next-line'

interface Extent {
  top: number
  bottom: number
}

/** Characters are drawn on whole pixels. */
const roundingPx = 1
/** So far at most they reach out of the line that was measured, on the screens as in the console's small pictures. */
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

export function markCutLines(viewport: HTMLElement): void {
  const { top, bottom } = viewport.getBoundingClientRect()
  const scale = drawnScale(viewport)
  const isScrolling = viewport.scrollHeight - viewport.clientHeight > 1
  const lines = [...(isScrolling ? viewport.querySelectorAll(textElements) : [])]
    .filter(text => {
      const box = text.getBoundingClientRect()
      return box.bottom > top && box.top < bottom
    })
    .flatMap(text => linesOf(text, scale))
  const above = clearEdge(lines, top, 'bottom') - top
  const below = bottom - clearEdge(lines, bottom, 'top')
  const hiddenPart = (cut: number) => `${cut > 0 ? (cut + overhangPx) / scale : 0}px`
  viewport.toggleAttribute('data-cut-lines', above > 0 || below > 0)
  viewport.style.setProperty('--cut-above', hiddenPart(above))
  viewport.style.setProperty('--cut-below', hiddenPart(below))
}
