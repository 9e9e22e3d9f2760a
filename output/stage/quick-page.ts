// Draws a quick page: a title, a text and a picture.
import { element } from '../../console/ui-actions.ts'
import { storage } from '../../desktop/storage.ts'
import type { QuickPageFrame } from '../live-state.ts'
import { dropScrollView } from './scroll-view.ts'

/**
 * The address is revoked whether or not decoding succeeds. A file that can't be decoded rejects
 * here, and the caller answers false.
 */
async function readPicture(file: Blob): Promise<HTMLImageElement> {
  const address = URL.createObjectURL(file)
  try {
    const picture = element('img')
    picture.alt = ''
    picture.src = address
    await picture.decode()
    return picture
  } finally {
    URL.revokeObjectURL(address)
  }
}

/** False when the picture is missing or unreadable, or when the stage shows something else by then. */
export async function renderQuickPage(stage: HTMLElement, frame: QuickPageFrame, file?: Blob): Promise<boolean> {
  dropScrollView(stage)
  stage.classList.remove('is-black')
  delete stage.dataset.pattern
  const page = element('div', 'stage-quick-page')
  if (frame.title || frame.text) {
    const copy = element('div', 'stage-quick-copy')
    if (frame.title) copy.append(element('strong', undefined, frame.title))
    if (frame.text) copy.append(element('p', undefined, frame.text))
    page.append(copy)
  }
  const hasPicture = Boolean(frame.imageId || file)
  page.classList.toggle('has-image', hasPicture)
  // The text stands before the picture is loaded, and stays if loading fails.
  stage.replaceChildren(page)
  if (!hasPicture) return true
  // Each call makes its own page element, so a later drawing makes this false even for the same
  // frame. It is asked again after each wait, or a slow picture would count as shown on a stage
  // that has moved on.
  const isShown = (): boolean => stage.firstElementChild === page
  try {
    // A file that is handed over goes before the stored one. Without it `imageId` is set, as
    // `hasPicture` was true.
    const stored = file ?? (await storage.get('mediaFiles', frame.imageId!))
    if (!(stored instanceof Blob) || !isShown()) return false
    const picture = await readPicture(stored)
    if (!isShown()) return false
    page.append(picture)
    return true
  } catch {
    return false
  }
}
