// The recent list of the workbench: the last frames that were on the screens, ready to be reopened.

import type { Frame } from '../common/frames/live-state.ts'
import type { PresentationState } from '../common/frames/presentation.ts'
import type { VerseRange } from '../common/frames/scripture.ts'
import { t } from '../common/i18n.ts'
import { localState, readLocal } from '../common/storage.ts'
import { $, button, element, replaceRows, setFeedback } from '../common/ui-actions.ts'
import { clampScoreWidth, clampTextZoom } from '../output/stage.ts'
import { sameScriptureEdition } from '../scripture/bible-versions.ts'
import { choose, panelState, saveDraftQueue } from '../scripture/console.ts'
import { sameRanges } from '../scripture/ranges.ts'
import { reference } from '../scripture/scripture.ts'
import { setMode } from './modes.ts'
import { renderPreview } from './preview.ts'
import {
  type RecentEntry,
  type RecentHymn,
  type RecentPresentation,
  type RecentScripture,
  readRecentEntries,
  recentEntryOf,
  withRecentEntry,
} from './recent/entries.ts'
import { clearSearch } from './search-box.ts'
import { shell } from './shell-state.ts'

const recentKey = 'hanxing-recent-v1'

/** Ends the search for a document or a song that a newer restore has overtaken. */
let restoring = new AbortController()

export const recentEntries = (): RecentEntry[] => readRecentEntries(readLocal<unknown>(recentKey, []))

/** Answers whether the list can be relied on: false when the frame can't be remembered. */
export function rememberRecent(state: Frame, cleared = false): boolean {
  if (state.kind === 'video' || state.kind === 'countdown') return true
  const entry = recentEntryOf(state, cleared)
  if (!entry) return false
  try {
    localState.setItem(recentKey, JSON.stringify(withRecentEntry(recentEntries(), entry)))
  } catch {
    setFeedback(t('无法保存最近投影记录，请检查浏览器的本地存储。'))
    return false
  }
  renderRecent()
  return true
}

/** Remembers passages of the active edition that leave the screens as a queue. */
export function rememberQueue(ranges: VerseRange[], cleared: boolean): boolean {
  const { bibleEdition } = panelState
  return rememberRecent(
    { ranges, queue: true, bibleVersion: bibleEdition?.id, scriptureRevision: bibleEdition?.revision },
    cleared,
  )
}

/** A document left the library, so nothing can reopen it. */
export function forgetRecentDocument(deckId: string): void {
  const kept = recentEntries().filter(entry => entry.kind !== 'presentation' || entry.deckId !== deckId)
  try {
    localState.setItem(recentKey, JSON.stringify(kept))
  } catch {
    // Reopening the entry then says that the document is gone.
  }
  renderRecent()
}

function isShown(entry: RecentEntry): boolean {
  if (entry.kind) return true
  const { bibleEdition, verses } = panelState
  return (
    bibleEdition !== undefined &&
    sameScriptureEdition(entry, bibleEdition) &&
    entry.ranges.length > 0 &&
    entry.ranges.every(({ from, to }) => verses[from] && verses[to])
  )
}

function titleOf(entry: RecentEntry): string {
  if (entry.kind) return entry.title
  return entry.ranges.map(({ from, to }) => reference(panelState.verses[from]!, panelState.verses[to])).join('、')
}

function detailOf(entry: RecentEntry): string {
  if (entry.kind === 'presentation') return t('第 {0} 页', [entry.page])
  if (entry.kind === 'hymn') return entry.book ?? ''
  if (!entry.queue) return t('经文')
  const kind = entry.cleared ? t('已清空同屏经文') : t('多段经文同屏')
  return `${kind} · ${t('{0} 段', [entry.ranges.length])}`
}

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
  const shown = recentEntries().filter(isShown)
  replaceRows($('#recent-list'), shown.map(recentRow))
  $('#recent-hint').hidden = shown.length > 0
  $('#recent-count').textContent = t('{0} 条', [shown.length])
}

async function restorePresentation(entry: RecentPresentation, signal: AbortSignal): Promise<void> {
  setMode('presentation')
  if (!entry.revision) {
    shell.presentation?.select(entry as PresentationState)
    return
  }
  const found = await shell.presentation?.previewDeck(entry.deckId, entry.page, { signal, step: entry.step })
  if (!found && !signal.aborted) setFeedback(t('这份幻灯片已不在本机。'))
}

async function restoreHymn(entry: RecentHymn, signal: AbortSignal): Promise<boolean> {
  const { preview } = shell
  preview.textZoom = preview.preferredHymnTextZoom ?? clampTextZoom(entry.textZoom)
  setMode('hymns')
  preview.scoreWidth = clampScoreWidth(entry.scoreWidth)
  if (await shell.hymnWorkspace?.restore(entry)) return true
  if (!signal.aborted) setFeedback(t('这首诗歌已不在本机诗库中。'))
  return false
}

function restoreScripture(entry: RecentScripture): void {
  const { preview, verses } = panelState
  setMode('bible')
  if (entry.queue) saveDraftQueue(entry.ranges)
  const { from, to } = entry.ranges[0]!
  choose(verses[from]!, verses[to]!, {
    navigate: true,
    scroll: true,
    previewQueue: entry.queue ? entry.ranges : [],
  })
  if (entry.groups?.length && (entry.scriptureTranslations?.length || entry.manualEditId)) {
    const { id: _id, cleared: _cleared, ...frame } = entry
    preview.snapshot = { ...frame, kind: 'scripture' }
  }
  preview.scriptureZoom = preview.preferredScriptureZoom ?? clampTextZoom(entry.textZoom)
  renderPreview()
}

/** Reopens an entry in its workspace. The screens stay as they are until the operator pushes it. */
export async function restoreRecent(entry: RecentEntry): Promise<void> {
  restoring.abort()
  restoring = new AbortController()
  const { signal } = restoring
  const { queuedRanges } = panelState
  const replacesQueue = !entry.kind && entry.queue && queuedRanges.length > 0 && !sameRanges(queuedRanges, entry.ranges)
  if (replacesQueue && !rememberQueue(queuedRanges, false)) return
  clearSearch()
  if (entry.kind === 'presentation') await restorePresentation(entry, signal)
  else if (entry.kind !== 'hymn') restoreScripture(entry)
  else if (!(await restoreHymn(entry, signal))) return
  if (!signal.aborted) $('#recent-list').focus({ preventScroll: true })
}
