// Whether the preview shows what is live and can be pushed, and what tells the operator so.

import { t } from '../../common/i18n.ts'
import { $, writeHidden, writeText } from '../../common/ui-actions.ts'
import { screens } from '../../output/screens.ts'
import { outputBusy, outputState } from '../../output/state.ts'
import { previewedFormat } from '../modes/hymns.ts'
import { modes } from '../modes/index.ts'
import { shell } from '../shell-state.ts'

/** Whether the current mode's preview shows what the service is at. */
export const matchesLive = (): boolean => modes[shell.mode].isLive()

/** Whether the current mode's preview can be pushed. */
const previewReady = (): boolean => modes[shell.mode].isReady()

export const canPush = (): boolean => !outputBusy() && previewReady() && outputState.desktopState.targetIds.length > 0

export function renderPush(): void {
  const push = $<HTMLButtonElement>('#push')
  const mode = modes[shell.mode]
  const isUsable = canPush()
  push.disabled = !isUsable
  writeText(push, t(mode.pushLabel))
  const caption = mode.caption()
  push.title = isUsable ? t('{0}（{1}）', [caption, 'Alt + Enter']) : caption
  const temporary = $<HTMLButtonElement>('#scripture-push-temporary')
  writeHidden(temporary, shell.mode !== 'bible' || !outputState.sceneActive)
  temporary.disabled = !isUsable
}

/** Tells the preview from the screens: the frame round the picture, the heading's icon, the tag and the push button. */
export function renderPreviewStatus(): void {
  const isSeen = matchesLive() && screens.shown() !== undefined
  const pane = $('#console-projection')
  pane.toggleAttribute('data-live', isSeen)
  $('#preview-frame').dataset.state = isSeen ? 'live' : 'ready'
  const format = shell.mode === 'hymns' && previewedFormat()
  const badge = $('#preview-status')
  writeText(badge, previewReady() && !isSeen ? [t('待上屏'), format].filter(Boolean).join(' · ') : '')
  writeHidden(badge, !badge.textContent)
}
