// Words as they are typed: one line each, with an empty line between sections.
import type { LyricSection } from '../../common/frames/hymn.ts'
import { sectionLabel } from './content-words.ts'

export const lyricsText = (sections: readonly LyricSection[]): string =>
  sections.map(({ lines }) => lines.join('\n')).join('\n\n')

/** A line of signs that nobody sees is empty: web pages have them there. Inside a line some scripts need them. */
export const trimLines = (text: string): string =>
  text
    .split(/\r?\n/)
    .map(line => line.replace(/^[\s\p{Cf}]+$/u, '').trim())
    .join('\n')
    .trim()

/** The sections of the text. While their number is that of the former ones, they keep the labels of those. */
export function readLyrics(text: string, former: readonly LyricSection[] = []): LyricSection[] {
  const typed = trimLines(text)
  const sections = typed ? typed.split(/\n{2,}/) : []
  return sections.map((lines, index) => ({
    label: (sections.length === former.length && former[index]?.label) || sectionLabel(index + 1),
    lines: lines.split('\n'),
  }))
}
