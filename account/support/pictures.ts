// Pictures in the messages of a ticket: each is fetched when it comes near the visible part.
import { atFirstSight } from '../../common/ui-actions.ts'
import { ask } from './state.ts'

const nearby = '80px'

export interface PictureLoader {
  watch(image: HTMLImageElement, attachmentId: string): void
  stop(): void
}

export function createPictureLoader(root: HTMLElement): PictureLoader {
  const attachments = new WeakMap<Element, string>()

  async function load(image: HTMLImageElement): Promise<void> {
    // A picture that cannot be had stays empty; its attachment can still be downloaded.
    const address = await ask('image', { id: attachments.get(image) }).catch(() => '')
    if (address && image.isConnected) image.src = address
  }

  const sight = atFirstSight(image => void load(image as HTMLImageElement), { root, rootMargin: nearby })

  return {
    watch(image, attachmentId) {
      attachments.set(image, attachmentId)
      sight.observe(image)
    },
    stop: () => sight.disconnect(),
  }
}
