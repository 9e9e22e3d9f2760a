// How large a page is drawn, so that it is sharp on its screen and never larger than that.

const pageWidth = 1600
const mostScale = 3

/** `minimum` is the least, as a share of the page's own 1600 units. */
export function displayScale(canvas: HTMLCanvasElement, minimum = 1): number {
  const shownWidth = canvas.clientWidth * (globalThis.devicePixelRatio || 1)
  return Math.min(mostScale, Math.ceil(Math.max(minimum * pageWidth, shownWidth) / 16) / 100)
}
