// How large a page is drawn: with a pixel for each of the screen's. A browser that has to make a canvas smaller leaves
// out pixels, and small letters lose their strokes.

const pageWidth = 1600
const mostScale = 3

/** As a share of the page's own 1600 units; `hidden` is for a canvas that isn't shown yet. */
export function displayScale(canvas: HTMLCanvasElement, hidden = 1): number {
  const shownWidth = canvas.clientWidth * (globalThis.devicePixelRatio || 1)
  return Math.min(mostScale, shownWidth / pageWidth || hidden)
}

/** A page of either shape is a whole number of pixels high where its width is a multiple of this. */
export const pageStep = pageWidth / 100

/** For the canvas of the editor, which is as wide as such steps: the drawing has exactly the shape of the page. */
export function canvasScale(canvas: HTMLCanvasElement): number {
  const shownWidth = Math.round(canvas.getBoundingClientRect().width * devicePixelRatio)
  return Math.min(mostScale, Math.ceil(shownWidth / pageStep) / 100 || 1)
}
