// The canvas context that pages and objects are drawn on, with what its owner tells the painters through it.
import type { AnimationStates, PictureDecoder } from '../slide-animation.ts'
import type { SlideLinkRegion } from '../slide-text.ts'

export type DrawingContext = CanvasRenderingContext2D & {
  /** By object id; absent means that nothing is animated. */
  elementAnimations?: AnimationStates
  /** Keeps the pictures of a whole animation; who gives it releases them. */
  animationBitmap?: PictureDecoder
  /** When the page went on screen, in milliseconds since the epoch. */
  widgetStartedAt?: number
  /** Text is being written in the object with this id: nothing of it is cut off, or the writer would not see it. */
  writtenObject?: string | undefined
  /** Filled with the places of linked text. */
  slideLinkRegions?: SlideLinkRegion[]
}

/** Draws something and puts the state of the context back, also after a failure. */
export function drawApart(context: DrawingContext, draw: () => void): void {
  context.save()
  try {
    draw()
  } finally {
    context.restore()
  }
}

/** Empties a canvas; one that keeps its size is ready at once, a new size takes longer than drawing a page. */
export function resizeCanvas(canvas: HTMLCanvasElement, width: number, height: number): DrawingContext {
  // On the console's page it would take a missing font from the interface's language, and break lines elsewhere.
  canvas.lang = ''
  const context = canvas.getContext('2d')!
  if (canvas.width === width && canvas.height === height) context.reset()
  else {
    canvas.width = width
    canvas.height = height
  }
  return context
}
