// The preview pane: what the push would put on the screens in the current mode, or the live frame itself.

import { $, writeHidden } from '../common/ui-actions.ts'
import { panelState } from '../scripture/panel-state.ts'
import { renderQueue } from '../scripture/passage-queue.ts'
import { renderLiveStatus } from './live-status.ts'
import { modes } from './modes/index.ts'
import { updatePushAvailability } from './preview/status.ts'
import { renderScrollNavigation, renderZoom } from './preview/text-controls.ts'
import { renderPlayerArea, renderTextActions } from './preview/tools.ts'
import { type ConsoleMode, consoleModes, shell } from './shell-state.ts'

/** Draws the preview for the current mode. `retryScore` reads a score again that could not be shown. */
export function renderPreview({ retryScore = false } = {}): void {
  const stage = $('#preview')
  shell.hymnLive?.sync()
  renderTextActions()
  if (panelState.selection) renderQueue()
  for (const mode of consoleModes) if (mode !== shell.mode) modes[mode].release?.(stage)
  renderPlayerArea()
  modes[shell.mode].draw(stage, retryScore)
  writeHidden($('#retry-score'), shell.mode !== 'hymns' || shell.preview.hymnStatus !== 'failed')
  renderZoom()
  renderScrollNavigation()
  updatePushAvailability()
  renderLiveStatus()
}

/** A workspace that reports a change moves the preview only while its own mode is shown. */
export function renderPreviewOf(mode: ConsoleMode): void {
  if (shell.mode === mode) renderPreview()
}
