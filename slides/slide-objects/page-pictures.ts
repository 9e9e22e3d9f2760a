// Decodes the pictures of a page for one draw.
import type { PictureDecoder } from '../slide-animation.ts'
import type { Slide } from '../types.ts'

export interface PagePictures {
  /** The picture of an imported page as its file shows it. */
  reference?: ImageBitmap
  /** The drawings of an imported page, under its objects. */
  graphics?: ImageBitmap
  background?: ImageBitmap
  image?: ImageBitmap
}

/** Only the page picture must be readable; the others are left out when they aren't. */
export async function readPagePictures(
  slide: Slide,
  shared: PictureDecoder | undefined,
): Promise<{ pictures: PagePictures; release(): void }> {
  const own: ImageBitmap[] = []
  const release = () => {
    for (const bitmap of own) bitmap.close()
  }

  async function decode(picture: Blob): Promise<ImageBitmap> {
    if (shared) return shared(picture)
    const bitmap = await createImageBitmap(picture)
    own.push(bitmap)
    return bitmap
  }
  const decodeIfReadable = async (picture: Blob | null | undefined) =>
    picture ? decode(picture).catch(() => undefined) : undefined

  const { sourceMode, referenceImage, sourceGraphics, backgroundImage, image } = slide
  const reference = await decodeIfReadable(sourceMode !== 'elements' ? referenceImage : undefined)
  const graphics = await decodeIfReadable(sourceMode && !reference ? sourceGraphics : undefined)
  const background = await decodeIfReadable(backgroundImage)
  try {
    return { pictures: { reference, graphics, background, image: image ? await decode(image) : undefined }, release }
  } catch (error) {
    release()
    throw error
  }
}
