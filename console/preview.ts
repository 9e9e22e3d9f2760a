// The preview pane: what the push would put on the screens in the current mode, or what they show.

import { drawn, whenChanged } from '../common/signals.ts'
import { $, writeHidden } from '../common/ui-actions.ts'
import { setupCountdowns } from './modes/countdown.ts'
import { writeCaption } from './modes/headings.ts'
import { hymnStatus } from './modes/hymns.ts'
import { modes } from './modes/index.ts'
import { setupMedia } from './modes/media.ts'
import { renderPreviewStatus, renderPush } from './preview/status.ts'
import { renderScrollNavigation, renderZoom } from './preview/text-controls.ts'
import { renderPlayerArea, renderTextActions } from './preview/tools.ts'
import { shell } from './shell-state.ts'

/** From now on the preview follows the mode, what is chosen in it, and the screens. */
export function setupPreview(): void {
  const stage = $('#preview')
  let { mode } = shell
  whenChanged(
    () => shell.mode,
    next => {
      modes[mode].release?.(stage)
      mode = next
    },
  )
  setupMedia()
  setupCountdowns()
  drawn(renderTextActions)
  drawn(renderPlayerArea)
  drawn(() => modes[shell.mode].draw(stage))
  drawn(() => {
    writeCaption(modes[shell.mode].caption())
    modes[shell.mode].writeLines?.()
  })
  drawn(() => writeHidden($('#retry-score'), shell.mode !== 'hymns' || hymnStatus() !== 'failed'))
  drawn(renderZoom)
  drawn(renderScrollNavigation)
  drawn(renderPush)
  drawn(renderPreviewStatus)
}
