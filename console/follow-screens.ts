// What follows the screens and the modes: the preview, the output status and the booth of a running session.

import { whenChanged } from '../common/signals.ts'
import { screens } from '../output/screens.ts'
import { outputState } from '../output/state.ts'
import { setupLiveStatus } from './live-status.ts'
import { setupPreview } from './preview.ts'
import { shell } from './shell-state.ts'
import { openSong } from './workspaces/assistant/return-frame.ts'

/** After a reload the workspaces go on where the screens are. */
function recoverWorkspaces(): void {
  const { presentation, hymnWorkspace, mode } = shell
  if (mode === 'presentation') void presentation?.enter()
  const shown = screens.shown()
  if (shown?.kind === 'hymn' && hymnWorkspace?.current()?.songId === shown.songId) void openSong()
}

/** The slides mode shows its booth as long as a session runs. */
function followSession(isActive: boolean): void {
  if (outputState.sceneRecovered) {
    recoverWorkspaces()
    return
  }
  shell.presentation?.resetScene()
  if (!isActive) shell.presentation?.leave()
}

export function followScreens(): void {
  setupPreview()
  setupLiveStatus()
  whenChanged(() => outputState.sceneActive, followSession)
}
