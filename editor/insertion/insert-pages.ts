// How incoming pages become pages of the document: they take what they lack from the current page.

import { t } from '../../common/i18n.ts'
import { copyRecord, newSlide, pageLimit } from '../../slides/slide-geometry.ts'
import { orderGroupedSlides } from '../../slides/slide-groups.ts'
import { readSlideBackgroundColor } from '../../slides/slide-style.ts'
import type { PresentationDocument, Slide, SlideObject, TableCell } from '../../slides/types.ts'
import type { IncomingPage } from '../types.ts'

export interface InsertionPlace {
  model: PresentationDocument
  /** Of the current page. */
  index: number
  selectedGroup: string
}

/** Fails with a message for the operator when that many pages don't fit any more. */
export function checkRoom({ slides }: Pick<PresentationDocument, 'slides'>, pages: number): void {
  if (slides.length + pages > pageLimit) throw new Error(t('文档最多保存 500 页，请减少插入数量。'))
}

function followLinks(object: SlideObject | TableCell, newIds: ReadonlyMap<string, string>): void {
  const styles = object.paragraphs?.flatMap(({ runs }) => runs.map(({ style }) => style)) ?? []
  for (const holder of [object, ...styles]) {
    const target = holder?.slideLink && newIds.get(holder.slideLink)
    if (target) holder.slideLink = target
  }
  if (!('tableData' in object)) return
  for (const cell of object.tableData?.cells.flat() ?? []) followLinks(cell, newIds)
}

function completePages(incoming: readonly IncomingPage[], place: InsertionPlace): Slide[] {
  const { model, index, selectedGroup } = place
  const current = model.slides[index]
  const backgroundColor = readSlideBackgroundColor(current?.backgroundColor)
  const newIds = new Map<string, string>()
  const pages = incoming.map(page => {
    const flowPageId = crypto.randomUUID()
    if (page.flowPageId) newIds.set(page.flowPageId, flowPageId)
    const made: Slide = {
      ...newSlide('', current?.theme),
      ...(backgroundColor && { backgroundColor }),
      // Whoever gives the pages keeps them as they are.
      ...copyRecord(page),
      flowPageId,
      groupId: selectedGroup,
      aspectRatio: page.aspectRatio ?? model.aspectRatio ?? '16:9',
    }
    if (!selectedGroup) delete made.groupId
    return made
  })
  for (const { elements, overlays } of pages) {
    for (const object of [...(elements ?? []), ...(overlays ?? [])]) followLinks(object, newIds)
  }
  return pages
}

/** Puts the pages after the current one. The answer is the position of the first; a failure changes nothing. */
export function addPages(incoming: readonly IncomingPage[], place: InsertionPlace): number {
  const { model, index } = place
  if (!incoming.length) throw new Error(t('这项内容暂无可插入的页面。'))
  checkRoom(model, incoming.length)
  const pages = completePages(incoming, place)
  model.slides.splice(index + 1, 0, ...pages)
  orderGroupedSlides(model)
  return model.slides.indexOf(pages[0]!)
}
