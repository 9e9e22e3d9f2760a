// Delivers what the preview of the current mode shows. What the push button says, and when it rests, is in
// preview/status.ts.

import { drawNow } from '../common/signals.ts'
import { $, focusFirst, isFocusLost, pressesByMouse, pressWhenFree } from '../common/ui-actions.ts'
import { outputBusy } from '../output/state.ts'
import { hasMoreText } from '../output/text-turns.ts'
import { openTypedPassage } from '../scripture/console.ts'
import { sermonLabel } from '../stage/stage.ts'
import { modes } from './modes/index.ts'
import { scripturePreviewState } from './modes/scripture.ts'
import { canPush, matchesLive, previewReady } from './preview/status.ts'
import { project } from './project.ts'
import { sendPreview } from './push-outcome.ts'
import { shell } from './shell-state.ts'

/** From the button that has sent a text with more below to the one that shows it, whichever of them is in sight. */
function focusMoreText(sender: Element): void {
  if (!hasMoreText(1) || !(document.activeElement === sender || isFocusLost())) return
  drawNow()
  focusFirst($('#assistant-next'), $('#assistant-more-below'))
}

async function send(asked: boolean, isByMouse: boolean): Promise<void> {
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
  if (isByMouse) focusMoreText($('#push'))
}

/** While another delivery holds the screens it waits, and then sends what the preview shows by that time. */
export function push(): void {
  if (shell.mode === 'bible' && !openTypedPassage()) return
  if (!previewReady()) return
  // The button may come to say more while the press waits.
  const asked = modes[shell.mode].replacesList?.() ?? false
  const isByMouse = pressesByMouse()
  pressWhenFree(outputBusy, hasWaited => {
    if (!hasWaited || !matchesLive()) void send(asked, isByMouse)
  })
}

/** Hands the previewed passage to the assistant, which shows it for a while over the live frame. */
export async function pushTemporary(): Promise<void> {
  const button = $<HTMLButtonElement>('#scripture-push-temporary')
  if (shell.mode !== 'bible' || button.hidden || button.disabled) return
  if (!openTypedPassage()) return
  const state = scripturePreviewState()
  const isByMouse = pressesByMouse()
  await shell.liveAssistant?.projectScripture({ kind: 'scripture', title: sermonLabel(state), state })
  if (isByMouse) focusMoreText(button)
}
