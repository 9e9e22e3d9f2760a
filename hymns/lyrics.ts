// The lyric model: how the sections of a song are labelled, cut into screens and styled. Console and
// outputs compute the same screens from the frame itself.

import type { HymnFormat, HymnFrame, LyricSection, LyricStyle, ScorePage } from '../common/frames/hymn.ts'
import { t } from '../common/i18n.ts'
import { normalizeProjectionFont, projectionTextStyle } from '../common/projection-text-style.ts'
import { fieldsOf } from '../common/unchecked.ts'

/** What the functions read of a frame; records that are no frames fit as well. */
export type LyricSource = Partial<Pick<HymnFrame, 'sections' | 'slides' | 'lyricStyle' | 'lyricPage' | 'lyricCredits'>>

/** A section as it is shown: without marker line and hidden credits, and always with a label. */
export type DisplaySection = LyricSection & { label: string }

/** One screen of split playback. */
export interface LyricPage extends DisplaySection {
  /** Position of its section in the frame. */
  sectionIndex: number
  /** Position of the screen within its section. */
  part: number
  /** Its label with the screen's position in words, for the operator. */
  screenLabel: string
}

const markerLine = /^\s*【([^】]{1,30})】\s*$/
const creditLine = /^\s*(?:[词詞]、?曲|作?[词詞]|作?曲|[编編]曲|版[权權]|作者|작사|작곡|words|music|copyright)\s*[:：]/i

export function isLyricCredit(line: string): boolean {
  return creditLine.test(line)
}

/** Saved styles also hold numbers as text, and older ones flags where a number belongs. */
function clampNumber(value: unknown, minimum: number, maximum: number, fallback: number): number {
  const isReadable = value === null || ['number', 'string', 'boolean'].includes(typeof value)
  const number = isReadable ? Number(value) : Number.NaN
  return Number.isFinite(number) ? Math.min(maximum, Math.max(minimum, number)) : fallback
}

/** The clean copy of any style record; what it lacks takes its default. */
export function lyricStyle(input: unknown = {}): LyricStyle {
  const given = fieldsOf(input)
  const { background, color, titleColor, sectionColor, font } = projectionTextStyle(given, {
    background: '#152b36',
    color: '#ffffff',
  }) as Pick<LyricStyle, 'background' | 'color' | 'font'> & Partial<Pick<LyricStyle, 'titleColor' | 'sectionColor'>>
  const size = clampNumber(given.size, 60, 160, 100)
  const lineHeight = clampNumber(given.lineHeight, 1.2, 2, 1.5)
  return {
    background,
    color,
    titleColor: titleColor ?? color,
    sectionColor: sectionColor ?? color,
    font,
    size,
    lineHeight,
    align: given.align === 'left' ? 'left' : 'center',
    lines: Math.round(clampNumber(given.lines, 1, 12, 6)),
    showTitle: given.showTitle !== false,
    showSection: given.showSection === true,
    showNextLine: given.showNextLine !== false,
    bilingual: given.bilingual === true,
    primaryFont: given.primaryFont === undefined ? font : normalizeProjectionFont(given.primaryFont),
    secondaryFont: given.secondaryFont === 'serif' ? 'serif' : 'sans-serif',
    primarySize: clampNumber(given.primarySize, 60, 160, size),
    secondarySize: clampNumber(given.secondarySize, 50, 160, 80),
    primaryLineHeight: clampNumber(given.primaryLineHeight, 1.2, 2, lineHeight),
    secondaryLineHeight: clampNumber(given.secondaryLineHeight, 1.2, 2, 1.4),
  }
}

/** The lines that belong together on a screen: pairs of Chinese and English, else single lines. */
export function lyricUnits(section: Partial<LyricSection>, style: Pick<LyricStyle, 'bilingual'>): string[][] {
  const lines = section.lines ?? []
  if (!style.bilingual) return lines.map(line => [line])
  return Array.from({ length: Math.ceil(lines.length / 2) }, (_, pair) => lines.slice(pair * 2, pair * 2 + 2))
}

const frameSections = (frame: LyricSource | undefined): Partial<LyricSection>[] =>
  (frame?.sections ?? frame?.slides ?? []) as Partial<LyricSection>[]

/** The display sections, one for each section of the frame. */
export function lyricSections(frame: LyricSource | undefined): DisplaySection[] {
  const hidesCredits = Boolean(frame?.lyricCredits?.hideCreditLines)
  return frameSections(frame).map((section, index) => {
    const given = section.lines ?? []
    const marker = given[0] === undefined ? undefined : markerLine.exec(given[0])?.[1]
    const lines = marker === undefined ? [...given] : given.slice(1)
    return {
      ...section,
      lines: hidesCredits ? lines.filter(line => !isLyricCredit(line)) : lines,
      label: section.cueLabel || marker || section.label || t('第 {0} 段', [index + 1]),
    }
  })
}

const hasEastAsianLetter = /[\p{Script=Han}\p{Script=Hangul}]/u
const hasLatinLetter = /\p{Script=Latin}/u

/** Whether each line is followed by its translation: one with Chinese or Korean letters, one with Latin letters alone. */
export function alternatesLanguages(frame: LyricSource): boolean {
  // Credits stand below the words; above them they would part each line from its translation.
  const sections = lyricSections(frame).map(({ lines }) =>
    lines.slice(0, lines.findLastIndex(line => !isLyricCredit(line)) + 1),
  )
  const isPair = (one = '', other = '') =>
    hasEastAsianLetter.test(one) && hasLatinLetter.test(other) && !hasEastAsianLetter.test(other)
  const isInPairs = (lines: string[]) =>
    lines.length % 2 === 0 && lines.every((line, index) => index % 2 === 1 || isPair(line, lines[index + 1]))
  return sections.some(lines => lines.length > 0) && sections.every(isInPairs)
}

/** The screens of split playback; a section without lines gives none. */
export function lyricPages(frame: LyricSource | undefined): LyricPage[] {
  const style = lyricStyle(frame?.lyricStyle)
  return lyricSections(frame).flatMap((section, sectionIndex) => {
    const units = lyricUnits(section, style)
    const count = Math.ceil(units.length / style.lines)
    return Array.from({ length: count }, (_, part) => ({
      ...section,
      sectionIndex,
      part,
      label: count > 1 ? `${section.label} · ${part + 1}/${count}` : section.label,
      screenLabel: count > 1 ? t('{0} · 第 {1}/{2} 屏', [section.label, part + 1, count]) : section.label,
      lines: units.slice(part * style.lines, (part + 1) * style.lines).flat(),
    }))
  })
}

/** Where the line stands in a corrected text: where most of the lines round it are as before. */
export function findLine(before: readonly string[], line: number, after: readonly string[]): number {
  const likeness = (place: number) =>
    before.reduce((sum, text, other) => {
      return text === after[place + other - line] ? sum + 1 / (1 + Math.abs(other - line)) : sum
    }, 0)
  const places = Array.from(after, (_, place) => ({ place, likeness: likeness(place) }))
  // Of equal ones the nearest.
  places.sort(
    (one, other) => other.likeness - one.likeness || Math.abs(one.place - line) - Math.abs(other.place - line),
  )
  return places[0]?.place ?? 0
}

/** The screen with the words that the former song's screen began with; nothing while that ran as one text. */
export function sameLyricPage(former: LyricSource, song: LyricSource): number | undefined {
  const { lyricPage } = former
  if (!Number.isInteger(lyricPage)) return undefined
  const linesOf = (source: LyricSource) =>
    lyricPages(source).flatMap(({ lines }, page) => lines.map(text => ({ text, page })))
  const [before, after] = [linesOf(former), linesOf(song)]
  const first = before.findIndex(({ page }) => page === lyricPage)
  const texts = (lines: { text: string }[]) => lines.map(({ text }) => text)
  return after[findLine(texts(before), first, texts(after))]?.page ?? 0
}

/** The lines that will be sung first on the screen, each with its position in its unit; the cue of the screen before. */
export function nextCue(page: LyricPage | undefined, style: LyricStyle): { text: string; position: number }[] {
  if (!page || !style.showNextLine) return []
  const sungLines = lyricUnits(page, style).map(unit =>
    unit.map((text, position) => ({ text, position })).filter(({ text }) => text.trim() !== '' && !isLyricCredit(text)),
  )
  return sungLines.find(lines => lines.length > 0) ?? []
}

/** The screen that the frame names, or nothing while the whole song runs as one text. */
export function selectedLyricPage(frame: LyricSource | undefined): LyricPage | undefined {
  return Number.isInteger(frame?.lyricPage) ? lyricPages(frame)[frame!.lyricPage!] : undefined
}

const formatLabels: Readonly<Record<HymnFormat, string>> = { lyrics: '歌词', numbered: '简谱', staff: '五线谱' }

/** In the order in which they are offered. */
export const formats = Object.keys(formatLabels) as readonly HymnFormat[]

/** The word for a song's material; built-in pages and the PDF hymnal mix both notations. */
export function hymnFormatLabel(format: HymnFormat, sections?: HymnFrame['sections']): string | undefined {
  const first = sections?.[0] as ScorePage | undefined
  if (format === 'numbered' && (first?.localScore || first?.pdfPage)) return t('歌谱')
  return formatLabels[format] && t(formatLabels[format])
}

/** What the editor fills in, in any language, where a section has no name. */
const numberName = /^(?:第 \d+ [节段]|Section \d+|\d+절)$/

/** A number that was filled in belongs to the place, not to the words. */
function withoutNumber(section: LyricSection, index: number): LyricSection {
  const { label, cueLabel = '' } = section
  const isFilledIn = cueLabel === label || Number(cueLabel.replace(/\D/g, '')) === index + 1
  return isFilledIn && numberName.test(cueLabel) ? { ...section, cueLabel: '' } : section
}

/**
 * The corrected sections with the names and notes of those of the same words, wherever they stand now. While there are as
 * many as before, the others keep them by their place. `gone` are those whose words aren't there any more.
 */
export function carryNotes(
  former: readonly LyricSection[],
  corrected: readonly LyricSection[],
  gone: readonly LyricSection[] = [],
): { sections: LyricSection[]; gone: LyricSection[] } {
  const noted = former.map(withoutNumber)
  const left = [...noted, ...gone]
  const isWhole = former.length === corrected.length
  const isSame = (one: LyricSection, other: LyricSection) => one.lines.join('\n') === other.lines.join('\n')
  const take = (found: LyricSection | undefined) => found && left.splice(left.indexOf(found), 1)[0]
  // A refrain has the same words at several places, with a note of its own at each: what stands in its place comes first.
  const standing = corrected.map((section, index) =>
    isWhole && isSame(noted[index]!, section) ? take(noted[index]) : undefined,
  )
  const same = corrected.map((section, index) => standing[index] ?? take(left.find(other => isSame(other, section))))
  const sections = corrected.map((section, index) => {
    const rewritten = isWhole && left.includes(noted[index]!) ? noted[index] : undefined
    const { cueLabel, stageNote } = same[index] ?? rewritten ?? {}
    return { ...section, ...(cueLabel !== undefined && { cueLabel }), ...(stageNote !== undefined && { stageNote }) }
  })
  return { sections, gone: left.filter(({ cueLabel, stageNote }) => cueLabel || stageNote) }
}
