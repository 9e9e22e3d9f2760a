// The calls between the areas of the console. An area imports the pure modules of the others, but acts
// on them only through this record: `console/app` fills it in at start-up, and until then every
// operation does nothing, so that a part which runs early can already call it.
import type { Frame, FrameContent, LiveState } from '../common/frames/live-state.ts'
import type { ScriptureFrame, Verse, VerseRange } from '../common/frames/scripture.ts'
import type { RecentEntry } from './recent/entries.ts'
import type { ConsoleMode, DeliveryResult } from './shell-state.ts'

export interface ChooseOptions {
  /** Show the first verse's book and chapter. */
  navigate?: boolean
  scroll?: boolean
  previewQueue?: VerseRange[]
  remember?: boolean
}

export interface ConsoleOperations {
  // The console's frame.
  setMode(next: ConsoleMode): void
  setMonitorCollapsed(collapsed: boolean, options?: { preview?: boolean; remember?: boolean }): void
  showLiveWorkbench(): void
  syncWorkbenchPlacement(): void
  syncBoothLayout(visible: boolean, previousCollapsed?: boolean): void
  syncConsoleNavigation(): void
  clearSearch(): void
  renderQueue(): void
  renderRecent(): void
  recentEntries(): RecentEntry[]
  rememberRecent(state: Frame, cleared?: boolean): boolean
  /** A document was removed from the library. */
  forgetRecentDocument(deckId: string): void
  saveSameScreenDraft(ranges: VerseRange[]): void
  saveDraftQueue(ranges: VerseRange[]): void

  // Live output.
  publish(state: Frame, options?: { recordScene?: boolean }): boolean
  sendFrame(state: Frame, onPublished?: () => void): Promise<DeliveryResult>
  renderPreview(options?: { retryScore?: boolean }): void
  updatePreview(queue?: VerseRange[]): void
  renderLiveStatus(): void
  updatePushAvailability(): void
  matchesLive(): boolean
  showLiveSelection(options?: { restoreQueue?: boolean }): Promise<boolean>
  push(): void
  /** Empties the outcome line under the push button and forgets its retry. */
  setPreviewDeliveryFeedback(): void
  scripturePreviewState(): ScriptureFrame | undefined
  /** The transport of the media workspace: on air it moves the screens, else only the preview. */
  controlVideo(action: 'seek' | 'toggle' | 'loop', value?: number | boolean): void
  showOutputWindows(): Promise<void>
  openDisplaySettings(opener?: HTMLElement): Promise<void>

  // Scripture.
  /** Waits until the page's edition is installed. A failure is shown in the panes, never thrown. */
  initializeScripture(): Promise<void>
  choose(first: Verse, last: Verse, options?: ChooseOptions): void
  renderLibrary(): void
  /** `scroll` brings the first chosen verse to the top of the chapter. */
  renderReading(options?: { scroll?: boolean }): void
  renderSearch(): void
  restoreScriptureSelection(): boolean
  openInitialScripture(): void
  renderSermonShortcuts(): void
  /** The live frame leaves the theme passage: it keeps the scroll position that the screens had. */
  keepSermonScroll(live: LiveState, next: FrameContent): void
  scriptureComparisonFor(
    groups: Verse[][],
    state?: ScriptureFrame,
  ): Pick<ScriptureFrame, 'scriptureTranslations' | 'scriptureComparisonLayout'>
  /** The passage with its verses, whichever edition it is of. Fails when they cannot be found. */
  resolveScriptureSnapshot(state: ScriptureFrame, options?: { signal?: AbortSignal }): Promise<ScriptureFrame>
  scriptureDisplay(): Pick<ScriptureFrame, 'scriptureStyle' | 'scriptureVerseLayout'>
}

export const operations: ConsoleOperations = {
  setMode() {},
  setMonitorCollapsed() {},
  showLiveWorkbench() {},
  syncWorkbenchPlacement() {},
  syncBoothLayout() {},
  syncConsoleNavigation() {},
  clearSearch() {},
  renderQueue() {},
  renderRecent() {},
  recentEntries: () => [],
  rememberRecent: () => false,
  forgetRecentDocument() {},
  saveSameScreenDraft() {},
  saveDraftQueue() {},
  publish: () => false,
  sendFrame: () => Promise.reject(new Error('投影操作正在进行，请稍候。')),
  renderPreview() {},
  updatePreview() {},
  renderLiveStatus() {},
  updatePushAvailability() {},
  matchesLive: () => false,
  showLiveSelection: async () => false,
  push() {},
  setPreviewDeliveryFeedback() {},
  scripturePreviewState: () => undefined,
  controlVideo() {},
  showOutputWindows: async () => {},
  openDisplaySettings: async () => {},
  initializeScripture: async () => {},
  choose() {},
  renderLibrary() {},
  renderReading() {},
  renderSearch() {},
  restoreScriptureSelection: () => false,
  openInitialScripture() {},
  renderSermonShortcuts() {},
  keepSermonScroll() {},
  scriptureComparisonFor: () => ({}),
  resolveScriptureSnapshot: () => Promise.reject(new Error('经文无法定位，请重新加入流程。')),
  scriptureDisplay: () => ({}),
}
