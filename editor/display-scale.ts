// How large a page is drawn: with a pixel for each of the screen's. A browser that has to make a canvas smaller leaves
// out pixels, and small letters lose their strokes.

const pageWidth = 1600
const mostScale = 3

/** As a share of the page's own 1600 units; `hidden` is for a canvas that isn't shown yet. */
export function displayScale(canvas: HTMLCanvasElement, hidden = 1): number {
  const shownWidth = canvas.clientWidth * (globalThis.devicePixelRatio || 1)
  return Math.min(mostScale, shownWidth / pageWidth || hidden)
}
