// Drafts outlive a crash, a closed window and a change of language: the document library offers the newest one.

import { deckDetailsKey } from '../common/deck-records.ts'
import { interfaceErrorMessage, registerLanguageSave, t } from '../common/i18n.ts'
import { storage } from '../common/storage.ts'
import { $ } from '../common/ui-actions.ts'
import type { PresentationDocument } from '../slides/types.ts'
import { finishCanvasText } from './canvas-text/writing.ts'
import { keepLateDraft } from './drafts/late-draft.ts'
import { type DraftHead, readDraft } from './drafts/records.ts'
import { recoverableDraft, showRecoveryNotice } from './drafts/recovery.ts'
import { session } from './given.ts'
import { edit } from './opening.ts'
import { requestClose } from './saving.ts'
import { writeOutline } from './session.ts'

/** The document has been saved or deleted since: the draft can only become a document of its own. */
async function isOvertaken({ deckId, revision }: PresentationDocument): Promise<boolean> {
  if (!deckId) return false
  const details = (await storage.get('presentations', deckDetailsKey(deckId))) as { revision?: string } | undefined
  return !details || details.revision !== revision
}

function ownDocument(model: PresentationDocument): PresentationDocument {
  const { deckId, revision, sourceHash, flowPageOriginRevision, ...document } = model
  return document
}

async function recover({ key }: DraftHead): Promise<void> {
  const draft = readDraft(await storage.get('editorDrafts', key))
  if (!draft) throw new Error(t('无法读取草稿，请重试。'))
  const isCopy = await isOvertaken(draft.model)
  if (session.model || document.body.classList.contains('slide-workspace-open')) return
  const { model, page, quick, quickFlow: flow, title, speaker, chapter, outline } = draft
  edit(isCopy ? ownDocument(model) : model, page, { recovered: true, copy: isCopy, quick, flow })
  session.recoveryKey = key
  session.initialSnapshot = undefined
  session.deckFields.write({ title, speaker, chapter: chapter || (model.chapter ?? '') })
  session.syncSpeaker()
  if (outline) writeOutline(outline)
  session.startHistory()
  session.captureCheckpoint()
  session.report(t('已恢复草稿，核对后点击保存到本机。'))
}

export function setupDrafts(): void {
  const panel = $('#slide-editor')
  const button = $<HTMLButtonElement>('.presentation-recovery')

  button.addEventListener('click', async () => {
    const draft = recoverableDraft()
    if (!draft || button.disabled) return
    button.disabled = true
    try {
      await recover(draft)
    } catch (error) {
      showRecoveryNotice(interfaceErrorMessage(error, '无法读取草稿，请重试。'))
    } finally {
      button.disabled = false
    }
  })

  window.addEventListener('beforeunload', event => {
    // The console is asked first. In a window that it holds, a late draft would still be offered after a save.
    if (!session.model || event.defaultPrevented) return
    finishCanvasText()
    session.captureCheckpoint()
    const draft = session.drafts.unsaved()
    if (!draft || keepLateDraft(draft)) return
    // The disk is full, or a file is still on its way: the window stays, and the operator decides.
    event.preventDefault()
    requestClose()
  })

  registerLanguageSave(async () => {
    if (!session.model || panel.hidden) return
    if (session.busy) throw new Error(t('请等待当前操作完成后再切换语言。'))
    finishCanvasText()
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    // Or the page, which now reloads, would find a step that is in no draft yet.
    session.captureCheckpoint()
    session.drafts.cancel()
    const draft = session.editorState()
    await session.drafts.settled()
    try {
      await storage.write(access => access.put('editorDrafts', draft.key, draft))
    } catch {
      throw new Error(t('语言切换时无法保存草稿，请先手动保存文档。'))
    }
  })
}
