// Quick use: one page that goes to the screens or into the running service, without a document.

import { interfaceErrorMessage, t } from '../common/i18n.ts'
import { $, isDialogOpen } from '../common/ui-actions.ts'
import { copyRecord, newSlide } from '../slides/slide-geometry.ts'
import { revealPageText } from './canvas/page-text-section.ts'
import { finishCanvasText } from './canvas-text/writing.ts'
import { options, session } from './given.ts'
import { recommendedRatio } from './inspector/page-ratio.ts'
import { edit } from './opening.ts'
import { isEmptyPage, quickPageName } from './quick-use/quick-page.ts'
import { requestClose } from './saving.ts'
import type { QuickAction, QuickFlow } from './surroundings.ts'

/**
 * Kept as keys and translated only when shown.
 */
const outcomes: Record<QuickAction, string> = {
  project: '当前页已上屏。',
  selected: '当前页已插入流程。',
  queue: '当前页已设为下一项。',
}

function focusTitle(): void {
  revealPageText('title')
  session.focus($('#slide-title'))
}

/**
 * Sends the current page by one of the given actions and reports how it went. Outside quick use,
 * without actions or while the editor is busy it does nothing.
 */
async function applyQuickPage(action: QuickAction, button: HTMLElement): Promise<void> {
  const success = $('#slide-quick-success')
  const { quickActions } = options
  const { model, selectedGroup, quickMode } = session
  // A page without a group counts to the group `''`. If no page belongs to the selected group,
  // nothing is sent.
  const isShown = model?.slides.some(({ groupId = '' }) => groupId === selectedGroup)
  if (!quickMode || !quickActions || !session.isReady() || !isShown) return
  // What is still being written must reach the page before it is read: first the text on the
  // canvas, then the focused field, which fires its `change` on losing the focus, then the
  // speaker.
  finishCanvasText()
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
  session.syncSpeaker()
  const slide = session.slide()!
  if (isEmptyPage(slide)) {
    session.report(t('请填写标题、正文或选择一张图片。'))
    session.focus(button)
    return
  }
  const name = quickPageName(slide, session.deckFields.read().title)
  const isSent = await session.whileBusy(async () => {
    try {
      // A rejected action is reported and counts as not sent. An action may also answer with a
      // false value itself; then no success is shown either.
      return await quickActions[action](copyRecord(slide), name, session.quickFlow)
    } catch (error) {
      session.report(interfaceErrorMessage(error))
      return false
    }
  })
  if (isSent) {
    // Only a page that has arrived is remembered. After a failure the earlier snapshot stays, so
    // the changes since then still count as unsent.
    session.quickSubmission = session.snapshot(true)
    session.report('')
    $('#slide-quick-result').textContent = t(outcomes[action])
    success.hidden = false
    // Nothing is lost any more, and both stand in one place.
    $('#slide-discard-notice').hidden = true
  }
  session.focus(success.hidden ? button : $('#slide-quick-return'))
}

/**
 * The ids of the buttons differ from the actions in one case: `queue` belongs to
 * `slide-quick-next`.
 */
const buttons: Record<QuickAction, string> = { project: 'project', queue: 'next', selected: 'selected' }

/** Opens one empty page that needs no document. */
export function openQuick(opener: HTMLElement | null, { flow }: { flow?: QuickFlow } = {}): void {
  // An open workspace or dialog is left as it is, and the caller is not told.
  if (document.body.classList.contains('slide-workspace-open') || isDialogOpen()) return
  // The underscore is needed: a constant named `document` would hide the global one in the whole
  // function, and the line above would throw.
  const document_ = {
    title: flow ? t('临时页') : t('快速使用'),
    aspectRatio: recommendedRatio(),
    slides: [newSlide()],
  }
  edit(document_, 1, { quick: true, opener, flow })
  focusTitle()
}

export function setupQuickUse(): void {
  const panel = $('#slide-editor')
  const success = $('#slide-quick-success')

  const { quickActions } = options
  for (const [action, name] of Object.entries(buttons)) {
    const button = $(`#slide-quick-${name}`)
    button.addEventListener('click', () => void applyQuickPage(action as QuickAction, button))
  }
  // Without actions, or without this optional one among them, the click has no effect.
  $('#slide-quick-display').addEventListener('click', () => quickActions?.chooseDisplay?.())
  $('#slide-quick-continue').addEventListener('click', () => {
    success.hidden = true
    focusTitle()
  })
  $('#slide-quick-return').addEventListener('click', () => {
    requestClose()
    // `requestClose` may leave the editor open with a question. The workbench is shown only if the
    // panel is hidden right after the call.
    if (panel.hidden) quickActions?.returnToWorkbench()
  })
  // Events from all fields bubble up to the panel, so one listener is enough. After typing, the
  // note would speak of a page that is no longer the one sent.
  panel.addEventListener('input', () => {
    success.hidden = true
  })
}
