// What many photos cost that become pages of a document at once.
import { closeBrowser } from '../testing/browser.ts'
import { type EditorParts, openEditor } from '../testing/editor-page.ts'
import type { Measure } from './measure.ts'

const photoCount = 20

declare const part: EditorParts

export async function measurePhotoPages(): Promise<Measure[]> {
  const { page, close } = await openEditor()
  const { ms, bareMs, mostOpen, leftOpen } = await page.evaluate(async photoCount => {
    // Twelve million pixels, which take about 48 MB once they are decoded at four bytes each.
    const large = Object.assign(document.createElement('canvas'), { width: 4000, height: 3000 })
    const context = large.getContext('2d')!
    const photos: File[] = []
    for (let number = 0; number < photoCount; number++) {
      for (let spot = 0; spot < 400; spot++) {
        // The number of the photo shifts the hues, so that no two photos are alike: spot 10 has
        // hue 10 in photo 0 and hue 32 in photo 2.
        context.fillStyle = `hsl(${(spot * 37 + number * 11) % 360} 60% 50%)`
        context.fillRect((spot * 577) % 4000, (spot * 331) % 3000, 500, 400)
      }
      const file = await new Promise<Blob | null>(done => large.toBlob(done, 'image/jpeg', 0.9))
      photos.push(new File([file!], `${number}.jpg`, { type: 'image/jpeg' }))
    }

    // The least work for one photo: decode it, draw it at 1600 by 1200 and encode it as WebP.
    async function prepareBare(photo: File): Promise<void> {
      const picture = await createImageBitmap(photo)
      const canvas = Object.assign(document.createElement('canvas'), { width: 1600, height: 1200 })
      canvas.getContext('2d')!.drawImage(picture, 0, 0, 1600, 1200)
      picture.close()
      await new Promise(done => canvas.toBlob(done, 'image/webp', 0.88))
    }
    // A first run outside the clock, so that the bare time does not carry the cost of starting up.
    await prepareBare(photos[0]!)
    const bareStart = performance.now()
    for (const photo of photos) await prepareBare(photo)
    const bareMs = performance.now() - bareStart

    // Only the photos count: the pages with the smaller pictures are drawn meanwhile.
    const open = new Set<ImageBitmap>()
    let mostOpen = 0
    const decode = globalThis.createImageBitmap
    // Put in place only after the bare runs, so that their pictures are not counted. A photo is
    // known by its width of 4000.
    globalThis.createImageBitmap = async (...source: unknown[]) => {
      const picture: ImageBitmap = await Reflect.apply(decode, globalThis, source)
      if (picture.width === large.width) open.add(picture)
      mostOpen = Math.max(mostOpen, open.size)
      return picture
    }
    const release = ImageBitmap.prototype.close
    // Smaller pictures come through here too. They were never in the set, so deleting them changes
    // nothing.
    ImageBitmap.prototype.close = function close() {
      open.delete(this)
      release.call(this)
    }

    const input = document.querySelector<HTMLInputElement>('#slide-insert-picture')!
    // A FileList cannot be built by hand, but an input accepts the one that a DataTransfer holds.
    const chosen = new DataTransfer()
    for (const photo of photos) chosen.items.add(photo)
    input.files = chosen.files
    const { session } = part
    const start = performance.now()
    input.dispatchEvent(new Event('change'))
    // Counts on the change event having made the session busy before dispatchEvent returns.
    // Otherwise the loop would end at once, and the count of pages below would throw. Each turn
    // gives the page room to work.
    while (session.busy) await new Promise(resolve => setTimeout(resolve))
    const ms = performance.now() - start
    // The one page that the document had at the start does not count.
    const added = session.model!.slides.length - 1
    if (added !== photoCount) throw new Error(`${added} pages were added`)
    // Whatever is still in the set now was decoded and not closed by the end of the work.
    return { ms, bareMs, mostOpen, leftOpen: open.size }
  }, photoCount)
  await close()
  await closeBrowser()
  return [
    { name: `Making pages of ${photoCount} photos`, ms, bareMs, limit: 1.3 },
    { name: 'Photos that lie decoded in memory meanwhile', count: mostOpen, limit: 1 },
    { name: 'Photos that stay decoded', count: leftOpen, limit: 0 },
  ]
}
