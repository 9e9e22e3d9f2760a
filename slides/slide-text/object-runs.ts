// The text of objects and table cells: its paragraphs, the flat list of runs that is edited, and list markers.
import type { ListStyle, Paragraph, TextFields, TextRun } from '../types.ts'
import { joinedText, joinRuns, replaceTextRuns, runsInSelection } from './runs.ts'

type ParagraphFields = Omit<Paragraph, 'runs'>

/** A run of the flat list, in which a run of one line break stands between two paragraphs. */
export interface FlatRun extends TextRun {
  _paragraph?: ParagraphFields
}

export const hasVisibleText = ({ runs }: Paragraph): boolean => runs.some(run => run.text?.trim())

const paragraphsText = (paragraphs: readonly Paragraph[]) =>
  paragraphs.map(({ runs }) => runs.map(run => run.text ?? '').join('')).join('\n')

/** The paragraphs that count: they spell the object's text, which a clock or another hand may have changed. */
export function validParagraphs({ text, paragraphs }: TextFields): Paragraph[] | undefined {
  return paragraphs && paragraphsText(paragraphs) === (text ?? '') ? paragraphs : undefined
}

export function objectTextRuns(element: TextFields): FlatRun[] {
  const paragraphs = validParagraphs(element)
  if (!paragraphs) return [{ text: element.text ?? '' }]
  return structuredClone(paragraphs).flatMap(({ runs, ..._paragraph }, index) => [
    ...(index > 0 ? [{ text: '\n', _paragraph }] : []),
    ...runs.map(run => ({ ...run, text: run.text ?? '', _paragraph })),
  ])
}

export function writeObjectRuns(element: TextFields, runs: readonly FlatRun[]): void {
  const paragraphs: Paragraph[] = []
  for (const { _paragraph, ...run } of runs) {
    for (const [index, text] of run.text.split('\n').entries()) {
      if (index > 0 || paragraphs.length === 0) paragraphs.push({ ...structuredClone(_paragraph), runs: [] })
      if (text) paragraphs.at(-1)!.runs.push({ ...structuredClone(run), text })
    }
  }
  element.text = joinedText(runs)
  element.paragraphs = paragraphs.length > 0 ? paragraphs : [{ runs: [{ text: '' }] }]
}

interface WritingRun extends FlatRun {
  /** What stands behind a marker or a line end. Words that are written there take its look. */
  _next?: FlatRun
}

/** Like the small number of a verse. */
const isRaisedNumber = ({ text, style }: TextRun) => !!style?.baseline && /^[\d\s:,.–-]+$/.test(text ?? '')

/** Markers are those of lists and of verses. */
const isMarkerOrLineEnd = (run: FlatRun) =>
  run.text === '\n' || isRaisedNumber(run) || startsWithBullet({ ...run._paragraph, runs: [run] })

/** The runs of each line and its end, which has the look of the last words before it: a new line goes on with it. */
function endedLines(element: TextFields): WritingRun[] {
  const paragraphs = validParagraphs(element) ?? [{ runs: [{ text: element.text ?? '' }] }]
  let last: TextRun | undefined
  const flat = paragraphs.flatMap(({ runs, ..._paragraph }) => {
    last = runs.at(-1) ?? last
    return [...runs, { ...last, text: '\n' }].map((run): FlatRun => ({ ...run, text: run.text ?? '', _paragraph }))
  })
  return flat.map((run, index) => (isMarkerOrLineEnd(run) ? { ...run, _next: flat[index + 1] } : run))
}

/** Puts new text in place of the old. It goes on with the look before it, at the start of a line with that of the line. */
export function writeObjectText(element: TextFields, text: string): void {
  const old = endedLines(element)
  // When all words go, the first line stays.
  const replaced = text ? replaceTextRuns(old, `${text}\n`) : [old.find(run => run.text === '\n')!]
  const written = replaced.map(run => (run._next && !isMarkerOrLineEnd(run) ? { ...run._next, text: run.text } : run))
  let start = 0
  element.text = text
  element.paragraphs = text.split('\n').map(line => {
    const end = start + line.length
    const runs: WritingRun[] = runsInSelection(written, { start, end })
    const lineEnd = runsInSelection(written, { start: end, end: end + 1 })[0]!
    start = end + 1
    // A line without words keeps an empty run, for the look in which its first letter will come.
    if (runs.every(isMarkerOrLineEnd)) runs.push({ ...lineEnd, text: '' })
    const joined = joinRuns(runs.map(({ _paragraph, ...run }) => run))
    return { ...runs[0]!._paragraph, runs: joined.map(({ _next, ...run }) => run) }
  })
}

export function listMarker(list: ListStyle | undefined, index: number): string {
  if (list === 'ordered') return `${index + 1}.`
  return list === 'unordered' ? '•' : ''
}

/** The list that the text shows, be it set here or written by the program that the text comes from. */
export function objectListStyle({ style, paragraphs }: TextFields): ListStyle {
  if (style?.list) return style.list
  const bullet = paragraphs?.find(paragraph => paragraph.bullet)?.bullet
  if (!bullet) return 'none'
  return /[\p{L}\p{N}]/u.test(bullet) ? 'ordered' : 'unordered'
}

export const startsWithBullet = ({ bullet, runs }: Paragraph): boolean => !!bullet && runs[0]?.text === `${bullet} `

/** Takes the markers out of the text, so that a list chosen here doesn't show them twice. */
export function clearImportedListMarkers(element: TextFields): boolean {
  const marked = element.paragraphs?.filter(startsWithBullet) ?? []
  for (const paragraph of marked) {
    const { indent = 0, marginLeft = 0 } = paragraph
    paragraph.runs.shift()
    if (indent < 0) paragraph.marginLeft = Math.max(0, marginLeft + indent)
    delete paragraph.bullet
    delete paragraph.indent
  }
  if (marked.length > 0) element.text = paragraphsText(element.paragraphs!)
  return marked.length > 0
}
