// What the step buttons say about the step that they would take.

import type { Cue } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { presentationStep } from '../../slides/sermon-outline.ts'
import { given } from '../given.ts'
import { isBackground, type PageCue } from '../list/cues.ts'
import type { Position } from '../list/targets.ts'

export interface StepTexts {
  /** On the button. */
  label: string
  /** Beside "next". */
  target: string
  /** The whole sentence. */
  hint: string
  /** It stays with what was shown last. */
  isWithin?: true
}

/** The target is the position's own cue while its page has lines left. */
const isWithin = (target: Cue, { lastPlayed }: Position): target is PageCue => target.id === lastPlayed

export function nextStep(target: Cue | undefined, position: Position): StepTexts {
  const lost = given.lostScreens()
  if (lost) return { label: t('现场下一步'), target: lost, hint: lost }
  if (!target) {
    const text = position.items.length ? t('流程已结束') : t('暂无下一项')
    return { label: t('现场下一步'), target: text, hint: text }
  }
  const { title } = target
  if (isWithin(target, position)) {
    const text = t('显示本页第 {0} 步', [presentationStep(target.state).step])
    return { label: t('显示下一步'), target: text, hint: text, isWithin: true }
  }
  if (isBackground(target)) return { label: t('播放下一项'), target: title, hint: t('播放 {0}', [title]) }
  return { label: t('上屏下一项'), target: title, hint: t('上屏 {0}', [title]) }
}

export function previousHint(target: Cue | undefined, position: Position): string {
  if (!target) return t('现场上一步')
  return isWithin(target, position) ? t('收回上一项') : `${t('现场上一步')} · ${target.title}`
}
