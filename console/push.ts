// Delivers what the preview of the current mode shows. What the push button says, and when it rests, is in
// preview/status.ts.

import { $ } from '../common/ui-actions.ts'
import { withAppliedEditions } from '../scripture/console.ts'
import { sermonLabel } from '../stage/stage.ts'
import { modes } from './modes/index.ts'
import { scripturePreviewState } from './modes/scripture.ts'
import { canPush } from './preview/status.ts'
import { project } from './project.ts'
import { sendPreview } from './push-outcome.ts'
import { shell } from './shell-state.ts'

export async function push(): Promise<void> {
  if (!canPush()) return
  const mode = modes[shell.mode]
  const frame = mode.frame()
  if (!frame) return
  await sendPreview(() =>
    project(mode.prepare?.(frame) ?? frame, {
      onAir: () => mode.onAir?.(frame),
      delivered: () => mode.delivered?.(frame),
    }),
  )
}

/** Hands the previewed passage to the assistant, which shows it for a while over the live frame. */
export async function pushTemporary(): Promise<void> {
  const button = $<HTMLButtonElement>('#scripture-push-temporary')
  if (shell.mode !== 'bible' || button.hidden || button.disabled) return
  const passage = scripturePreviewState()
  const state = (await withAppliedEditions(passage)) ?? passage
  await shell.liveAssistant?.projectScripture({ kind: 'scripture', title: sermonLabel(state), state })
}
