// The recent list of the workbench: the last frames that were on the screens, ready to be reopened.

import type { PresentationFrame } from '../common/frames/presentation.ts'
import { joinList, t } from '../common/i18n.ts'
import { $, button, element, replaceRows, setFeedback } from '../common/ui-actions.ts'
import { sameScriptureEdition } from '../scripture/bible-versions.ts'
import { choose, currentScreenRanges, panelState, saveDraftQueue } from '../scripture/console.ts'
import { sameRanges } from '../scripture/ranges.ts'
import { reference } from '../scripture/scripture.ts'
import { clampScoreWidth, clampTextZoom } from '../stage/stage.ts'
import { setMode } from './mode-switch.ts'
import type { RecentEntry, RecentHymn, RecentPresentation, RecentScripture } from './recent/entries.ts'
import { recentEntries, rememberQueue } from './recent/store.ts'
import { clearSearch } from './search-box.ts'
import { consoleState } from './state.ts'

/** Ends the search for a document or a song that a newer restore has overtaken. */
let restoring = new AbortController()

/**
 * A passage is listed only while its own edition is active and both ends of each range are among
 * the loaded verses. titleOf and restoreScripture index the verses without checking again, so they
 * rely on this filter. The length is tested because every() is true for an empty list, and
 * restoreScripture needs a first range.
 */
function isShown(entry: RecentEntry): boolean {
  if (entry.kind !== 'scripture') return true
  const { bibleEdition, verses } = panelState
  return (
    bibleEdition !== undefined &&
    sameScriptureEdition(entry, bibleEdition) &&
    entry.ranges.length > 0 &&
    entry.ranges.every(({ from, to }) => verses[from] && verses[to])
  )
}

/**
 * A passage is named from the verses loaded now, not from the title stored with it.
 */
function titleOf(entry: RecentEntry): string {
  if (entry.kind !== 'scripture') return entry.title
  return joinList(entry.ranges.map(({ from, to }) => reference(panelState.verses[from]!, panelState.verses[to])))
}

function detailOf(entry: RecentEntry): string {
  if (entry.kind === 'presentation') return t('第 {0} 页', [entry.page])
  if (entry.kind === 'hymn') return entry.book ?? ''
  if (!entry.queue) return t('经文')
  const kind = entry.cleared ? t('已清空同屏经文') : t('多段经文同屏')
  return `${kind} · ${t('{0} 段', [entry.ranges.length])}`
}

/**
 * The position counts from zero among the rows shown, so the first reads 01 and the tenth 10. Both
 * buttons of a row restore the entry and carry the same spoken name.
 */
function recentRow(entry: RecentEntry, position: number): HTMLElement {
  const title = titleOf(entry)
  const detail = detailOf(entry)
  const name = `${t('恢复')} ${title}`
  const restore = () => void restoreRecent(entry)
  const row = element('li')
  const open = button('', restore, 'row')
  open.ariaLabel = name
  open.title = detail ? `${title} · ${detail}` : title
  const text = element('span', 'row-text')
  text.append(element('span', '', title), element('small', '', detail))
  open.append(element('span', 'row-number', String(position + 1).padStart(2, '0')), text)
  const again = button(t('恢复'), restore, 'text')
  again.ariaLabel = name
  row.append(open, again)
  return row
}

export function renderRecent(): void {
  // Entries hidden here stay in the store and come back when their edition is active again.
  const shown = recentEntries().filter(isShown)
  replaceRows($('#recent-list'), shown.map(recentRow))
  $('#recent-hint').hidden = shown.length > 0
  $('#recent-count').textContent = t('{0} 条', [shown.length])
}

async function restorePresentation(entry: RecentPresentation, signal: AbortSignal): Promise<void> {
  setMode('presentation')
  // Without a revision the entry itself is selected as the frame; with one, the deck is looked up
  // by its id.
  if (!entry.revision) {
    consoleState.presentation.select(entry as PresentationFrame)
    return
  }
  const found = await consoleState.presentation.previewDeck(entry.deckId, entry.page, { signal, step: entry.step })
  // A search that was overtaken may also end without a result, and must not report a missing
  // document over the newer restore.
  if (!found && !signal.aborted) setFeedback(t('这份幻灯片已不在本机。'))
}

async function restoreHymn(entry: RecentHymn, signal: AbortSignal): Promise<boolean> {
  const { preview } = consoleState
  // The operator's preferred zoom wins; the entry's own zoom counts only where there is none.
  preview.textZoom = preview.preferredHymnTextZoom ?? clampTextZoom(entry.textZoom)
  setMode('hymns')
  preview.scoreWidth = clampScoreWidth(entry.scoreWidth)
  if (await consoleState.hymnWorkspace.restore(entry)) return true
  if (!signal.aborted) setFeedback(t('这首诗歌已不在本机诗库中。'))
  return false
}

function restoreScripture(entry: RecentScripture): void {
  const { preview, verses } = panelState
  setMode('bible')
  // The draft queue is overwritten only by an entry that was a queue itself; a single passage
  // leaves it alone.
  if (entry.queue) saveDraftQueue(entry.ranges)
  const { from, to } = entry.ranges[0]!
  choose(verses[from]!, verses[to]!, {
    navigate: true,
    scroll: true,
    previewQueue: entry.queue ? entry.ranges : [],
  })
  // Only a passage with translations beside it or a manual edit brings its stored text along as
  // the snapshot. For others the preview keeps what choose has made of the verses.
  if (entry.groups?.length && (entry.scriptureTranslations?.length || entry.manualEditId)) {
    // These three belong to the list and not to the passage, so they are taken off.
    const { id: _id, kind: _kind, cleared: _cleared, ...passage } = entry
    preview.snapshot = passage
  }
  preview.scriptureZoom = preview.preferredScriptureZoom ?? clampTextZoom(entry.textZoom)
}

/** Reopens an entry in its workspace. The screens stay as they are until the operator pushes it. */
export async function restoreRecent(entry: RecentEntry): Promise<void> {
  // The earlier restore is aborted before the controller is replaced. Each call keeps its own
  // signal, so one that is still waiting can tell afterwards that it was overtaken.
  restoring.abort()
  restoring = new AbortController()
  const { signal } = restoring
  const queuedRanges = currentScreenRanges()
  // Only a queue that differs from the current one puts it at risk. With two passages queued,
  // restoring a single passage or a song replaces nothing.
  const replacesQueue =
    entry.kind === 'scripture' && entry.queue && queuedRanges.length > 0 && !sameRanges(queuedRanges, entry.ranges)
  // The old queue is remembered before restoreScripture overwrites it. If it can't be stored, the
  // restore stops here, with search, mode and queue untouched.
  if (replacesQueue && !rememberQueue(queuedRanges, false)) return
  clearSearch()
  if (entry.kind === 'presentation') await restorePresentation(entry, signal)
  else if (entry.kind === 'scripture') restoreScripture(entry)
  else if (!(await restoreHymn(entry, signal))) return
  // After a newer restore the focus is left to that one. A song that was not found has already
  // returned above.
  if (!signal.aborted) $('#recent-list').focus({ preventScroll: true })
}
