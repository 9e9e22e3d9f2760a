// Pictures as the file shows them: cropped, coloured and faded.
import type { Relationships } from './parts.ts'
import type { SlideReading } from './reading.ts'

export interface PictureFillOptions {
  /** Tells the operator when there is no picture. */
  warns?: boolean
  placeholder?: string
  /** In page units. */
  softEdge?: number
}

/** `box` is the size that it fills, in page units. Without a change the picture keeps its own file. */
export async function readPictureFill(
  _reading: SlideReading,
  _fill: Element | undefined,
  _relationships: Relationships,
  _box: { width: number; height: number },
  _options: PictureFillOptions = {},
): Promise<Blob | undefined> {
  return undefined
}
