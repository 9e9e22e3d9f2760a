// New pages at their place beside the current one. What comes in one after the other stays in that order.

import type { Slide } from '../../slides/types.ts'
import { session } from '../given.ts'
import { addPages } from './add-pages.ts'
import { inserted } from './choices.ts'
import { renderPage } from './render-page.ts'

/** The position of the page that the next one follows: the current one, or the last of those that came in with it. */
export function pageBeforeNext(): number {
  const { slides } = session.model!
  const isInserted = (position: number) => inserted.has(slides[position]?.flowPageId ?? '')
  let position = session.index
  while (isInserted(session.index) && isInserted(position + 1)) position += 1
  return position
}

/**
 * Puts copies of the pages into the selected group, and makes the first of them current. Without a position they go
 * where the next ones belong. Fails with a message for the operator, and then nothing has changed.
 */
export function insertPages(incoming: readonly Slide[], after = pageBeforeNext()): void {
  const { model, selectedGroup } = session
  const isNext = after === pageBeforeNext()
  const pages = addPages(incoming, { model: model!, after, selectedGroup })
  if (!isNext) inserted.clear()
  for (const { flowPageId } of pages) inserted.add(flowPageId!)
  session.index = model!.slides.indexOf(pages[0]!)
  renderPage({ takesFocus: true })
}
