// Nothing to be seen: the operator has darkened the screens, or nothing was sent yet.

import type { BlackFrame } from '../../common/frames/live-state.ts'
import { t } from '../../common/i18n.ts'
import { renderStage } from '../scripture.ts'
import type { FrameKind } from './kind.ts'

export const black: FrameKind<BlackFrame> = {
  draw(stage) {
    renderStage(stage, undefined, { black: true })
    return true
  },
  label: () => t('黑屏'),
  words: () => ({ title: t('大屏待播'), text: '', next: '' }),
}
