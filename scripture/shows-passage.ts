// Whether the screens show the very passage that is previewed.

import type { LiveState } from '../common/frames/live-state.ts'
import type { ScripturePassage } from '../common/frames/scripture.ts'
import { scriptureTextStyle } from '../common/projection-text-style.ts'
import { sameJson } from '../common/same-json.ts'
import { scriptureVersionOf } from './bible-versions.ts'
import { sameRanges } from './ranges.ts'
import { normalizeScriptureComparisonLayout, normalizeScriptureVerseLayout } from './verse-elements.ts'

/** A queue that has come down to one passage looks like that passage by itself. */
const isQueue = ({ queue = true, ranges }: ScripturePassage): boolean => queue && (ranges?.length ?? 0) > 1

const appearance = ({ scriptureStyle, scriptureVerseLayout }: ScripturePassage) => [
  scriptureStyle ? scriptureTextStyle(scriptureStyle) : null,
  normalizeScriptureVerseLayout(scriptureVerseLayout),
]

type Comparison = Pick<ScripturePassage, 'scriptureTranslations' | 'scriptureComparisonLayout'>

/** The comparison editions are asked for last: finding their verses takes the longest. */
export function showsPassage(
  live: LiveState | undefined,
  passage: ScripturePassage,
  comparisonOf: () => Comparison,
): boolean {
  if (live?.kind !== 'scripture') return false
  const isSamePassage =
    live.manualEditId === passage.manualEditId &&
    sameJson(appearance(live), appearance(passage)) &&
    scriptureVersionOf(live) === scriptureVersionOf(passage) &&
    (live.scriptureRevision ?? 6) === (passage.scriptureRevision ?? 6) &&
    isQueue(live) === isQueue(passage) &&
    sameRanges(live.ranges ?? [], passage.ranges ?? [])
  if (!isSamePassage) return false
  const { scriptureTranslations = [], scriptureComparisonLayout } = comparisonOf()
  return (
    sameJson(live.scriptureTranslations ?? [], scriptureTranslations) &&
    (!scriptureTranslations.length ||
      normalizeScriptureComparisonLayout(live.scriptureComparisonLayout) ===
        normalizeScriptureComparisonLayout(scriptureComparisonLayout))
  )
}
