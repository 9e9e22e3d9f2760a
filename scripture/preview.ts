// What the scripture preview shows: the selection, a queue of passages, or a passage with its own text. And whether it
// is what the service is at.

import type { LiveState } from '../common/frames/live-state.ts'
import type { ScriptureFrame, ScripturePassage, VerseRange } from '../common/frames/scripture.ts'
import { randomStagePattern } from '../common/stage-patterns.ts'
import { scriptureDisplay } from './appearance.ts'
import { panelState } from './panel-state.ts'
import { groupsFor, sameRanges } from './ranges.ts'
import { showsPassage } from './shows-passage.ts'
import { surroundings } from './surroundings.ts'
import { scriptureComparisonFor } from './translations.ts'

/** What is previewed, before the console's settings and the comparison editions come in. */
export function previewedPassage(): ScripturePassage {
  const { snapshot, ranges, groups, queue } = panelState.preview
  const { bibleEdition } = panelState
  return (
    snapshot ?? { ranges, queue, groups, scriptureRevision: bibleEdition?.revision, bibleVersion: bibleEdition?.id }
  )
}

export const comparisonOf = (passage: ScripturePassage) =>
  scriptureComparisonFor(passage.groups ?? [], panelState.preview.snapshot)

export function passageIsLive(): boolean {
  const passage = { ...previewedPassage(), ...scriptureDisplay() }
  return showsPassage(surroundings.screens.live(), passage, () => comparisonOf(passage))
}

/** The live passage, when the preview shows it. */
export const livePassage = (): (LiveState & ScriptureFrame) | undefined =>
  passageIsLive() ? (surroundings.screens.live() as LiveState & ScriptureFrame) : undefined

export const passageReady = (): boolean => Boolean(previewedPassage().groups?.length)

export function selectedRange(): VerseRange | undefined {
  const { selection } = panelState
  return selection && { from: selection.start.index, to: selection.end.index }
}

/** Previews a queue of passages, or without one the reading selection. */
export function updatePreview(queue: VerseRange[] = panelState.preview.queue ? panelState.preview.ranges : []): void {
  const { preview } = panelState
  const live = livePassage()
  preview.snapshot = undefined
  preview.queue = queue.length > 0
  const selected = selectedRange()
  const ranges = preview.queue || !selected ? queue : [selected]
  if (!sameRanges(ranges, preview.ranges)) {
    preview.scriptureZoom = preview.preferredScriptureZoom ?? 100
    preview.pattern = randomStagePattern(live?.pattern ?? preview.pattern)
    preview.ranges = ranges
    preview.groups = groupsFor(ranges, panelState.verses)
  }
}
