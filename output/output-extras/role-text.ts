// What stage and broadcast displays show of a live state: its text, by the rules of each kind.

import type { HymnFrame } from '../../common/frames/hymn.ts'
import type { LiveState } from '../../common/frames/live-state.ts'
import type { PresentationState } from '../../common/frames/presentation.ts'
import type { Verse } from '../../common/frames/scripture.ts'
import { t } from '../../common/i18n.ts'
import type { DisplayRole } from '../../common/projection-status.ts'
import { storage } from '../../common/storage.ts'
import { verseLabel } from '../../scripture/scripture.ts'
import { bodyRevealCount, slideAtStep, slideRevealCount } from '../../slides/sermon-outline.ts'
import { animationTimeline, elementAnimationFrame } from '../../slides/slide-animation.ts'
import { tableGrid } from '../../slides/slide-data-objects.ts'
import { activeObjects, readSlide } from '../../slides/slide-geometry.ts'
import type { Slide, SlideObject, SteppedSlide, TableData, TextFields } from '../../slides/types.ts'
import { lyricPages, lyricSections, selectedLyricPage } from '../../stage/stage.ts'
import { timedText } from './time-left.ts'

export interface RoleText {
  title: string
  text: string
  /** What follows. */
  next: string
  /** The stage note of a hymn's screen. */
  notes?: string
  /** Speaker notes, for the prompter. */
  script?: string
}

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

/** An imported table may lie on the page as separate cells. */
function objectsText(objects: readonly SlideObject[]): string {
  const rowOf = (object: SlideObject) => {
    const { id, row } = object.tablePart ?? {}
    return id === undefined ? object : `${id} ${row}`
  }
  return joinLines(
    [...Map.groupBy(objects, rowOf).values()].map(row => {
      const [{ tableData }] = row as [SlideObject]
      if (tableData) return tableText(tableData)
      return row.length > 1 ? joinCells(row) : textOf(row[0]!)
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
  return joinLines([body, objectsText(activeObjects(slide).filter(object => !object.hidden && isVisible(object.id)))])
}

async function readPage(
  { deckId, revision }: Pick<PresentationState, 'deckId' | 'revision'>,
  page: number,
): Promise<Slide | undefined> {
  return revision ? readSlide(await storage.presentationPage(deckId, revision, page, { files: false })) : undefined
}

export function speakerNotes(slide: Slide | undefined): string {
  return slide?.notes?.trim() ?? ''
}

/** The speaker notes of the page that a presentation shows. */
export async function readSpeakerNotes(
  state: Pick<PresentationState, 'deckId' | 'revision' | 'page'>,
): Promise<string> {
  return speakerNotes(await readPage(state, state.page))
}

async function presentationText(state: PresentationState, role: DisplayRole): Promise<RoleText> {
  const slide = await readPage(state, state.page)
  if (!slide) {
    return { title: state.title || t('幻灯片'), text: t('此页为图片或导入文档，请查看主投影。'), next: '' }
  }
  const current = slideAtStep(slide, state.step)
  const title = (current.title || state.title || '').trim()
  if (role === 'broadcast') return { title, text: slideText(current), next: '' }
  const script = speakerNotes(slide)
  if (script) return { title, text: '', next: '', script }

  const step = state.step ?? 1
  const isLastPage = state.pages !== undefined && state.page >= state.pages
  const following =
    step < slideRevealCount(slide)
      ? slideAtStep(slide, step + 1)
      : isLastPage
        ? undefined
        : await readPage(state, state.page + 1)
  const copyOf = (slide: SteppedSlide) => joinLines([slide.title, slideText(slide)])
  const next = following ? copyOf(following) : t('文档已到最后一页')
  // What comes next may be a picture, or a film.
  return { title, text: slideText(current), next: next === copyOf(current) ? '' : next }
}

function hymnText(frame: HymnFrame): RoleText {
  const { title = '' } = frame
  if (frame.lyricTitlePage) return { title, text: frame.lyricCredits?.text ?? '', next: '', notes: '' }
  const screen = selectedLyricPage(frame)
  if (!screen) {
    const lines = lyricSections(frame).flatMap(section => section.lines)
    return { title, text: lines.join('\n'), next: '', notes: '' }
  }
  const following = lyricPages(frame)[frame.lyricPage! + 1]
  return {
    title,
    text: screen.lines.join('\n'),
    next: following ? [following.label, ...following.lines].join('\n') : '',
    notes: screen.stageNote ?? '',
  }
}

/** The verse groups of a state, also of one in the older form with a single passage; nothing for one without verses. */
export function verseGroups(live: LiveState | null | undefined): Verse[][] | undefined {
  // A document's groups are of pages.
  if (!live || live.kind === 'presentation') return undefined
  const groups = ('groups' in live && live.groups) || ('verses' in live && live.verses ? [live.verses] : [])
  return groups.some(group => group.length) ? groups : undefined
}

/** Fails when a slide cannot be read. */
export async function outputCopy(live: LiveState | null | undefined, role: DisplayRole = 'stage'): Promise<RoleText> {
  if (!live || live.kind === 'black') return { title: t('大屏待播'), text: '', next: '' }
  if (live.kind === 'presentation') return presentationText(live, role)
  const groups = verseGroups(live)
  if (groups) {
    const lines = groups.flat().map(verse => `${verseLabel(verse)} ${verse.text}`)
    return { title: live.title || t('经文'), text: lines.join('\n'), next: '' }
  }
  if (live.kind === 'hymn') return hymnText(live)
  if (live.kind === 'countdown' || live.kind === 'video') return { title: live.title, text: timedText(live), next: '' }
  return { title: live.title ?? '', text: 'text' in live && typeof live.text === 'string' ? live.text : '', next: '' }
}
