// What the media library is given.

import { $, renderIcon } from '../../common/ui-actions.ts'
import { createMediaWorkspace } from '../../media/media.ts'
import { screens } from '../../output/screens.ts'
import { controlVideo } from '../modes/media.ts'
import { setMode } from '../modes.ts'
import { shell } from '../shell-state.ts'

export function createMedia(): void {
  shell.mediaWorkspace = createMediaWorkspace({
    renderIcon,
    videoCommand: controlVideo,
    preview: $('#preview'),
    screens,
    openAudio() {
      setMode('media')
      shell.mediaWorkspace?.focusAudio()
    },
  })
}
