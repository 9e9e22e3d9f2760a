// Quick use: one page that goes to the screens or into the running service, without a document.

import { interfaceErrorMessage, t } from '../common/i18n.ts'
import { $, cutText, isDialogOpen } from '../common/ui-actions.ts'
import { copyRecord, newSlide } from '../slides/slide-geometry.ts'
import { readSlideBackgroundColor } from '../slides/slide-style.ts'
import type { Slide } from '../slides/types.ts'
import { finishCanvasText } from './canvas-text/writing.ts'
import type { QuickAction } from './surroundings.ts'
import type { Editor, SessionOperations } from './types.ts'

const nameLimit = 120
const documentNameLimit = 80

const outcomes: Record<QuickAction, string> = {
  project: '当前页已上屏。',
  selected: '当前页已插入流程。',
  queue: '当前页已设为下一项。',
}

/** Nothing was written, placed or chosen on it. */
export function isEmptyPage(slide: Slide): boolean {
  const { title, body, image, media, elements, overlays, backgroundImage, backgroundVideo, theme } = slide
  return (
    !title.trim() &&
    !body.trim() &&
    !image &&
    !media &&
    !elements?.length &&
    !overlays?.length &&
    !backgroundImage &&
    !backgroundVideo &&
    !readSlideBackgroundColor(slide.backgroundColor) &&
    theme === 'night'
  )
}

export function quickPageName({ title, body }: Slide, deckTitle: string): string {
  const [firstLine = ''] = body.trim().split(/\r?\n/)
  return cutText(title.trim() || firstLine.trim() || deckTitle.trim() || t('临时页'), nameLimit)
}

export function createQuickUse(editor: Editor): Pick<SessionOperations, 'openQuick'> {
  const { session, options } = editor
  const { quickActions } = options
  const panel = $('#slide-editor')
  const success = $('#slide-quick-success')

  function focusTitle(): void {
    editor.operations.revealPageText('title')
    session.focus($('#slide-title'))
  }

  async function applyQuickPage(action: QuickAction, button: HTMLElement): Promise<void> {
    const { model, selectedGroup, quickMode } = session
    const isShown = model?.slides.some(({ groupId = '' }) => groupId === selectedGroup)
    if (!quickMode || !quickActions || !session.isReady() || !isShown) return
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
        return await quickActions[action](copyRecord(slide), name, session.quickFlow)
      } catch (error) {
        session.report(interfaceErrorMessage(error))
        return false
      }
    })
    if (isSent) {
      session.quickSubmission = session.snapshot(true)
      session.report('')
      $('#slide-quick-result').textContent = t(outcomes[action])
      success.hidden = false
      // Nothing is lost any more, and both stand in one place.
      $('#slide-discard-notice').hidden = true
    }
    session.focus(success.hidden ? button : $('#slide-quick-return'))
  }

  /** The document has the page's name, unless the operator has given it one. */
  async function keepDocument(): Promise<void> {
    const texts = session.deckFields.read()
    if (texts.title === session.model?.title) {
      const title = cutText(quickPageName(session.slide()!, texts.title), documentNameLimit)
      session.deckFields.write({ ...texts, title })
    }
    await editor.operations.save()
  }

  const buttons: Record<QuickAction, string> = { project: 'project', queue: 'next', selected: 'selected' }
  for (const [action, name] of Object.entries(buttons)) {
    const button = $(`#slide-quick-${name}`)
    button.addEventListener('click', () => void applyQuickPage(action as QuickAction, button))
  }
  $('#slide-quick-display').addEventListener('click', () => quickActions?.chooseDisplay?.())
  $('#slide-quick-continue').addEventListener('click', () => {
    success.hidden = true
    focusTitle()
  })
  $('#slide-quick-keep').addEventListener('click', () => void keepDocument())
  $('#slide-quick-return').addEventListener('click', () => {
    editor.operations.requestClose()
    if (panel.hidden) quickActions?.returnToWorkbench()
  })
  panel.addEventListener('input', () => {
    success.hidden = true
  })

  return {
    openQuick(opener, { flow } = {}) {
      if (document.body.classList.contains('slide-workspace-open') || isDialogOpen()) return
      const document_ = {
        title: flow ? t('临时页') : t('快速使用'),
        aspectRatio: editor.operations.recommendedRatio(),
        slides: [newSlide()],
      }
      editor.operations.edit(document_, 1, { quick: true, opener, flow })
      focusTitle()
    },
  }
}
