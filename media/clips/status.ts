// The status line of the media workspace, and the playback settings, whose failure it tells.
import { t } from '../../common/i18n.ts'
import { saveLater } from '../../common/storage.ts'
import { $, type FeedbackState, setFeedbackState, writeHidden } from '../../common/ui-actions.ts'
import { audio, state } from './state.ts'

export const statusText = (): string => $('#media-status').textContent

export function report(text: string, feedback: FeedbackState = ''): void {
  const status = $('#media-status')
  setFeedbackState(status, text, feedback)
  writeHidden(status, !text)
}

function writePlayback(): void {
  try {
    audio.save(state.repeatVideo)
  } catch {
    report(t('播放设置本次生效，但未能保存到本机。'))
  }
}

export const savePlayback = (): void => saveLater(writePlayback)
