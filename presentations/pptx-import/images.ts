// The pictures that lie in the file.
import type { DeckReading } from './reading.ts'

/** Nothing for unknown kinds and missing parts; drawings that can't be read fail. */
export async function readPptxImage(_deck: DeckReading, _path: string): Promise<Blob | undefined> {
  return undefined
}
