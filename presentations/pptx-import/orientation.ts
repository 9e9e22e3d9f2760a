// Marks JPEG photos as upright. Browsers turn a photo by its Exif orientation, but in a PPTX only the page turns it.

const segmentMark = 0xff
/** Where the pixels begin. */
const scanMark = 0xda
const metadataMark = 0xe1
/** `Exif` and two zeros. */
const exifTitle = [0x45, 0x78, 0x69, 0x66, 0, 0]
const orientationTag = 0x0112
const upright = 1
const entryLength = 12

/** `start` is where the metadata counts its own offsets from. */
function findOrientation(view: DataView, start: number): { offset: number; isLittle: boolean } | undefined {
  const isLittle = view.getUint16(start) === 0x4949
  const directory = start + view.getUint32(start + 4, isLittle)
  const entries = view.getUint16(directory, isLittle)
  for (let entry = 0; entry < entries; entry++) {
    const offset = directory + 2 + entry * entryLength
    if (view.getUint16(offset, isLittle) === orientationTag) return { offset: offset + 8, isLittle }
  }
  return undefined
}

/** Says in a JPEG's own bytes that it stands upright; its pixels stay as they are. */
export function dropOrientation(jpeg: Uint8Array<ArrayBuffer>): void {
  const view = new DataView(jpeg.buffer, jpeg.byteOffset, jpeg.byteLength)
  let segment = 2
  while (segment + 4 <= jpeg.length && jpeg[segment] === segmentMark && jpeg[segment + 1] !== scanMark) {
    const title = segment + 4
    const length = view.getUint16(segment + 2)
    if (jpeg[segment + 1] === metadataMark && exifTitle.every((byte, index) => jpeg[title + index] === byte)) {
      try {
        const found = findOrientation(view, title + exifTitle.length)
        if (found) view.setUint16(found.offset, upright, found.isLittle)
      } catch {
        // Metadata that points out of the file turns nothing in a browser either.
      }
      return
    }
    segment += 2 + length
  }
}
