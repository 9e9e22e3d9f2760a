// The way back from what was shown for a moment.

import { t } from '../../common/i18n.ts'
import { change } from '../../common/signals.ts'
import { deliveryMessage, Overtaken } from '../../common/ui-actions.ts'
import { reportShown, whilePlaying } from '../busy.ts'
import { given } from '../given.ts'
import { switchTab } from '../list/choice.ts'
import { noteAgain } from '../list/in-use.ts'
import { failureReason } from '../named-failure.ts'
import { state } from '../state.ts'
import { isComplete } from './follow.ts'

async function restore(resumeMedia: boolean): Promise<void> {
  const { returnState } = state
  if (!returnState) return
  const result = await given.restore(returnState.original, { resumeMedia })
  const sent = given.screens.sent()
  state.observedFrame = sent
  if (!isComplete(result)) {
    state.returnState = { ...returnState, retryFrame: sent?.frameId }
    reportShown(deliveryMessage(result))
    return
  }
  noteAgain(returnState.original, sent)
  change(state, { returnState: undefined, retryOutput: undefined })
  if (state.tab === 'scripture') switchTab(state.scriptureOrigin)
  reportShown(t('已返回原画面。'))
}

export async function goBack(resumeMedia: boolean): Promise<void> {
  if (!state.returnState || state.playing) return
  try {
    await whilePlaying(() => restore(resumeMedia))
  } catch (error) {
    if (error instanceof Overtaken) return
    reportShown(failureReason(error))
  }
  // The button beside the preview is also pressed with the drawer closed, where nobody would read the reason.
  if (state.returnState) given.openWorkbench()
}

/** What the way back leads to. */
export function returnLabel(): string {
  const original = state.returnState?.original
  if (!original || original.kind === 'black') return t('返回原画面')
  if (original.kind !== 'presentation') return t('返回「{0}」', [given.describe(original)])
  const { page, title } = original
  return [t('返回第 {0} 页', [page]), title].filter(Boolean).join(' · ')
}

/** The frame to return to has media that were playing. */
export function returnsToMedia(): boolean {
  const original = state.returnState?.original
  return original?.kind === 'video' || (original?.kind === 'presentation' && original.mediaPlaying === true)
}
