// Reaches into the running console: its screens and its state, for what the operator's own controls don't do or tell.
import type { Page } from 'playwright-core'
import type { drawNow } from '../common/signals.ts'
import type { consoleState } from '../console/state.ts'
import type { previewCue } from '../console/workspaces/assistant/cue-preview.ts'
import type { playCue } from '../console/workspaces/assistant/play.ts'
import type { captureLive, restoreFrame } from '../console/workspaces/assistant/return-frame.ts'
import type { screens } from '../output/screens.ts'
import type { outputState } from '../output/state.ts'
import type { panelState } from '../scripture/panel-state.ts'
import type { Program } from './program.ts'

export interface ConsoleParts {
  outputState: typeof outputState
  panelState: typeof panelState
  drawNow: typeof drawNow
  screens: typeof screens
  consoleState: typeof consoleState
  playCue: typeof playCue
  previewCue: typeof previewCue
  restoreFrame: typeof restoreFrame
  captureLive: typeof captureLive
}

/** The console of a program that was started with its parts `exposed`, once it has started. Pages have them as `parts`. */
export async function openExposed(program: Program): Promise<Page> {
  const page = await program.console()
  await page.waitForFunction('window.parts')
  return page
}

/** In a window as wide as this the workbench stands beside the content, and both can be reached. */
export async function dockWorkbench(program: Program): Promise<void> {
  const page = await program.console()
  await program.act('move', 'hanxing://app/', { width: 1600 })
  await page.waitForFunction('innerWidth === 1600')
  await page.waitForSelector('#workbench-toggle:enabled')
  if (!(await page.isVisible('#monitor-close'))) await page.click('#workbench-toggle')
}
