// The web links of a PDF page, where they lie on its picture.

import type { PageViewport, PDFPageProxy } from 'pdfjs-dist'
import type { Box, ReferenceWebLink } from '../../slides/types.ts'
import { webAddress } from '../web-address.ts'

type Size = Pick<Box, 'width' | 'height'>

const annotationLimit = 500

/** The part of the rectangle that lies on the picture. */
function placeOnPicture(
  [left, top]: readonly [number, number],
  [right, bottom]: readonly [number, number],
  { width, height }: Size,
) {
  // Clips the edges, not the size, so a link from -20 to 50 keeps x 0 and width 50, and one wholly
  // outside shrinks to width 0.
  const clip = (value: number, limit: number) => Math.min(limit, Math.max(0, value))
  // PDF heights grow upwards and a viewport may be rotated, so either corner can come out as the
  // left or upper one.
  const x = clip(Math.min(left, right), width)
  const y = clip(Math.min(top, bottom), height)
  return {
    x,
    y,
    width: clip(Math.max(left, right), width) - x,
    height: clip(Math.max(top, bottom), height) - y,
  }
}

/** The page stands in the middle of the picture. */
export async function referenceWebLinks(
  page: PDFPageProxy,
  viewport: PageViewport,
  rendered: Size,
  picture: Size,
): Promise<ReferenceWebLink[]> {
  // A page whose annotations can't be read counts as one without links.
  const annotations: Record<string, unknown>[] = await page.getAnnotations().catch(() => [])
  // Half the spare room on each side: a page 1200 wide on a picture 1600 wide starts at 200.
  const left = (picture.width - rendered.width) / 2
  const top = (picture.height - rendered.height) / 2
  // The limit counts annotations of every subtype, before links are picked out.
  return annotations.slice(0, annotationLimit).flatMap(({ subtype, url, rect }) => {
    const webLink = webAddress(url)
    if (subtype !== 'Link' || !webLink || !Array.isArray(rect)) return []
    if (rect.length !== 4 || !rect.every(Number.isFinite)) return []
    const corner = (x: number, y: number): [number, number] => {
      const [pixelX, pixelY] = viewport.convertToViewportPoint(x, y) as [number, number]
      return [pixelX + left, pixelY + top]
    }
    const box = placeOnPicture(corner(rect[0], rect[1]), corner(rect[2], rect[3]), picture)
    // Drops links without area, including those clipped away entirely.
    return box.width > 0 && box.height > 0 ? [{ ...box, webLink }] : []
  })
}
