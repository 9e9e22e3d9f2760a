// Pictures in the messages of a ticket: each is fetched when it comes near the visible part.
import { ask } from './state.ts'

const nearby = '80px'

export interface PictureLoader {
  watch(image: HTMLImageElement, attachmentId: string): void
  stop(): void
}

export function createPictureLoader(root: HTMLElement): PictureLoader {
  const waiting = new Map<Element, string>()

  async function load(image: HTMLImageElement, id: string): Promise<void> {
    // A picture that cannot be had stays empty; its attachment can still be downloaded.
    const address = await ask('image', { id }).catch(() => '')
    if (address && image.isConnected) image.src = address
  }

  const observer = new IntersectionObserver(
    entries => {
      for (const { target, isIntersecting } of entries) {
        const id = waiting.get(target)
        if (!isIntersecting || id === undefined) continue
        waiting.delete(target)
        observer.unobserve(target)
        load(target as HTMLImageElement, id)
      }
    },
    { root, rootMargin: nearby },
  )

  return {
    watch(image, attachmentId) {
      waiting.set(image, attachmentId)
      observer.observe(image)
    },
    stop() {
      observer.disconnect()
      waiting.clear()
    },
  }
}
