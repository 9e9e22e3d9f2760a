// Canvases that nobody sees: something is drawn on them, and they become a file or a part of the page.

interface Drawing {
  canvas: HTMLCanvasElement
  context: CanvasRenderingContext2D
}

export function createCanvas(width: number, height: number): Drawing {
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  // The graphics card is slow to give back what was drawn on it.
  return { canvas, context: canvas.getContext('2d', { willReadFrequently: true })! }
}

/** Gives the memory back at once; the browser would wait for its next collection. */
export function releaseCanvas(canvas: HTMLCanvasElement): void {
  canvas.width = 1
}

/** Releases the canvas, too. Fails with the given words. */
export async function saveCanvas(
  canvas: HTMLCanvasElement,
  failure: string,
  type: string,
  quality?: number,
): Promise<Blob> {
  const file = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, type, quality))
  releaseCanvas(canvas)
  if (!file) throw new Error(failure)
  return file
}

/**
 * Puts the whole drawing onto the canvas in one step, `width` pixels wide. A canvas that the page shows much smaller
 * than it is loses thin lines.
 */
export function copyDrawing(from: HTMLCanvasElement, to: HTMLCanvasElement, width: number): void {
  const height = Math.round((width * from.height) / from.width)
  if (to.width !== width || to.height !== height) Object.assign(to, { width, height })
  const context = to.getContext('2d')!
  // Takes the place of what stood there, also where the drawing is transparent.
  context.globalCompositeOperation = 'copy'
  context.imageSmoothingQuality = 'medium'
  context.drawImage(from, 0, 0, width, height)
}
