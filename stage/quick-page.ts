// Draws a quick page: a title, a text and a picture.

import type { QuickPageFrame } from '../common/frames/live-state.ts'
import { type AssetReference, storage } from '../common/storage.ts'
import { element, screenText } from '../common/ui-actions.ts'
import { largestFit } from './fit-lines.ts'
import { dropScrollView } from './scroll-view.ts'

const smallestScale = 0.2
/** Beside a long text the picture keeps at least the rest of the height. */
const textShare = 0.75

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

/** Nobody can scroll a quick page: text that is too long for it gets smaller. */
export function fitQuickPage(stage: HTMLElement): void {
  const page = stage.querySelector<HTMLElement>(':scope > .stage-quick-page')
  const copy = page?.querySelector<HTMLElement>('.stage-quick-copy')
  if (!page || !copy || !stage.clientHeight) return
  const { paddingTop, paddingBottom } = getComputedStyle(page)
  const height = page.clientHeight - Number.parseFloat(paddingTop) - Number.parseFloat(paddingBottom)
  const available = page.classList.contains('has-image') ? height * textShare : height
  largestFit(smallestScale, 1, scale => {
    page.style.setProperty('--text-scale', String(scale))
    return copy.offsetHeight <= available
  })
}

/** False when the picture is missing or unreadable, or when the stage shows something else by then. */
export async function renderQuickPage(
  stage: HTMLElement,
  frame: QuickPageFrame,
  own?: Blob | AssetReference,
): Promise<boolean> {
  dropScrollView(stage)
  stage.classList.remove('is-black')
  delete stage.dataset.pattern
  const page = element('div', 'stage-quick-page')
  if (frame.title || frame.text) {
    const copy = element('div', 'stage-quick-copy')
    if (frame.title) copy.append(element('strong', undefined, screenText(frame.title)))
    if (frame.text) copy.append(element('p', undefined, screenText(frame.text)))
    page.append(copy)
  }
  const hasPicture = Boolean(frame.imageId || own)
  page.classList.toggle('has-image', hasPicture)
  stage.replaceChildren(page)
  fitQuickPage(stage)
  if (!hasPicture) return true
  const isShown = (): boolean => stage.firstElementChild === page
  try {
    const stored = own ? await storage.files<unknown>(own) : await storage.get('mediaFiles', frame.imageId!)
    if (!(stored instanceof Blob) || !isShown()) return false
    const picture = await readPicture(stored)
    if (!isShown()) return false
    page.append(picture)
    return true
  } catch {
    return false
  }
}
