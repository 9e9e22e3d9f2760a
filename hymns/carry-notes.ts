// Which of a song's sections keep their names and notes when its words are corrected.
import type { LyricSection } from '../common/frames/hymn.ts'

/** What the editor fills in, in any language, where a section has no name. */
const numberName = /^(?:第 \d+ [节段]|Section \d+|\d+절)$/

/** A number that was filled in belongs to the place, not to the words. */
function withoutNumber(section: LyricSection, index: number): LyricSection {
  const { label, cueLabel = '' } = section
  const isFilledIn = cueLabel === label || Number(cueLabel.replace(/\D/g, '')) === index + 1
  return isFilledIn && numberName.test(cueLabel) ? { ...section, cueLabel: '' } : section
}

const wordsOf = (section: LyricSection | undefined) => section?.lines.join('\n')

/** The corrected sections with the names and notes of the former ones, and all sections whose words are gone. */
export function carryNotes(
  former: readonly LyricSection[],
  corrected: readonly LyricSection[],
  gone: readonly LyricSection[] = [],
): { sections: LyricSection[]; gone: LyricSection[] } {
  const known = [...former.map(withoutNumber), ...gone]
  /** From 2 on the words are the same, below a half it is another section. */
  const likeness = (at: number, place: number): number => {
    const isSame = (step: number) => wordsOf(corrected[at + step]) === wordsOf(known[place + step])
    // A refrain may have another note each time.
    if (isSame(0)) return 2 + [-1, 1].filter(isSame).length
    // What two were joined to is neither of them.
    if (corrected.length < former.length || place >= former.length) return 0
    const [lines, others] = [corrected[at]!.lines, known[place]!.lines]
    const common = lines.filter(line => others.includes(line)).length / Math.max(lines.length, others.length)
    return corrected.length === former.length && at === place ? Math.max(common, 0.5) : common
  }
  const pairs = corrected.flatMap((_, at) =>
    known.map((section, place) => ({ at, section, likeness: likeness(at, place) })),
  )
  const sections = [...corrected]
  const taken = new Map<LyricSection, number>()
  for (const { at, section, likeness } of pairs.sort((one, other) => other.likeness - one.likeness)) {
    if (likeness < 0.5 || sections[at] !== corrected[at] || taken.has(section)) continue
    const { cueLabel, stageNote } = section
    sections[at] = {
      ...corrected[at]!,
      ...(cueLabel !== undefined && { cueLabel }),
      ...(stageNote !== undefined && { stageNote }),
    }
    taken.set(section, likeness)
  }
  return { sections, gone: known.filter(section => !(taken.get(section)! >= 2)) }
}
