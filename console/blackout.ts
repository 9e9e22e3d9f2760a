// Alt+B takes everything off the screens at once, and brings it back.

import type { LiveState } from '../common/frames/live-state.ts'
import { isAltShortcut } from '../common/ui-actions/shortcut-keys.ts'
import { sendFrame } from '../output/delivery.ts'
import { outputState, projectionInProgress } from '../output/state.ts'
import { sendPreview } from './push-outcome.ts'

let covered: LiveState | undefined

async function toggleBlackout(): Promise<void> {
  const { live } = outputState
  if (!live || !projectionInProgress()) return
  if (live.kind !== 'black') {
    covered = live
    return sendPreview(() => sendFrame({ kind: 'black' }))
  }
  const frame = covered
  if (frame) await sendPreview(() => sendFrame(frame))
}

export function setupBlackout(): void {
  window.addEventListener('keydown', event => {
    if (!isAltShortcut(event, 'b')) return
    event.preventDefault()
    void toggleBlackout()
  })
}
