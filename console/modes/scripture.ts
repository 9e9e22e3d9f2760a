// The scripture preview: the passage that the push would send, as a frame and as a picture.

import type { LiveState } from '../../common/frames/live-state.ts'
import type { ScriptureFrame, VerseRange } from '../../common/frames/scripture.ts'
import { t } from '../../common/i18n.ts'
import { writeText } from '../../common/ui-actions/write.ts'
import { $ } from '../../common/ui-actions.ts'
import { clampTextZoom, randomStagePattern, renderStage, stageViewport } from '../../output/stage.ts'
import { bibleEditions } from '../../scripture/bible-editions.ts'
import { groupsFor, sameRanges } from '../../scripture/ranges.ts'
import { reference, references } from '../../scripture/scripture.ts'
import { operations } from '../operations.ts'
import { shell } from '../shell-state.ts'
import { showsPassage } from './matching.ts'

/** What is previewed, before the console's settings and the comparison editions come in. */
function previewedPassage(): ScriptureFrame {
  const { snapshot, ranges, groups, queue } = shell.preview
  const { bibleEdition } = shell
  return (
    snapshot ?? { ranges, queue, groups, scriptureRevision: bibleEdition?.revision, bibleVersion: bibleEdition?.id }
  )
}

const comparisonOf = (passage: ScriptureFrame) =>
  operations.scriptureComparisonFor(passage.groups ?? [], shell.preview.snapshot)

export function passageIsLive(): boolean {
  const passage = { ...previewedPassage(), ...operations.scriptureDisplay() }
  return showsPassage(shell.live, passage, () => comparisonOf(passage))
}

/** The live frame as a passage, when the preview shows it. */
const livePassage = (): (LiveState & ScriptureFrame) | undefined =>
  passageIsLive() ? (shell.live as LiveState & ScriptureFrame) : undefined

export const passageReady = (): boolean => Boolean(previewedPassage().groups?.length)

export const passageZoom = (live = livePassage()): number =>
  live ? clampTextZoom(live.textZoom) : shell.preview.scriptureZoom

/** How far the preview is scrolled; what cannot scroll keeps the position of the frame on air. */
export function previewReadingScroll(onAir: boolean): number {
  const viewport = stageViewport($('#preview'))
  const range = viewport ? viewport.scrollHeight - viewport.clientHeight : 0
  if (viewport && range > 0) return viewport.scrollTop / range
  return onAir ? (shell.live?.scroll ?? 0) : 0
}

export function scripturePreviewState(): ScriptureFrame {
  const passage = previewedPassage()
  const live = livePassage()
  return {
    title: references(passage.groups ?? []),
    ...passage,
    ...operations.scriptureDisplay(),
    ...comparisonOf(passage),
    pattern: live?.pattern ?? passage.pattern ?? shell.preview.pattern,
    scroll: previewReadingScroll(live !== undefined),
    textZoom: passageZoom(live),
  }
}

const selectedRanges = (): VerseRange[] =>
  shell.selection ? [{ from: shell.selection.start.index, to: shell.selection.end.index }] : []

/** Previews a queue of passages, or without one the reading selection. */
export function updatePreview(queue: VerseRange[] = shell.preview.queue ? shell.preview.ranges : []): void {
  const { preview } = shell
  const live = livePassage()
  preview.snapshot = undefined
  preview.queue = queue.length > 0
  const ranges = preview.queue ? queue : selectedRanges()
  if (!sameRanges(ranges, preview.ranges)) {
    preview.scriptureZoom = preview.preferredScriptureZoom ?? 100
    preview.pattern = randomStagePattern(live?.pattern ?? preview.pattern)
    preview.ranges = ranges
    preview.groups = groupsFor(ranges, shell.verses)
  }
  operations.renderPreview()
}

function caption(): string {
  const { snapshot, ranges, groups, queue } = shell.preview
  if (snapshot) {
    const edition = bibleEditions.find(row => row.id === snapshot.bibleVersion)
    // Older frames carry no title.
    const title = snapshot.title || references(snapshot.groups ?? [])
    return [title, edition?.title].filter(Boolean).join(' · ')
  }
  const first = groups[0]
  if (!ranges.length || !first) return t('请先选择经文')
  if (!queue) return reference(first[0]!, first.at(-1))
  const isDraft = shell.sameScreenDraft !== undefined && sameRanges(ranges, shell.sameScreenDraft)
  const label = t('同屏预览 · {0} 段经文', [ranges.length])
  return isDraft ? `${label} · ${t('尚未投屏')}` : label
}

/** Draws the preview and answers its caption. */
export function renderPassagePreview(stage: HTMLElement): string {
  const passage = previewedPassage()
  const live = livePassage()
  const comparison = comparisonOf(passage)
  renderStage(stage, passage.groups, {
    ...operations.scriptureDisplay(),
    ...comparison,
    pattern: live ? live.pattern : (passage.pattern ?? shell.preview.pattern),
    scroll: live?.scroll,
    textZoom: passageZoom(live),
  })
  const count = comparison.scriptureTranslations?.length ?? 0
  const editions = $('#scripture-versions')
  editions.setAttribute('aria-pressed', String(count > 0))
  writeText(editions, count ? t('译本（{0} 种）', [count + 1]) : t('译本'))
  return caption()
}
