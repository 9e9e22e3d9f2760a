// The one way for new pages into the document.

import { t } from '../../common/i18n.ts'
import { copyRecord, pageLimit } from '../../slides/slide-geometry.ts'
import { orderGroupedSlides } from '../../slides/slide-groups.ts'
import type { PresentationDocument, Slide, SlideObject, TableCell } from '../../slides/types.ts'

export interface InsertionPlace {
  model: PresentationDocument
  /** The position of the page that they follow. */
  after: number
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

/** Puts copies of the pages into the document, and answers them. A failure changes nothing. */
export function addPages(incoming: readonly Slide[], { model, after, selectedGroup }: InsertionPlace): Slide[] {
  if (!incoming.length) throw new Error(t('这项内容暂无可插入的页面。'))
  checkRoom(model, incoming.length)
  const newIds = new Map<string, string>()
  const pages = incoming.map(page => {
    const flowPageId = crypto.randomUUID()
    if (page.flowPageId) newIds.set(page.flowPageId, flowPageId)
    const aspectRatio = page.aspectRatio ?? model.aspectRatio ?? '16:9'
    const made: Slide = { ...copyRecord(page), flowPageId, groupId: selectedGroup, aspectRatio }
    if (!selectedGroup) delete made.groupId
    return made
  })
  for (const { elements, overlays } of pages) {
    for (const object of [...(elements ?? []), ...(overlays ?? [])]) followLinks(object, newIds)
  }
  model.slides.splice(after + 1, 0, ...pages)
  orderGroupedSlides(model)
  return pages
}
