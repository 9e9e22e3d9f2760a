// The pictures that lie in the file.
import { dropOrientation } from './orientation.ts'
import { extensionOf, pictureTypes } from './parts.ts'
import type { DeckReading } from './reading.ts'
import { namespaces, parseNumber } from './xml.ts'

const svgType = 'image/svg+xml'

/** Browsers draw an SVG only when it says how large it is. */
function readSvg({ parts }: DeckReading, path: string): Blob | undefined {
  const document = parts.readPptxPart(path)
  const root = document?.documentElement
  if (root?.localName !== 'svg' || root.namespaceURI !== namespaces.svg) return undefined
  const [, , width, height] = (root.getAttribute('viewBox') ?? '').trim().split(/[\s,]+/)
  for (const [name, size] of Object.entries({ width, height })) {
    const given = root.getAttribute(name)?.trim()
    if ((!given || given.endsWith('%')) && (parseNumber(size) ?? 0) > 0) root.setAttribute(name, size!)
  }
  return new Blob([new XMLSerializer().serializeToString(root)], { type: svgType })
}

async function loadImage(deck: DeckReading, path: string): Promise<Blob | undefined> {
  const type = pictureTypes.get(extensionOf(path))
  if (type === svgType) return readSvg(deck, path)
  const bytes = type && deck.parts.readBytes(path)
  if (!bytes) return undefined
  if (type === 'image/jpeg') dropOrientation(bytes)
  return new Blob([bytes], { type })
}

/** Nothing for unknown kinds and missing parts; drawings that can't be read fail. */
export function readPptxImage(deck: DeckReading, path: string): Promise<Blob | undefined> {
  let picture = deck.pictures.get(path)
  if (!picture) {
    picture = loadImage(deck, path)
    deck.pictures.set(path, picture)
  }
  return picture
}
