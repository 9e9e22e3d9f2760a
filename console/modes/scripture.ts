// The scripture preview: the passage that the push would send, as a frame and as a picture.

import { type LiveState, uncovered } from '../../common/frames/live-state.ts'
import type { ScriptureFrame } from '../../common/frames/scripture.ts'
import { t } from '../../common/i18n.ts'
import { $, writeText } from '../../common/ui-actions.ts'
import { screens } from '../../output/screens.ts'
import { bibleEditions } from '../../scripture/bible-editions.ts'
import { hasScriptureSnapshot, resolveScriptureSnapshot, sameScriptureEdition } from '../../scripture/bible-versions.ts'
import {
  choose,
  openInitialScripture,
  panelState,
  restoreScriptureSelection,
  saveDraftQueue,
  saveSameScreenDraft,
  scriptureDisplay,
  searchScripture,
  submitScriptureSearch,
  withAppliedEditions,
} from '../../scripture/console.ts'
import { comparisonOf, livePassage, passageIsLive, passageReady, previewedPassage } from '../../scripture/preview.ts'
import { rangesOf, sameRanges } from '../../scripture/ranges.ts'
import { reference, references } from '../../scripture/scripture.ts'
import { clampTextZoom, renderStage, stageProgress, stageViewport } from '../../stage/stage.ts'
import type { Mode, Push, WayBack } from './mode.ts'

/**
 * Leaving out the argument, or passing undefined, looks the live passage up again. While one is
 * live, its own clamped zoom wins over the zoom kept for the preview.
 */
export const passageZoom = (live = livePassage()): number =>
  live ? clampTextZoom(live.textZoom) : panelState.preview.scriptureZoom

/** How far the preview is scrolled; what cannot scroll there, as on a wider screen, keeps the position of the screens. */
export function previewReadingScroll(isLive: boolean): number {
  const preview = $('#preview')
  const viewport = stageViewport(preview)
  const range = viewport ? viewport.scrollHeight - viewport.clientHeight : 0
  // The position is a share of the scrollable range: a scrollTop of 250 in content 1500 high and a
  // viewport 500 high gives 0.25. The check on the range keeps zero out of the division.
  if (viewport && range > 0) return viewport.scrollTop / range
  return isLive ? (screens.live()?.scroll ?? 0) : stageProgress(preview)
}

/**
 * The order of the spreads decides: a title that the passage carries replaces the derived one,
 * while display settings and comparison come later and override the passage. pushPassage sends
 * this result, so a change here also changes what goes to the screens.
 */
export function scripturePreviewState(): ScriptureFrame {
  const passage = previewedPassage()
  const live = livePassage()
  return {
    kind: 'scripture',
    title: references(passage.groups ?? []),
    ...passage,
    ...scriptureDisplay(),
    ...comparisonOf(passage),
    pattern: live?.pattern ?? passage.pattern ?? panelState.preview.pattern,
    scroll: previewReadingScroll(live !== undefined),
    textZoom: passageZoom(live),
  }
}

function caption(): string {
  const { snapshot, ranges, groups, queue } = panelState.preview
  if (snapshot) {
    const edition = bibleEditions.find(row => row.id === snapshot.bibleVersion)
    // Older frames carry no title.
    const title = snapshot.title || references(snapshot.groups ?? [])
    // An unknown edition or an empty title drops out, so no lone separator is left.
    return [title, edition?.title].filter(Boolean).join(' · ')
  }
  const first = groups[0]
  if (!ranges.length || !first) return t('请先选择经文')
  if (!queue) return reference(first[0]!, first.at(-1))
  // The queue is marked as not yet projected only while its ranges still equal the stored draft.
  const isDraft = panelState.sameScreenDraft !== undefined && sameRanges(ranges, panelState.sameScreenDraft)
  const label = t('同屏预览 · {0} 段经文', [ranges.length])
  return isDraft ? `${label} · ${t('尚未投屏')}` : label
}

function drawPassage(stage: HTMLElement): void {
  const passage = previewedPassage()
  const live = livePassage()
  const comparison = comparisonOf(passage)
  // Set only while the previewed passage is not live. The stage then gets the frame on the screens
  // as `read`, provided that frame is scripture too.
  const onScreens = live ? undefined : uncovered(screens.live())
  renderStage(stage, passage.groups, {
    ...scriptureDisplay(),
    ...comparison,
    pattern: live ? live.pattern : (passage.pattern ?? panelState.preview.pattern),
    scroll: live && (live.scroll ?? 0),
    textZoom: passageZoom(live),
    read: onScreens?.kind === 'scripture' ? onScreens : undefined,
  })
  const count = comparison.scriptureTranslations?.length ?? 0
  const editions = $('#scripture-versions')
  editions.setAttribute('aria-pressed', String(count > 0))
  // The comparison list does not count the main edition, so two added translations are shown as 3.
  writeText(editions, count ? t('译本（{0} 种）', [count + 1]) : t('译本'))
}

function openScripture(): void {
  searchScripture('')
  // An existing selection is kept, and without verses there is nothing to choose. The initial
  // passage is only the fallback for when no earlier selection could be restored.
  if (panelState.selection || !panelState.verses.length) return
  if (!restoreScriptureSelection()) openInitialScripture()
}

function previewSnapshot(snapshot: ScriptureFrame): void {
  const { preview } = panelState
  preview.snapshot = snapshot
  preview.scriptureZoom = preview.preferredScriptureZoom ?? clampTextZoom(snapshot.textZoom)
}

/** A passage of an edition that the console has not opened is previewed with its own verses. */
async function findForeignPassage(live: LiveState & ScriptureFrame): Promise<WayBack> {
  // Resolving comes before the way back is handed out, so the preview stays unchanged until the
  // caller runs it. A failure rejects the search itself.
  const snapshot = await resolveScriptureSnapshot(live)
  return () => {
    previewSnapshot(snapshot)
    return true
  }
}

function findPassage(live: LiveState & ScriptureFrame, restoreQueue: boolean): WayBack | undefined {
  const { verses } = panelState
  const ranges = rangesOf(live)
  const [first] = ranges
  // Ranges are indexes into the verses of the open edition. One index without a verse gives up the
  // whole passage, so the assertions below hold.
  if (!first || ranges.some(({ from, to }) => !verses[from] || !verses[to])) return undefined
  // Several ranges always form a queue; a single one does so only if the live frame was sent as a
  // queue.
  const queue = live.queue || ranges.length > 1 ? ranges : []
  return () => {
    if (restoreQueue && queue.length) saveDraftQueue(queue)
    choose(verses[first.from]!, verses[first.to]!, {
      navigate: true,
      scroll: true,
      previewQueue: queue,
      remember: false,
    })
    const isOwnText = live.manualEditId !== undefined || Boolean(live.scriptureTranslations?.length)
    // Edited text and added translations live in the frame, not in the verses chosen above, so the
    // frame itself becomes the snapshot. An empty translation list does not count.
    if (isOwnText && hasScriptureSnapshot(live)) previewSnapshot(live)
    return true
  }
}

/**
 * With no edition open this is false, and find then takes the route for foreign passages.
 */
const isOfActiveEdition = (frame: ScriptureFrame): boolean =>
  panelState.bibleEdition !== undefined && sameScriptureEdition(frame, panelState.bibleEdition)

function pushPassage(): Push {
  const frame = scripturePreviewState()
  // Kept by reference at the time of the push, so that onAir can tell whether the draft has been
  // replaced since.
  const draft = panelState.sameScreenDraft
  return {
    frame,
    prepare: () => withAppliedEditions(frame),
    onAir() {
      // A draft that was edited meanwhile is a new one, and stays.
      if (!draft || draft !== panelState.sameScreenDraft || !isOfActiveEdition(frame)) return
      // The draft is emptied only if this very queue went out; pushing another passage leaves it
      // waiting.
      if (frame.queue && sameRanges(frame.ranges ?? [], draft)) saveSameScreenDraft([])
    },
  }
}

export const bible: Mode = {
  icon: 'book',
  panes: ['library-content', 'reading-content', 'passage-queue'],
  title: '选择经文',
  pushLabel: '上屏经文',
  open: openScripture,
  find(live, restoreQueue) {
    if (live.kind !== 'scripture') return undefined
    return isOfActiveEdition(live) ? findPassage(live, restoreQueue) : findForeignPassage(live)
  },
  search: (text, submitted) => (submitted ? submitScriptureSearch : searchScripture)(text),
  caption,
  draw: drawPassage,
  isLive: passageIsLive,
  isReady: passageReady,
  push: pushPassage,
}
