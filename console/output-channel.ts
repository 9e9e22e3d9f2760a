// What moves on by itself in the console, and the changes that other windows make to the stored live state.

import { liveKey } from '../common/storage.ts'
import { $ } from '../common/ui-actions.ts'
import { changeLive, storedLive, undoStaleWrite } from '../output/live-store.ts'
import { screens } from '../output/screens.ts'
import { updateShown } from '../output/shown.ts'
import { outputState } from '../output/state.ts'
import { renderConnection } from './live-status.ts'
import { modes } from './modes/index.ts'
import { syncVideoPreview } from './modes/media.ts'
import { showLiveSelection } from './preview/follow.ts'
import { matchesLive } from './preview/status.ts'
import { renderPreview } from './preview.ts'
import { shell } from './shell-state.ts'

const tickMs = 1000
const redrawPauseMs = 16

export function startHeartbeat(): void {
  setInterval(() => {
    renderConnection()
    syncVideoPreview()
    modes[shell.mode].tick?.($('#preview'))
  }, tickMs)
}

let awaitsRedraw = false

/** Somebody who scrolls on a screen writes with every frame; the preview follows once for several writes. */
function redrawSoon(): void {
  if (awaitsRedraw) return
  awaitsRedraw = true
  setTimeout(() => {
    awaitsRedraw = false
    renderPreview()
  }, redrawPauseMs)
}

/** Another window changed the origin's storage; without a key it cleared all of it. */
export async function followLiveStorage({ key }: Pick<StorageEvent, 'key'>): Promise<void> {
  if (key !== null && key !== liveKey) return
  const stored = storedLive()
  if (undoStaleWrite(stored)) return
  if (stored && stored.frameId === screens.sent()?.frameId) {
    // A scroll keeps its frame: the preview moves, and the workspace stays where the operator has it.
    changeLive(stored)
    redrawSoon()
    return
  }
  const wasShown = matchesLive()
  outputState.live = stored
  updateShown()
  if (!wasShown || !(await showLiveSelection().catch(() => false))) renderPreview()
}
