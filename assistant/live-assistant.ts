// The playback assistant: the ordered cues of a whole service.

import type { HymnFrame } from '../common/frames/hymn.ts'
import type { PresentationState } from '../common/frames/presentation.ts'
import type { ScriptureFrame } from '../common/frames/scripture.ts'
import { t } from '../common/i18n.ts'
import { element } from '../common/ui-actions.ts'
import type { assistantOutput } from '../console/output-controls.ts'
import type { checkReadinessItem, checkScorePages } from '../console/readiness.ts'

export type AssistantAdapter = typeof assistantOutput & {
  /** Where the assistant builds its section before the drawer takes it. */
  container: HTMLElement
  /** Fails with the reason why a cue's material can't be shown on this machine. */
  checkItem: typeof checkReadinessItem
  checkScorePages: typeof checkScorePages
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
  addHymn(cue: { kind: 'hymn'; title: string; state: HymnFrame }, destination: unknown): Promise<void>
  openScripture(): void
  moveStep(direction: 1 | -1): void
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
    addHymn: async () => {
      throw new Error('请先打开要加入流程的文档。')
    },
    openScripture: adapter.searchPassages,
    moveStep() {},
  }
}
