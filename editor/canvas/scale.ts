// How large a page is drawn, so that it is sharp on its screen and never larger than that, and how a finished drawing
// gets from one canvas to another.

const pageWidth = 1600
const mostScale = 3

/** `minimum` is the least, as a share of the page's own 1600 units. */
export function displayScale(canvas: HTMLCanvasElement, minimum = 1): number {
  const shownWidth = canvas.clientWidth * (globalThis.devicePixelRatio || 1)
  return Math.min(mostScale, Math.ceil(Math.max(minimum * pageWidth, shownWidth) / 16) / 100)
}

/** Puts the drawing onto the canvas in one step, stretched to that size. */
export function copyDrawing(from: HTMLCanvasElement, to: HTMLCanvasElement, width: number, height: number): void {
  if (to.width !== width || to.height !== height) Object.assign(to, { width, height })
  const context = to.getContext('2d')!
  // Takes the place of what stood there, also where the drawing is transparent.
  context.globalCompositeOperation = 'copy'
  context.imageSmoothingQuality = 'medium'
  context.drawImage(from, 0, 0, width, height)
}
