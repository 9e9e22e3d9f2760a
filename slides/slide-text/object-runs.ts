// The text of objects and table cells: its paragraphs, the flat list of runs that is edited, and list markers.
import type { ListStyle, Paragraph, TextFields, TextRun } from '../types.ts'
import { joinedText, joinRuns, replaceTextRuns } from './runs.ts'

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

/** Each paragraph keeps those of its runs that `keep` answers; it also gets the empty ones. */
function writeParagraphs(element: TextFields, runs: readonly FlatRun[], keep: (paragraph: Paragraph) => TextRun[]) {
  const paragraphs: Paragraph[] = []
  for (const { _paragraph, ...run } of runs) {
    for (const [index, text] of run.text.split('\n').entries()) {
      if (index > 0 || paragraphs.length === 0) paragraphs.push({ ...structuredClone(_paragraph), runs: [] })
      if (text || index > 0 || !run.text) paragraphs.at(-1)!.runs.push({ ...structuredClone(run), text })
    }
  }
  for (const paragraph of paragraphs) paragraph.runs = keep(paragraph)
  element.text = joinedText(runs)
  element.paragraphs = paragraphs.length > 0 ? paragraphs : [{ runs: [{ text: '' }] }]
}

const writtenRuns = ({ runs }: Paragraph): TextRun[] => runs.filter(({ text }) => text)

export const writeObjectRuns = (element: TextFields, runs: readonly FlatRun[]): void =>
  writeParagraphs(element, runs, writtenRuns)

/** The marker stays a run of its own. An empty line keeps one, for the look in which its first letter will come. */
function joinedRuns(paragraph: Paragraph): TextRun[] {
  const written = writtenRuns(paragraph)
  if (!written.length) return paragraph.runs.slice(-1)
  const marker = startsWithBullet({ ...paragraph, runs: written }) ? written.splice(0, 1) : []
  return [...marker, ...joinRuns(written)]
}

const isMarker = (run: FlatRun) => startsWithBullet({ ...run._paragraph, runs: [run] })

/**
 * The runs with the look in which somebody writes on behind each. Markers and line ends don't tell it: after them it is
 * that of their line's words. A new line, and one without words, takes that of the words before.
 */
function writingLooks(runs: readonly FlatRun[], isNewLine: boolean): FlatRun[] {
  let style = runs.find(run => run.text.trim() && !isMarker(run))?.style
  return runs.map(({ style: own, ...run }, index) => {
    const isLineEnd = run.text === '\n' && !own
    const next = runs.slice(index + 1).find(each => !isMarker(each))
    const words = next?._paragraph === run._paragraph ? next : undefined
    if (!isLineEnd && !isMarker(run)) style = own
    else if (words?.text ? !isLineEnd || !isNewLine : words?.style) style = words?.style
    return { ...run, ...(style && { style }) }
  })
}

const countLines = (text = '') => text.split('\n').length

/** Puts new text in place of the old. It goes on with the look before it, on a new line and from nothing, too. */
export function writeObjectText(element: TextFields, text: string): void {
  const runs = objectTextRuns(element)
  const looks = writingLooks(runs, countLines(text) > countLines(element.text))
  // A line without words keeps its look in its line end, and a marker has its own.
  const kept = looks.map((look, index) => (isMarker(look) ? runs[index]! : look))
  const isFromNothing = !text || !element.text
  writeParagraphs(element, isFromNothing ? [{ ...looks[0], text }] : replaceTextRuns(kept, text, looks), joinedRuns)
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
