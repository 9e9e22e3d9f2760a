// How editing ends: saved, unchanged, or thrown away after a question.

import { interfaceErrorMessage, t } from '../common/i18n.ts'
import { $, closeWorkspace } from '../common/ui-actions.ts'
import { bodyLineLimit } from '../slides/slide-geometry.ts'
import type { Slide } from '../slides/types.ts'
import { revealPageText } from './canvas/page-text-section.ts'
import { finishCanvasText } from './canvas-text/writing.ts'
import { findRecovery, removeRecovery } from './drafts/recovery.ts'
import { options, session } from './given.ts'
import { revealOutline } from './insertion/outline.ts'
import { selectPage } from './pages/choosing.ts'
import { stopAtInvalidField } from './saving/field-check.ts'
import { hasOpenOutline, sameSignature } from './session.ts'

const isTooLong = ({ scriptureReference, body }: Slide): boolean =>
  !scriptureReference && body.trim().split(/\r?\n/).length > bodyLineLimit

/** The draft may stay: it is offered again, which loses nothing. */
const forgetDraft = () => void removeRecovery().catch(findRecovery)

function showLongPage(position: number): void {
  session.viewingGroupPages = false
  selectPage(position)
  revealPageText('body')
  session.focus($('#slide-body'))
  session.report(t('第 {0} 页正文超过 {1} 行，请拆成两页。', [position + 1, bodyLineLimit]))
}

/** True when something stands in the way; the operator is then led there. */
function isHeldUp(): boolean {
  if (stopAtInvalidField()) return true
  if (hasOpenOutline()) {
    revealOutline(t('还有未生成的演示提纲，请先生成页面，或清空要点后再保存文档。'))
    return true
  }
  if (!session.deckFields.read().title.trim()) {
    session.report(t('请输入文档名称。'))
    session.deckFields.inputs.title.input.focus()
    return true
  }
  session.syncSpeaker()
  const longPage = session.model!.slides.findIndex(isTooLong)
  if (longPage >= 0) showLongPage(longPage)
  return longPage >= 0
}

/** Many numbers count when their field is left, and the key that saves leaves the focus where it is. */
function finishNumber(): void {
  const field = document.activeElement
  if (field instanceof HTMLInputElement && field.type === 'number') field.dispatchEvent(new Event('change'))
}

export async function save(): Promise<void> {
  if (!session.isReady()) return
  finishCanvasText()
  finishNumber()
  if (isHeldUp()) return
  const isSaved = await session.whileBusy(async () => {
    session.report(t('正在保存…'))
    try {
      const title = session.deckFields.read().title.trim()
      await options.save({ ...session.model!, title }, session.index + 1)
      return true
    } catch (error) {
      session.report(interfaceErrorMessage(error, '无法保存幻灯片，请检查本机存储。'))
      return false
    }
  })
  if (!isSaved) return
  forgetDraft()
  closeWorkspace($('#slide-editor'))
}

/** Closes the editor, or asks when something would be lost. */
export function requestClose(): void {
  const panel = $('#slide-editor')
  if (!session.isReady()) return
  finishCanvasText()
  const signature = session.snapshot(true)
  const isSent = session.model?.slides.length === 1 && !hasOpenOutline()
  if (sameSignature(signature, session.initialSnapshot)) closeWorkspace(panel)
  else if (isSent && sameSignature(signature, session.quickSubmission)) {
    forgetDraft()
    closeWorkspace(panel)
  } else {
    $('#slide-discard-notice').hidden = false
    panel.scrollTop = 0
    $('#slide-keep-editing').focus()
  }
}

export function setupSaving(): void {
  const panel = $('#slide-editor')
  const notice = $('#slide-discard-notice')

  // Enter in a field must not save and close.
  $('#slide-editor-form').addEventListener('submit', event => event.preventDefault())
  $('#slide-editor-save').addEventListener('click', () => void save())
  $('#slide-editor-cancel').addEventListener('click', requestClose)
  $('#slide-keep-editing').addEventListener('click', () => {
    notice.hidden = true
    $('#slide-editor-cancel').focus()
  })
  $('#slide-discard-editing').addEventListener('click', () => {
    if (!session.isReady()) return
    forgetDraft()
    closeWorkspace(panel)
  })
}
