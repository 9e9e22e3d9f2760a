// The way back from what was shown for a moment.

import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import type { Assistant } from './assistant.ts'
import type { ReturnOperations } from './operations.ts'
import { focusView, losesFocus } from './row-focus.ts'
import { resultMessage } from './runner.ts'

/**
 * Brings back the frame kept in `state.returnState` and words the way there. `goBack` marks the
 * state as playing, draws, restores and draws again; a complete result ends the return state, an
 * incomplete one keeps it for another try. The label and the media question only read that same
 * state.
 */
export function createReturn({ options, state, operations }: Assistant): ReturnOperations {
  const { screens } = options
  const panel = $('#assistant-return-panel')

  async function restore(resumeMedia: boolean): Promise<void> {
    const { returnState } = state
    if (!returnState) return
    const result = await options.restore(returnState.original, { resumeMedia })
    const frameId = screens.live()?.frameId
    state.observedFrame = frameId
    if (!operations.isComplete(result)) {
      // The original frame stays in the copy, so the same way back can be taken again.
      state.returnState = { ...returnState, retryFrame: frameId }
      operations.feedback(resultMessage(result))
      return
    }
    state.returnState = undefined
    state.retryOutput = undefined
    if (state.tab === 'scripture') {
      // Its button rests until then, and would not take the focus.
      state.playing = false
      operations.leaveBrowse()
      $('#assistant-find-scripture').focus()
    }
    operations.feedback(t('已返回原画面。'))
  }

  return {
    async goBack(resumeMedia) {
      if (!state.returnState || state.playing) return
      // Asked before the drawing, which disables the pressed button and can take its focus.
      const hadFocus = panel.contains(document.activeElement)
      state.playing = true
      operations.render()
      await operations.guarded(() => restore(resumeMedia))
      state.playing = false
      operations.renderNow()
      if (hadFocus && !state.returnState && losesFocus(panel)) focusView()
    },
    returnLabel() {
      const original = state.returnState?.original
      if (!original || original.kind === 'black') return t('返回原画面')
      if (original.kind !== 'presentation') return t('返回「{0}」', [options.describe(original)])
      const { page, title } = original
      // Page 5 with a title gives both, joined by a dot; an empty title is filtered out and leaves
      // the page alone.
      return [t('返回第 {0} 页', [page]), title].filter(Boolean).join(' · ')
    },
    returnsToMedia() {
      const original = state.returnState?.original
      // A presentation counts only when its media was playing; a video counts in any case.
      return original?.kind === 'video' || (original?.kind === 'presentation' && original.mediaPlaying === true)
    },
  }
}
