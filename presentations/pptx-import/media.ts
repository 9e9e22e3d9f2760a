// Music and films behind a picture, and what starts them.
import type { Relationships } from './parts.ts'
import type { PptxPlacement } from './placement.ts'
import type { SlideReading } from './reading.ts'

export interface MediaPicture {
  id: string
  name: string
  placement: PptxPlacement
  poster?: Blob
}

/** Whether the picture is the icon of music that stays out of sight. */
export function readSlideMedia(
  _reading: SlideReading,
  _picture: Element,
  _relationships: Relationships,
  _object: MediaPicture,
): boolean {
  return false
}
