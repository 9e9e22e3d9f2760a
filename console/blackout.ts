// Alt+B takes everything off the screens at once, and brings it back.

import type { LiveState } from '../common/frames/live-state.ts'
import { isAltShortcut } from '../common/ui-actions/shortcut-keys.ts'
import { sendFrame } from '../output/delivery.ts'
import { sendPreview } from './push.ts'
import { projectionInProgress, shell } from './shell-state.ts'

let covered: LiveState | undefined

async function toggleBlackout(): Promise<void> {
  const { live } = shell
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
