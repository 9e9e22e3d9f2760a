// Passages of scripture.

import type { ScriptureContent } from '../../common/flow-records.ts'
import type { ScriptureFrame } from '../../common/frames/scripture.ts'
import { t } from '../../common/i18n.ts'
import { hasScriptureSnapshot, resolveScriptureSnapshot, sameScriptureEdition } from '../../scripture/bible-versions.ts'
import { panelState } from '../../scripture/panel-state.ts'
import { reference, references, verseLabel } from '../../scripture/scripture.ts'
import { verseText } from '../../scripture/verse-elements.ts'
import { renderStage } from '../scripture.ts'
import type { CueKind, FrameKind } from './kind.ts'

/** Frames of older versions tell only where their verses stand in the edition. */
function labelByRange(frame: ScriptureFrame): string {
  // Ranges are positions in the list of verses, so they mean something only while the same edition
  // is loaded. A range from 10 to 12 is named after verses[10] and verses[12]; if either is
  // missing or the edition differs, the general word is used. Further ranges are ignored.
  const { bibleEdition, verses } = panelState
  const range = frame.ranges?.[0]
  const first = range && verses[range.from]
  const last = range && verses[range.to]
  const isActiveEdition = bibleEdition && sameScriptureEdition(frame, bibleEdition)
  return isActiveEdition && first && last ? reference(first, last) : t('经文')
}

export const scripture: FrameKind<ScriptureFrame> & CueKind<ScriptureContent> = {
  draw(stage, frame) {
    renderStage(stage, frame.groups, { ...frame, scroll: frame.scroll ?? 0 })
    return true
  },
  scrolls: true,
  label: frame => (hasScriptureSnapshot(frame) ? references(frame.groups) : labelByRange(frame)),
  words(frame) {
    // The groups are flattened, so passages follow each other without a gap, one line for each
    // verse with its label in front.
    const verses = (frame.groups ?? []).flat()
    const text = verses.map(verse => `${verseLabel(verse)} ${verseText(verse.text)}`).join('\n')
    // The last of several passages may have been taken away.
    return { title: frame.title || (verses.length ? t('经文') : ''), text, next: '' }
  },
  // Only whether this succeeds matters, as checkReadinessItem drops the result. There is no
  // `standsOn`, so no change in the library concerns a passage.
  check: ({ state }, signal) => resolveScriptureSnapshot(state, { signal }),
}
