// What every document gets before it is edited: pages that can be told apart and have a shape, and a page to start on.

import { defaultSlideGroupId } from '../../slides/slide-groups.ts'
import type { PresentationDocument } from '../../slides/types.ts'
import type { EditOptions } from '../types.ts'

export const hasOwnGroups = ({ groups = [] }: PresentationDocument): boolean =>
  groups.some(({ id }) => id !== defaultSlideGroupId)

/** Gives every page an id of its own. Stored documents get one by position: a running service knows it by then. */
export function giveIdentities({ deckId, slides }: PresentationDocument, isRecovered: boolean): void {
  const known = new Set<string>()
  for (const [position, slide] of slides.entries()) {
    if (!slide.flowPageId && deckId && !isRecovered) slide.flowPageId = `legacy:${position + 1}`
    if (!slide.flowPageId || known.has(slide.flowPageId)) slide.flowPageId = crypto.randomUUID()
    known.add(slide.flowPageId)
  }
}

export function givePageRatios(model: PresentationDocument): void {
  model.aspectRatio ??= model.slides[0]?.aspectRatio ?? '16:9'
  for (const slide of model.slides) slide.aspectRatio ??= model.aspectRatio
}

export interface StartingPlace {
  index: number
  groupId: string
  /** On the pages of the document's first group. */
  isOverview: boolean
}

export function startingPlace(
  { deckId, groups = [], slides }: PresentationDocument,
  page: number,
  { copy, recovered, quick, editCurrentPage }: EditOptions,
): StartingPlace {
  const isPlain = deckId && !copy && !recovered && !quick && !editCurrentPage
  const [first] = groups
  const overview = isPlain && first ? slides.findIndex(({ groupId }) => groupId === first.id) : -1
  const isOverview = overview >= 0
  const index = isOverview ? overview : Math.min(page, slides.length) - 1
  return { index, groupId: slides[index]?.groupId ?? '', isOverview }
}
