// A cache of decoded pictures for a page that is drawn again and again: decoding takes longer than all the rest.

import type { PictureDecoder } from '../../slides/slide-animation.ts'

type Pictures = Map<Blob, Promise<ImageBitmap>>

export interface PictureMemory {
  /** What the drawing doesn't use any more is released after it. One drawing at a time. */
  draw(run: (bitmap: PictureDecoder) => Promise<void>): Promise<void>
  /** Waits for a drawing on its way. */
  release(): void
}

function close(pictures: Pictures): void {
  for (const decoded of pictures.values()) {
    decoded.then(
      bitmap => bitmap.close(),
      () => {},
    )
  }
}

export function createPictureMemory(): PictureMemory {
  let kept: Pictures = new Map()
  let lastDraw = Promise.resolve()

  async function draw(run: (bitmap: PictureDecoder) => Promise<void>): Promise<void> {
    const used: Pictures = new Map()
    try {
      await run(picture => {
        const decoded = used.get(picture) ?? kept.get(picture) ?? createImageBitmap(picture)
        used.set(picture, decoded)
        kept.delete(picture)
        return decoded
      })
    } finally {
      close(kept)
      kept = used
    }
  }

  return {
    draw(run) {
      const drawing = draw(run)
      lastDraw = drawing.catch(() => {})
      return drawing
    },
    release() {
      void lastDraw.then(() => {
        close(kept)
        kept = new Map()
      })
    },
  }
}
