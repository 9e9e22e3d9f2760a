// The scripture frame that shows other passages in place of those on the screens.

import type { BibleEdition, ScriptureFrame, Verse, VerseRange } from '../../common/frames/scripture.ts'
import { groupsFor } from '../ranges.ts'
import { references } from '../scripture.ts'

export interface QueueSurroundings {
  verses: readonly Verse[]
  edition: Pick<BibleEdition, 'id' | 'revision'> | undefined
  pattern: string
  textZoom: number
}

/** What the live frame shows of a passage moves with it: an edited copy keeps its text, translations their verses. */
export function queueFrame(
  live: ScriptureFrame | undefined,
  ranges: VerseRange[],
  { verses, edition, pattern, textZoom }: QueueSurroundings,
): ScriptureFrame {
  const places = ranges.map(
    ({ from, to }) => live?.ranges?.findIndex(range => range.from === from && range.to === to) ?? -1,
  )
  const groups = places.map((place, index) => live?.groups?.[place] ?? groupsFor([ranges[index]!], verses)[0] ?? [])
  return {
    kind: 'scripture',
    title: references(groups),
    ranges,
    groups,
    ...(live?.scriptureTranslations && {
      scriptureTranslations: live.scriptureTranslations.map(translation => ({
        ...translation,
        groups: places.map(place => translation.groups[place] ?? []),
      })),
    }),
    scriptureComparisonLayout: live?.scriptureComparisonLayout,
    scriptureVerseLayout: live?.scriptureVerseLayout,
    // Or the preview would take the edition's own text for what is on the screens.
    manualEditId: live?.manualEditId,
    queue: ranges.length > 1,
    bibleVersion: edition?.id,
    scriptureRevision: edition?.revision,
    pattern: live?.pattern ?? pattern,
    scroll: 0,
    textZoom: live?.textZoom ?? textZoom,
    scriptureStyle: live?.scriptureStyle ?? null,
  }
}
