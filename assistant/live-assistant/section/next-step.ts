// What the step buttons say about the step that they would take.

import type { Cue } from '../../../common/flow-records.ts'
import { t } from '../../../common/i18n.ts'
import { presentationStep } from '../../../slides/sermon-outline.ts'
import { isBackground } from '../list/cues.ts'
import type { Position } from '../list/targets.ts'

export interface StepTexts {
  /** On the button. */
  label: string
  /** Beside "next". */
  target: string
  /** The whole sentence. */
  hint: string
}

/** The target is the position's own cue when its page has lines left. */
const isWithinPage = (target: Cue, { lastPlayed }: Position): boolean => target.id === lastPlayed

/** The text on the screens is longer than they are. */
export function moreBelow(): StepTexts {
  const text = t('下方还有内容 ↓')
  return { label: t('显示下一步'), target: text, hint: text }
}

export function nextStep(target: Cue | undefined, position: Position): StepTexts {
  if (!target) {
    const text = position.items.length ? t('流程已结束') : t('暂无下一项')
    return { label: t('现场下一步'), target: text, hint: text }
  }
  const { title } = target
  if (isWithinPage(target, position) && target.kind === 'presentation') {
    const text = t('显示本页第 {0} 步', [presentationStep(target.state).step])
    return { label: t('显示下一步'), target: text, hint: text }
  }
  if (isBackground(target)) return { label: t('播放下一项'), target: title, hint: t('播放 {0}', [title]) }
  return { label: t('上屏下一项'), target: title, hint: t('上屏 {0}', [title]) }
}

export function previousHint(target: Cue | undefined, position: Position): string {
  if (!target) return t('现场上一步')
  return isWithinPage(target, position) ? t('收回上一项') : `${t('现场上一步')} · ${target.title}`
}
