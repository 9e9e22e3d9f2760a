// The console's requests to the host about its output windows, and its copy of the host's status record.

import { interfaceErrorMessage, t } from '../common/i18n.ts'
import type { ProjectionStatus } from '../common/projection-status.ts'
import { $, type FeedbackState, Refusal, showFeedback } from '../common/ui-actions.ts'
import { endNativeShow } from '../presentations/native-show.ts'
import { refuseWithoutScreens } from './lost-screens.ts'
import { recoverOutputSession } from './session.ts'
import { updateShown } from './shown.ts'
import { outputState } from './state.ts'
import { surroundings } from './surroundings.ts'

/** A refusal names screens, which are called the same in every language. */
export const outputError = (error: unknown): string =>
  error instanceof Refusal ? error.message : interfaceErrorMessage(error, t('投影操作失败，请检查屏幕连接后重试。'))

/** Shows an outcome of the output, by default in the line under the push button. */
export function displayFeedback(
  message = '',
  state: FeedbackState = 'error',
  line: HTMLElement = $('#projection-display-feedback'),
): void {
  showFeedback(line, message, state)
}

export function setDesktopStatus(state: ProjectionStatus): void {
  outputState.desktopState = state
  updateShown()
  recoverOutputSession()
}

export async function requestDesktop(action: 'show' | 'close' | 'minimize' | 'status'): Promise<ProjectionStatus> {
  if (action === 'show') refuseWithoutScreens()
  const state = await surroundings.desktop[action]()
  // The host does so before it shows the output windows, and before it closes them.
  if (action === 'show' || action === 'close') endNativeShow()
  setDesktopStatus(state)
  return state
}

/** A request whose failure is shown under the push button. */
export async function controlDesktop(action: 'show' | 'status'): Promise<ProjectionStatus | undefined> {
  try {
    return await requestDesktop(action)
  } catch (error) {
    displayFeedback(outputError(error))
    return undefined
  }
}
