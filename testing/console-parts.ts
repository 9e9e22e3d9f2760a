// Reaches into the running console: its screens and its state, for what the operator's own controls don't do or tell.
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import type { Page } from 'playwright-core'
import type { drawNow } from '../common/signals.ts'
import type { shell } from '../console/shell-state.ts'
import type { previewCue } from '../console/workspaces/assistant/cue-preview.ts'
import type { playCue } from '../console/workspaces/assistant/play.ts'
import type { captureLive, restoreFrame } from '../console/workspaces/assistant/return-frame.ts'
import type { screens } from '../output/screens.ts'
import type { outputState } from '../output/state.ts'
import type { panelState } from '../scripture/panel-state.ts'

export interface ConsoleParts {
  outputState: typeof outputState
  panelState: typeof panelState
  drawNow: typeof drawNow
  screens: typeof screens
  shell: typeof shell
  playCue: typeof playCue
  previewCue: typeof previewCue
  restoreFrame: typeof restoreFrame
  captureLive: typeof captureLive
}

/** Loads the console again with its parts as the global `parts`, and waits until it has started. */
export async function exposeConsole(page: Page): Promise<void> {
  const code = readFileSync(resolve(import.meta.dirname, '../build/app/app.js'), 'utf8')
  await page.route('**/app.js', route =>
    route.fulfill({
      contentType: 'text/javascript; charset=utf-8',
      body: `${code}\nwindow.parts = { outputState, panelState, drawNow, screens, shell, playCue, previewCue, restoreFrame, captureLive }\n`,
    }),
  )
  await page.reload()
  await page.waitForFunction('window.parts')
}
