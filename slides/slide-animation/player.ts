// Plays an animation that is painted frame by frame. Each frame is painted off screen and shown whole.

/** Gives a picture's decoded bitmap, once for the whole playback. */
export type PictureDecoder = (picture: Blob) => Promise<ImageBitmap>

/** Draws the frame of that many milliseconds into the buffer, whose size it sets. */
export type CanvasPainter = (buffer: HTMLCanvasElement, elapsed: number, bitmap: PictureDecoder) => void | Promise<void>

export interface CanvasAnimation {
  /** Ends with the last frame shown, cancelled or its canvas gone; fails with the painter's failure. */
  completion: Promise<void>
  cancel(): void
}

export interface PictureCache {
  bitmap: PictureDecoder
  release(): Promise<void>
}

/** Keeps the pictures of what is drawn again and again. */
export function createPictureCache(): PictureCache {
  const pictures = new Map<Blob, Promise<ImageBitmap>>()
  return {
    bitmap(picture) {
      let decoded = pictures.get(picture)
      if (!decoded) {
        decoded = createImageBitmap(picture)
        pictures.set(picture, decoded)
      }
      return decoded
    },
    async release() {
      for (const result of await Promise.allSettled(pictures.values())) {
        if (result.status === 'fulfilled') result.value.close()
      }
    },
  }
}

function showFrame(canvas: HTMLCanvasElement, frame: HTMLCanvasElement): void {
  const context = canvas.getContext('2d')!
  context.save()
  context.resetTransform()
  context.globalAlpha = 1
  context.clearRect(0, 0, canvas.width, canvas.height)
  // An empty buffer cannot be drawn.
  if (frame.width && frame.height) context.drawImage(frame, 0, 0)
  context.restore()
}

/** Frames follow the clock: a slow painter gives fewer of them and never a longer animation. */
export function playCanvasAnimation(
  canvas: HTMLCanvasElement,
  { duration, paint }: { duration: number; paint: CanvasPainter },
): CanvasAnimation {
  const startedAt = performance.now()
  const buffer = document.createElement('canvas')
  const { bitmap, release } = createPictureCache()
  let cancelled = false
  let endWait = () => {}

  const nextFrame = () =>
    new Promise<void>(resolve => {
      const request = requestAnimationFrame(() => resolve())
      endWait = () => {
        cancelAnimationFrame(request)
        resolve()
      }
    })
  const isWanted = () => !cancelled && canvas.isConnected

  async function run(): Promise<void> {
    try {
      while (isWanted()) {
        const elapsed = Math.min(duration, performance.now() - startedAt)
        await paint(buffer, elapsed, bitmap)
        if (!isWanted()) return
        showFrame(canvas, buffer)
        if (elapsed === duration) return
        await nextFrame()
      }
    } finally {
      await release()
    }
  }

  return {
    completion: run(),
    cancel() {
      cancelled = true
      endWait()
    },
  }
}
