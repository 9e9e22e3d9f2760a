// What follows the screens and the modes: the preview, the output status and the booth of a running session.

import { whenChanged } from '../common/signals.ts'
import { outputState } from '../output/state.ts'
import { setupLiveStatus } from './live-status.ts'
import { setupPreview } from './preview.ts'
import { shell } from './shell-state.ts'

/** The slides mode shows its booth as long as a session runs. */
function followSession(isActive: boolean): void {
  const { presentation, mode } = shell
  if (outputState.sceneRecovered) {
    if (mode === 'presentation') void presentation?.enter()
    return
  }
  presentation?.resetScene()
  if (!isActive) presentation?.leave()
}

export function followScreens(): void {
  setupPreview()
  setupLiveStatus()
  whenChanged(() => outputState.sceneActive, followSession)
}
