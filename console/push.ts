// Delivers what the preview of the current mode shows. What the push button says, and when it rests, is in
// preview/status.ts.

import { $, pressWhenFree } from '../common/ui-actions.ts'
import { outputBusy } from '../output/state.ts'
import { openTypedPassage } from '../scripture/console.ts'
import { sermonLabel } from '../stage/stage.ts'
import { modes } from './modes/index.ts'
import { scripturePreviewState } from './modes/scripture.ts'
import { canPush, matchesLive, previewReady } from './preview/status.ts'
import { project } from './project.ts'
import { sendPreview } from './push-outcome.ts'
import { shell } from './shell-state.ts'

async function send(asked: boolean): Promise<void> {
  if (!canPush()) return
  const mode = modes[shell.mode]
  const frame = mode.frame()
  if (!frame) return
  await sendPreview(() =>
    project(mode.prepare?.(frame, asked) ?? frame, {
      onAir: () => mode.onAir?.(frame),
      delivered: () => mode.delivered?.(frame),
    }),
  )
}

/** While another delivery holds the screens it waits, and then sends what the preview shows by that time. */
export function push(): void {
  if (shell.mode === 'bible' && !openTypedPassage()) return
  if (!previewReady()) return
  // The button may come to say more while the press waits.
  const asked = modes[shell.mode].replacesList?.() ?? false
  pressWhenFree(outputBusy, hasWaited => {
    if (!hasWaited || !matchesLive()) void send(asked)
  })
}

/** Hands the previewed passage to the assistant, which shows it for a while over the live frame. */
export function pushTemporary(): void {
  const button = $<HTMLButtonElement>('#scripture-push-temporary')
  if (shell.mode !== 'bible' || button.hidden || button.disabled) return
  if (!openTypedPassage()) return
  const state = scripturePreviewState()
  void shell.liveAssistant?.projectScripture({ kind: 'scripture', title: sermonLabel(state), state })
}
