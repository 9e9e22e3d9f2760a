// The words of a slide as it stands at its step, for displays that show no scenes.

import type { PresentationFrame } from '../common/frames/presentation.ts'
import { t } from '../common/i18n.ts'
import type { DisplayRole } from '../common/projection-status.ts'
import { storage } from '../common/storage.ts'
import { bodyRevealCount, slideAtStep, slideRevealCount } from '../slides/sermon-outline.ts'
import { animationTimeline, elementAnimationFrame } from '../slides/slide-animation.ts'
import { tableGrid } from '../slides/slide-data-objects.ts'
import { activeObjects, readSlide } from '../slides/slide-geometry.ts'
import type { Slide, SlideObject, SteppedSlide, TableData, TextFields } from '../slides/types.ts'
import type { RoleText } from './kinds/kind.ts'

const joinLines = (parts: readonly string[]) =>
  parts
    .map(part => part.trim())
    .filter(Boolean)
    .join('\n')

function textOf({ text, paragraphs }: TextFields): string {
  return text || (paragraphs ?? []).map(({ runs }) => runs.map(run => run.text).join('')).join('\n')
}

/** A row of a table is one line, whatever stands in its cells. */
const joinCells = (cells: readonly TextFields[]) =>
  cells
    .map(cell => textOf(cell).replace(/\s+/g, ' ').trim())
    .filter(Boolean)
    .join(' ')

function tableText(data: TableData): string {
  const grid = tableGrid(data)
  // Of merged cells only the first one is seen.
  const isSeen = (row: number, column: number) => {
    const owner = grid[row]?.[column]
    return owner?.row === row && owner.column === column
  }
  return joinLines(data.cells.map((cells, row) => joinCells(cells.filter((_, column) => isSeen(row, column)))))
}

/** How far apart the baselines of one line are, as a share of the smaller size: numbers and bullets may be raised. */
const mostRaised = 0.7
/** How far a number stands before its text, as a share of the text's size. */
const mostBefore = 2

const isNumber = ({ text = '' }: SlideObject) => /^\d+$/.test(text)

/** Text that runs up, down or upside down isn't read from left to right. */
const isTurned = ({ rotation = 0 }: SlideObject) => Math.cos((rotation * Math.PI) / 180) < Math.SQRT1_2

/** A line of a PDF comes in pieces: a bullet, a raised number, or letters of another font. */
function isOnLine(piece: SlideObject, other: SlideObject | undefined): boolean {
  if (piece.pdfBaseline === undefined || other?.pdfBaseline === undefined) return false
  if (isTurned(piece) || isTurned(other)) return false
  const distance = Math.abs(piece.y + piece.pdfBaseline - other.y - other.pdfBaseline)
  return distance < mostRaised * Math.min(piece.style?.size ?? 0, other.style?.size ?? 0)
}

/** The numbers of a PDF are often drawn after the texts that they stand before. */
function withNumbersFirst(objects: readonly SlideObject[]): SlideObject[] {
  const ordered: SlideObject[] = []
  for (const object of objects) {
    const isBefore = (text: SlideObject) => {
      const gap = text.x - object.x - object.width
      return isOnLine(object, text) && gap > 0 && gap < mostBefore * (text.style?.size ?? 0)
    }
    const place = isNumber(object) ? ordered.findIndex(isBefore) : -1
    ordered.splice(place < 0 ? ordered.length : place, 0, object)
  }
  return ordered
}

/** Only their distance tells of a blank between two pieces; a raised number stands close to its verse. */
function isApart(piece: SlideObject, before: SlideObject): boolean {
  if (piece.x > before.x + before.width) return true
  return piece.style?.size !== before.style?.size && (isNumber(piece) || isNumber(before))
}

function joinPieces(pieces: readonly SlideObject[]): string {
  const line = pieces.toSorted((a, b) => a.x - b.x)
  return line.map((piece, index) => (index > 0 && isApart(piece, line[index - 1]!) ? ' ' : '') + textOf(piece)).join('')
}

function objectsText(objects: readonly SlideObject[]): string {
  const ordered = withNumbersFirst(objects)
  let line = ordered[0]
  const rowOf = (object: SlideObject, index: number) => {
    // An imported table may lie on the page as separate cells.
    const { id, row } = object.tablePart ?? {}
    if (id !== undefined) return `${id} ${row}`
    if (!isOnLine(object, ordered[index - 1])) line = object
    return line
  }
  return joinLines(
    [...Map.groupBy(ordered, rowOf).values()].map(row => {
      const [{ tableData, tablePart }] = row as [SlideObject]
      if (tableData) return tableText(tableData)
      return tablePart && row.length > 1 ? joinCells(row) : joinPieces(row)
    }),
  )
}

/** The text that is visible on the slide at its step. */
function slideText(slide: SteppedSlide): string {
  const states = slide.animationStep
    ? elementAnimationFrame(animationTimeline(slide, bodyRevealCount(slide)), slide.animationStep)
    : undefined
  const isVisible = (target = '') => states?.get(target)?.opacity !== 0
  const isObjectPage = slide.sourceMode === 'elements'
  const body = isObjectPage || !isVisible('base:body') ? '' : (slide.visibleBody ?? slide.body)
  // Of a page that shows its original, the objects tell what stands in that picture.
  const objects = activeObjects({ ...slide, sourceMode: slide.sourceMode && 'elements' })
  return joinLines([body, objectsText(objects.filter(object => !object.hidden && isVisible(object.id)))])
}

async function readPage(
  { deckId, revision }: Pick<PresentationFrame, 'deckId' | 'revision'>,
  page: number,
): Promise<Slide | undefined> {
  return revision ? readSlide(await storage.presentationPage(deckId, revision, page, { files: false })) : undefined
}

function speakerNotes(slide: Slide | undefined): string {
  return slide?.notes?.trim() ?? ''
}

/** The speaker notes of the page that a presentation shows. */
export async function readSpeakerNotes(
  state: Pick<PresentationFrame, 'deckId' | 'revision' | 'page'>,
): Promise<string> {
  return speakerNotes(await readPage(state, state.page))
}

export async function pageWords(state: PresentationFrame, role: DisplayRole): Promise<RoleText> {
  const slide = await readPage(state, state.page)
  // Those who watch the stream have no use for the name of a file.
  const documentTitle = role === 'broadcast' ? '' : state.title
  if (!slide) {
    return { title: documentTitle || t('幻灯片'), text: t('此页为图片或导入文档，请查看主投影。'), next: '' }
  }
  const current = slideAtStep(slide, state.step)
  const title = (current.title || documentTitle || '').trim()
  if (role === 'broadcast') return { title, text: slideText(current), next: '' }
  const script = speakerNotes(slide)
  if (script) return { title, text: '', next: '', script }

  const step = state.step ?? 1
  const staysOnPage = step < slideRevealCount(slide)
  const isLastPage = state.pages !== undefined && state.page >= state.pages
  const following = staysOnPage
    ? slideAtStep(slide, step + 1)
    : isLastPage
      ? undefined
      : await readPage(state, state.page + 1)
  const copyOf = (slide: SteppedSlide) => joinLines([slide.title, slideText(slide)])
  const next = following ? copyOf(following) : t('文档已到最后一页')
  // A step may only bring a picture, but a page that reads the same is sung once more.
  return { title, text: slideText(current), next: staysOnPage && next === copyOf(current) ? '' : next }
}
