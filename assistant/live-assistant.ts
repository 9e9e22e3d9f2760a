// The playback assistant: the ordered cues of a whole service.

import type { HymnFrame } from '../common/frames/hymn.ts'
import type { LiveState } from '../common/frames/live-state.ts'
import type { CountdownTask } from '../common/frames/media.ts'
import type { PresentationState } from '../common/frames/presentation.ts'
import type { ScriptureFrame } from '../common/frames/scripture.ts'
import { t } from '../common/i18n.ts'
import type { Screens } from '../common/screens.ts'
import type { StorageTransaction } from '../common/storage.ts'
import { element } from '../common/ui-actions.ts'
import type { QuickAction, QuickFlow } from '../editor/surroundings.ts'
import type { HymnCue } from '../hymns/hymns.ts'

export interface OutputReadiness {
  screens: string
  onAir: boolean
  /** Problems that stand in the way of the service. */
  blocking: number
  testing: boolean
  canTest: boolean
}

/** What a check reads of an assistant's cue. */
export type ReadinessItem =
  | { kind: 'presentation'; state: PresentationState }
  | { kind: 'scripture'; state: ScriptureFrame }
  | { kind: 'hymn'; title: string; state: HymnFrame }
  | { kind: 'video' | 'audio'; mediaId: string; file?: Blob }
  | { kind: 'quick-page'; state: { imageId?: string }; file?: Blob }
  | { kind: 'countdown'; task: CountdownTask }

export interface AssistantAdapter {
  screens: Screens
  /** The live frame, when at least one screen shows it. */
  onAir(): LiveState | undefined
  showsContent(): boolean
  isFullyConfirmed(state: LiveState): boolean
  /** The check of the output before a service, and its test picture. */
  inspect(options?: { refreshScreens?: boolean }): Promise<OutputReadiness>
  test(): Promise<string>
  stopTest(): Promise<void>
  chooseDisplay(opener?: Element | null): Promise<void>
  /** Changes whenever the output is set up in another way. */
  revision(): string
  /** Where the assistant builds its section before the drawer takes it. */
  container: HTMLElement
  /** Fails with the reason why a cue's material can't be shown on this machine. */
  checkItem(item: ReadinessItem, signal: AbortSignal, options?: { download?: boolean }): Promise<void>
  checkScorePages(
    song: Pick<HymnFrame, 'format' | 'sections' | 'title'>,
    signal: AbortSignal,
    options?: { localOnly?: boolean },
  ): Promise<void>
  pushPreview(): void
  /** Leads to the console's own search for passages. */
  searchPassages(): void
}

export interface LiveAssistant {
  readonly returnPanel: HTMLElement
  readonly audioDock: HTMLElement
  sync(force?: boolean): void
  end(): void
  prepareDocument(state: PresentationState): Promise<void>
  /** True when the assistant's own cue list takes the step. */
  advanceDocument(state: PresentationState, direction: 1 | -1, options?: { fromOutput?: boolean }): boolean
  projectScripture(cue: { kind: 'scripture'; title: string; state: ScriptureFrame }): void
  projectScripturePreview(): void
  stopAssistantVideo(): void
  closeFlowWorkspace(restoreFocus?: boolean): void
  addHymn(cue: HymnCue, destination: unknown): Promise<void>
  /** The operator has opened the document; without one only what it is asked about may have changed. */
  context(deck?: PresentationState): void
  /** The service holds pages of an older version of the document. */
  hasFlowUpdate(document: Pick<PresentationState, 'deckId' | 'revision'>): boolean
  /** `writeAssets` stores the page's own document together with what the action changes. */
  applyQuickSlide(
    action: QuickAction,
    cue: { kind: 'presentation'; title: string; state: PresentationState },
    writeAssets: (access: StorageTransaction) => void | Promise<void>,
    flow?: QuickFlow,
  ): Promise<boolean>
  openScripture(): void
  moveStep(direction: 1 | -1): void
}

async function refuse(): Promise<never> {
  throw new Error(t('播放助手将在后续版本提供。'))
}

export function setupLiveAssistant(adapter: AssistantAdapter): LiveAssistant {
  const section = element('details')
  section.id = 'live-assistant'
  section.name = 'workbench-section'
  section.open = true
  const summary = element('summary')
  summary.append(element('h3', '', t('播放助手')))
  section.append(summary, element('p', 'empty-text', t('播放助手将在后续版本提供。')))
  adapter.container.prepend(section)
  return {
    returnPanel: document.createElement('div'),
    audioDock: document.createElement('div'),
    sync() {},
    end() {},
    prepareDocument: async () => {},
    advanceDocument: () => false,
    // Without cues there is nothing to come back to, so the passage is pushed like any other.
    projectScripture: adapter.pushPreview,
    projectScripturePreview() {},
    stopAssistantVideo() {},
    closeFlowWorkspace() {},
    addHymn: refuse,
    context() {},
    hasFlowUpdate: () => false,
    applyQuickSlide: refuse,
    openScripture: adapter.searchPassages,
    moveStep() {},
  }
}
