// What moves on by itself in the console, and the changes that other windows make to the stored live state.

import { liveKey } from '../common/storage.ts'
import { $ } from '../common/ui-actions.ts'
import { changeLive, storedLive, undoStaleWrite } from '../output/live-store.ts'
import { screens } from '../output/screens.ts'
import { updateShown } from '../output/shown.ts'
import { outputState } from '../output/state.ts'
import { modes } from './modes/index.ts'
import { showLiveSelection } from './preview/follow.ts'
import { matchesLive } from './preview.ts'
import { shell } from './shell-state.ts'

const tickMs = 1000

export function startHeartbeat(): void {
  setInterval(() => modes[shell.mode].tick?.($('#preview')), tickMs)
}

/** Another window changed the origin's storage; without a key it cleared all of it. */
export async function followLiveStorage({ key }: Pick<StorageEvent, 'key'>): Promise<void> {
  if (key !== null && key !== liveKey) return
  const stored = storedLive()
  if (undoStaleWrite(stored)) return
  if (stored && stored.frameId === screens.sent()?.frameId) {
    // A scroll keeps its frame: the preview moves, and the workspace stays where the operator has it.
    changeLive(stored)
    return
  }
  const wasShown = matchesLive()
  outputState.sent = stored
  updateShown()
  if (wasShown) await showLiveSelection().catch(() => {})
}
