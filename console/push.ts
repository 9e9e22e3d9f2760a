// The push button: delivers what the preview of the current mode shows.

import { deliveredMs, saveLater } from '../common/storage.ts'
import { $ } from '../common/ui-actions.ts'
import { sendFrame } from '../output/delivery.ts'
import { outputState } from '../output/state.ts'
import { sermonLabel } from '../scripture/frame-label.ts'
import { modes } from './modes/index.ts'
import { scripturePreviewState } from './modes/scripture.ts'
import { prepared, sendPreview } from './push-outcome.ts'
import { rememberRecent } from './recent.ts'
import { shell } from './shell-state.ts'

export async function push(): Promise<void> {
  if ($<HTMLButtonElement>('#push').disabled) return
  const mode = modes[shell.mode]
  const frame = mode.frame()
  if (!frame) return
  const deliver = () =>
    sendFrame(frame, () => {
      mode.onAir?.(frame)
      const { live } = outputState
      if (live) saveLater(() => rememberRecent(live), deliveredMs)
    })
  const send = async () => {
    // Without a wait in between: a second push in the same turn must find the screens taken.
    if (mode.prepare) await prepared(mode.prepare(frame))
    return deliver()
  }
  await sendPreview(send, () => mode.delivered?.(frame))
}

/** Hands the previewed passage to the assistant, which shows it for a while over the frame on air. */
export function pushTemporary(): void {
  const button = $<HTMLButtonElement>('#scripture-push-temporary')
  if (shell.mode !== 'bible' || button.hidden || button.disabled) return
  const state = scripturePreviewState()
  void shell.liveAssistant?.projectScripture({ kind: 'scripture', title: sermonLabel(state), state })
}
