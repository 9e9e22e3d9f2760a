// The newest draft, as long as the document library offers it.

import { t } from '../../common/i18n.ts'
import { storage } from '../../common/storage.ts'
import { $ } from '../../common/ui-actions.ts'
import { session } from '../given.ts'
import { takeLateDraft } from './late-draft.ts'
import { type DraftHead, draftPrefix, readDraftHead } from './records.ts'

let recoverable: DraftHead | undefined
export const recoverableDraft = (): DraftHead | undefined => recoverable

/** One that can't be stored now waits for the next start. */
let lateDraft: Promise<void> | undefined

export function showRecoveryNotice(text: string, title = ''): void {
  $('#presentation-recovery-text').textContent = text
  $('#presentation-recovery-title').textContent = title
}

/** Offers the newest draft in the document library. */
export async function findRecovery(): Promise<void> {
  lateDraft ??= takeLateDraft().catch(() => {})
  await lateDraft
  try {
    // Their films and pictures are read only when the draft is opened.
    const stored = await storage.all('editorDrafts', draftPrefix, { files: false })
    const drafts = stored.map(readDraftHead).filter(draft => draft !== undefined)
    recoverable = drafts.sort((one, other) => other.updated - one.updated)[0]
  } catch {
    return
  }
  const offers = ['.presentation-recovery-notice', '.presentation-recovery', '#booth-recover']
  for (const offer of offers) $(offer).hidden = !recoverable
  showRecoveryNotice(t('发现未保存的草稿：'), recoverable?.title)
}

/** Deletes the draft of the open document. */
export async function removeRecovery(): Promise<void> {
  const { recoveryKey, drafts } = session
  drafts.cancel()
  await drafts.settled()
  await storage.write(access => access.delete('editorDrafts', recoveryKey))
  await findRecovery()
}
