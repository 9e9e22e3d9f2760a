// The operator's own pictures and films, as an object, beside the text, or as the background.

import { type Editor, later, type PictureOperations } from './types.ts'

export function createPictures(_editor: Editor): PictureOperations {
  return { importSlideAsset: later, setBackground: later, syncPagePicture: later }
}
