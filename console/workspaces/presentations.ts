// What the document library and the slide booth are given, and through them the slide editor.

import { publish, sendFrame } from '../../output/delivery.ts'
import { frameReceiptCount, intendedTargets } from '../../output/receipts.ts'
import { screens } from '../../output/screens.ts'
import { isProjectorOpen, outputState } from '../../output/state.ts'
import { createPresentationControls } from '../../presentations/console.ts'
import { renderPreviewOf } from '../preview.ts'
import { forgetRecentDocument } from '../recent.ts'
import { shell } from '../shell-state.ts'
import { syncBoothLayout } from '../workbench.ts'

export function createPresentations(): void {
  shell.presentation = createPresentationControls({
    screens,
    change: () => renderPreviewOf('presentation'),
    lastProjection() {
      const { live } = outputState
      return live?.kind === 'presentation' ? live : undefined
    },
    isOnAir(deckId) {
      const { live } = outputState
      return live?.kind === 'presentation' && live.deckId === deckId && isProjectorOpen()
    },
    removed: forgetRecentDocument,
    onBoothVisibility: visible => syncBoothLayout(visible),
    onOpenDocument: state => shell.liveAssistant?.context(state),
    advanceDocument: (state, direction) => shell.liveAssistant?.advanceDocument(state, direction) ?? false,
    hasFlowUpdate: state => shell.liveAssistant?.hasFlowUpdate(state) ?? false,
    async sendLive(state) {
      await shell.liveAssistant?.prepareDocument(state)
      return sendFrame(state)
    },
    controlMedia(state, media) {
      const { live } = outputState
      if (live?.frameId === state.frameId) publish({ ...live, ...media })
    },
    outputReady: () => frameReceiptCount(outputState.live?.frameId, intendedTargets()) > 0,
    isActive: () => shell.mode === 'presentation',
    sessionActive: () => outputState.sceneActive,
    getScenePpt: () => outputState.sceneRecord.ppt ?? undefined,
  })
}
