// Whether two copies are of the same song, as far as anybody has changed it since: groups of one church number their songs
// alike, and so does a hymnal that is imported over the one that ships.
import type { HymnFrame } from '../common/frames/hymn.ts'
import { isPersonalBook } from './records.ts'

/** What stands before the name of a song, in the language in which the song was taken from its hymnal. */
const numberLabel = /^(?:第 \d+ 首|No\. \d+|\d+번|短歌\d+) /

/** The label with another name. Its number stays as it is. */
export function renameSong(label: string, name: string): string {
  const [number] = numberLabel.exec(label) ?? []
  return number ? number + name : label
}

export type SongCopy = Pick<HymnFrame, 'songId' | 'songRevision' | 'sections' | 'slides'> & { title?: string }

const lettersOf = (text: string): string =>
  text
    .normalize('NFKC')
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]/gu, '')

/** One for each script: a name may get its translation beside it. */
const namesOf = ({ title = '' }: SongCopy): Set<string> =>
  new Set(lettersOf(title.replace(numberLabel, '')).match(/\p{Script=Latin}+|\P{Script=Latin}+/gu))

const linesOf = ({ sections, slides = [] }: SongCopy): Set<string> => {
  const lines = (sections ?? slides).flatMap(part => ('lines' in part ? part.lines : JSON.stringify(part)))
  return new Set(lines.map(lettersOf).filter(Boolean))
}

const common = (one: ReadonlySet<string>, other: ReadonlySet<string>): number =>
  [...one].filter(text => other.has(text)).length

function sameName(one: ReadonlySet<string>, other: ReadonlySet<string>): boolean {
  const size = Math.min(one.size, other.size)
  return size > 0 && common(one, other) === size
}

/** Half of the longer song: a short one may have nothing but lines that many songs have. */
function sameLines(one: ReadonlySet<string>, other: ReadonlySet<string>): boolean {
  const size = Math.max(one.size, other.size)
  return size > 0 && common(one, other) >= size / 2
}

export function sameSong(one: SongCopy, other: SongCopy): boolean {
  if (one.songId !== other.songId) return false
  return (
    one.songRevision === other.songRevision ||
    isPersonalBook(one.songId.slice(0, one.songId.indexOf(':'))) ||
    sameName(namesOf(one), namesOf(other)) ||
    sameLines(linesOf(one), linesOf(other))
  )
}
