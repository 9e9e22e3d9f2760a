// The reading selection of the console: choosing verses, following references, and what opens at the start.

import type { Book, ScripturePassage, Verse, VerseRange } from '../common/frames/scripture.ts'
import { interfaceErrorMessage, t } from '../common/i18n.ts'
import { change } from '../common/signals.ts'
import { localState, readLocal, saveLater } from '../common/storage.ts'
import { $, element, setFeedback } from '../common/ui-actions.ts'
import { installBibleEdition, loadBibleEdition, scripturePreferenceKey } from './bible-versions.ts'
import { panelState, type ReadingField } from './panel-state.ts'
import { readDraftQueue, readSameScreenDraft } from './passage-queue/records.ts'
import { ownScripture } from './passage-queue.ts'
import { updatePreview } from './preview.ts'
import { rangesOf } from './ranges.ts'
import { bookById, type ParsedReference, parseReference } from './scripture.ts'
import { surroundings } from './surroundings.ts'
import { loadInTime } from './timed-load.ts'
import { hasChosenTranslations, loadChosenTranslations } from './translations.ts'

const selectionKey = 'hanxing-scripture-selection-v1'
const saveDelayMs = 200

/** Says why a sample stands in place of the text. */
export const sampleNotice = (): string | undefined =>
  panelState.bibleEdition?.sample
    ? t('经文原文尚未下载。请检查网络后重新启动程序；仍无法下载时，请看 README。')
    : undefined

let unsavedSelection: { key: string; text: string } | undefined

function writeSelection(): void {
  if (!unsavedSelection) return
  try {
    localState.setItem(unsavedSelection.key, unsavedSelection.text)
  } catch {
    // Not saved: the selection lasts until the page is closed.
  }
}

function saveSelection(start: Verse, end: Verse): void {
  const { bibleEdition } = panelState
  unsavedSelection = {
    key: scripturePreferenceKey(selectionKey, bibleEdition),
    text: JSON.stringify({ revision: bibleEdition?.revision, from: start.index, to: end.index }),
  }
  saveLater(writeSelection, saveDelayMs)
}

export interface ChooseOptions {
  /** Show the first verse's book and chapter. */
  navigate?: boolean
  scroll?: boolean
  previewQueue?: VerseRange[]
  remember?: boolean
}

/** Selects the verses and puts them into the preview, or the given queue in their place. */
export function choose(
  start: Verse,
  end: Verse,
  { navigate = false, scroll = false, previewQueue = [], remember = true }: ChooseOptions = {},
): void {
  change(panelState, { selection: { start, end }, anchor: start })
  if (navigate) {
    const testament = bookById.get(start.id)?.testament ?? panelState.testament
    change(panelState, { currentBook: start.id, chapter: start.chapter, testament, query: '' })
  }
  if (navigate || scroll) panelState.revealed = {}
  updatePreview(previewQueue)
  if (remember) saveSelection(start, end)
}

/** Selects the chapter's first verse; `nextField` opens its numbers, for the next choice. */
export function openBook(book: Book, chapter: number, nextField?: ReadingField): void {
  const first = bookById.get(book.id)?.chapters.get(chapter)?.[0]
  if (!first) return
  panelState.activeReadingField = nextField
  choose(first, first, { navigate: true })
}

/** Where a book opens that was chosen without a chapter. */
export const openingChapter = (book: Book): number => (book.id === panelState.currentBook ? panelState.chapter : 1)

/** Follows a reference that was typed. */
export function jump(found: ParsedReference): void {
  if (found.error !== undefined) {
    setFeedback(found.error)
    return
  }
  surroundings.clearSearch()
  if (found.start) choose(found.start, found.end, { navigate: true, scroll: true })
  else openBook(found.book, openingChapter(found.book))
}

function openRange({ from, to }: VerseRange, previewQueue: VerseRange[]): void {
  choose(panelState.verses[from]!, panelState.verses[to]!, {
    navigate: true,
    scroll: true,
    previewQueue,
    remember: false,
  })
}

/** Answers whether the selection of the last run could be found again. */
export function restoreScriptureSelection(): boolean {
  const { bibleEdition, verses } = panelState
  const key = scripturePreferenceKey(selectionKey, bibleEdition)
  const saved = readLocal<(VerseRange & { revision: unknown }) | null>(key, null)
  const [range] = rangesOf(saved ?? undefined)
  if (!range || saved?.revision !== bibleEdition?.revision || !verses[range.from] || !verses[range.to]) return false
  openRange({ from: range.from, to: range.to }, panelState.sameScreenDraft ?? [])
  return true
}

/** Opens the passages that wait for the screens, else the one that everybody knows. */
export function openInitialScripture(): void {
  const waiting = panelState.sameScreenDraft ?? panelState.queuedRanges
  if (waiting[0]) {
    openRange(waiting[0], waiting)
    return
  }
  const known = parseReference('JOH 3:16-18')
  const start = known?.start ?? panelState.verses[0]
  if (start) openRange({ from: start.index, to: (known?.end ?? start).index }, [])
}

function showLoadError(message: string): void {
  const texts = {
    '#library-content': t('经文数据无法载入。请检查本地服务后刷新页面。'),
    '#reading-content': message,
  }
  for (const [pane, text] of Object.entries(texts)) $(pane).replaceChildren(element('p', 'empty-text', text))
}

/** The selection of the last run, else what waits for the screens, else what is on them. */
async function openFirstPassage(savedQueue: VerseRange[] | undefined): Promise<void> {
  if (restoreScriptureSelection()) return
  const nothingWaits = !panelState.sameScreenDraft && !savedQueue?.length
  const followsLive = nothingWaits && ownScripture(surroundings.screens.sent()) !== undefined
  if (followsLive && (await surroundings.showLive({ restoreQueue: !savedQueue }))) return
  openInitialScripture()
}

async function start(): Promise<void> {
  const edition = panelState.bibleEdition!
  try {
    panelState.verses = installBibleEdition(await loadInTime(signal => loadBibleEdition(edition.id, { signal })))
  } catch (error) {
    return showLoadError(interfaceErrorMessage(error))
  }
  // Before the next wait: the operator may enter the scripture mode meanwhile and expects them there.
  const savedQueue = readDraftQueue(edition, panelState.verses)
  panelState.queuedRanges = savedQueue ?? []
  panelState.sameScreenDraft = readSameScreenDraft(edition, panelState.verses)
  await loadChosenTranslations()

  if (surroundings.isShown() && !panelState.selection) await openFirstPassage(savedQueue)
  surroundings.editionLoaded()
}

let scriptureInitialization: Promise<void> | undefined

/** Loads the edition of the page once; a failure is shown in the panes, and a later call tries again. */
export async function initializeScripture(): Promise<void> {
  if (panelState.verses.length) return
  scriptureInitialization ??= start().finally(() => {
    scriptureInitialization = undefined
  })
  await scriptureInitialization
}

/** Right after a start, what was chosen beside the passage is still being read, or took too long at first. */
export async function translationsRead(passage: ScripturePassage): Promise<void> {
  if (hasChosenTranslations(passage)) await (scriptureInitialization ?? initializeScripture())
}
