// The words as the program shows them on a screen.
import { type Hymn, readStanzas } from './hymn.ts'

/** On a screen a line ends where its sense does: blanks take the place of punctuation. */
const withoutPunctuation = (line: string): string => line.replace(/\p{Punctuation}+/gu, ' ').trim()

export function screenLyrics(hymn: Hymn, isBilingual = false): { label: string; lines: string[] }[] {
  const setLines = (chinese: string[], english: string[] | undefined): string[] =>
    chinese.flatMap((line, index) => [withoutPunctuation(line), ...(isBilingual && english ? [english[index]!] : [])])
  const english = readStanzas(hymn.english?.stanzas ?? '')
  const refrain = hymn.refrain && {
    label: '副歌',
    lines: setLines(readStanzas(hymn.refrain)[0]!, readStanzas(hymn.english?.refrain ?? '')[0]),
  }
  return readStanzas(hymn.stanzas).flatMap((stanza, index) => [
    { label: `第 ${index + 1} 节`, lines: setLines(stanza, english[index]) },
    ...(refrain ? [refrain] : []),
  ])
}
