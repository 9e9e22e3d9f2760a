// How a document comes into the editor, and what is left behind when the editor closes.

import { t } from '../common/i18n.ts'
import { $, actionIcon, openWorkspace } from '../common/ui-actions.ts'
import { ensureSlideGroups, orderGroupedSlides } from '../slides/slide-groups.ts'
import type { PresentationDocument } from '../slides/types.ts'
import { forgetBatches } from './backgrounds/last-batches.ts'
import { resetBackgroundPanel } from './backgrounds.ts'
import { newDraftKey } from './drafts/records.ts'
import { options, session } from './given.ts'
import { hideInsertPanel } from './insertion/hide-panels.ts'
import { showTools } from './inspector/modes.ts'
import { closeEditor } from './opening/closing.ts'
import { giveIdentities, givePageRatios, hasOwnGroups, startingPlace } from './opening/prepare.ts'
import { forgetPages, revealGroup } from './pages/navigation.ts'
import { renderPage } from './pages/render-page.ts'
import { emptyOutline, writeOutline } from './session.ts'
import type { EditOptions } from './types.ts'

/**
 * The order of the tests decides: quick use comes before a copy, and a copy before the stored id.
 * A copied document that still has its `deckId` is therefore headed '复制文档', not '编辑幻灯片'.
 */
function headingOf({ deckId }: PresentationDocument, { copy, flow }: EditOptions, isQuick: boolean): string {
  if (isQuick) return flow ? t('新建临时幻灯片') : t('快速使用')
  if (copy) return t('复制文档')
  return deckId ? t('编辑幻灯片') : t('新建幻灯片')
}

/** What shows as an icon where the words of quick use don't fit. */
const narrowIcons = {
  'editor-play-preview': 'eye',
  'editor-cancel': 'close',
  'editor-save': 'save',
  'quick-next': 'skipNext',
  'quick-selected': 'insertNext',
}

/** What they say is about the document before. */
const statusLines = ['editor', 'insert', 'style', 'background-batch']

/** The buttons that send the page, in place of the blue one that saves. */
function showQuickUse(): void {
  // Reads the mode from the session, so `edit` calls it after the session has been filled. Every
  // button is set both ways, which clears what an earlier document left.
  const { quickMode, quickFlow } = session
  $('#slide-editor').toggleAttribute('data-quick-use', quickMode)
  $('#slide-quick-project').hidden = $('#slide-quick-next').hidden = !quickMode
  $('#slide-quick-project').textContent = quickFlow ? t('临时上屏') : t('直接投屏')
  $('#slide-quick-selected').hidden = !quickFlow?.anchor
  $('#slide-quick-display').hidden = !quickMode || !options.quickActions?.chooseDisplay
  $('#slide-editor-save').classList.toggle('primary', !quickMode)
}

/** The editor takes the document over and changes it in place. `page` counts from 1. */
export function edit(model: PresentationDocument, page = 1, given: EditOptions = {}): void {
  const { recovered = false, quick = false, opener, flow, editCurrentPage = false } = given
  // Asking for quick use isn't enough: without `quickActions` among the options the buttons,
  // heading and session stay those of ordinary editing.
  const isQuick = quick && options.quickActions !== undefined
  // Looks at the groups as they came, before `ensureSlideGroups` works on the model.
  const hadOwnGroups = hasOwnGroups(model)
  if (!isQuick) ensureSlideGroups(model)
  // Only a stored document that isn't a recovered draft gets its origin revision here, and one
  // that already has it keeps it.
  if (!recovered && model.deckId && model.revision) model.flowPageOriginRevision ??= model.revision
  // Has to come before the ordering, because stored pages without an id are named by position. If
  // the third page were moved to the front first, it would become 'legacy:1' instead of
  // 'legacy:3'.
  giveIdentities(model, recovered)
  orderGroupedSlides(model)
  givePageRatios(model)
  // Comes after the ordering, since the index it finds must point into the final order of the
  // pages. Page 3 gives index 2, unless the document opens on the pages of its first group.
  const place = startingPlace(model, page, given)

  session.startHistory()
  // One assignment replaces what the session knew of the document before, removed pages and quick
  // use included. The calls below read the session, so they have to follow it.
  Object.assign(session, {
    recoveryKey: newDraftKey(),
    model,
    index: place.index,
    selectedGroup: place.groupId,
    viewingGroupPages: !editCurrentPage && (place.isOverview || hadOwnGroups),
    removedPages: [],
    initialSnapshot: undefined,
    quickSubmission: undefined,
    quickMode: isQuick,
    quickOpener: opener ?? undefined,
    quickFlow: isQuick ? flow : undefined,
  })

  forgetPages()
  forgetBatches()
  for (const name of statusLines) $(`#slide-${name}-status`).textContent = ''
  $('#slide-discard-notice').hidden = $('#slide-quick-success').hidden = true
  showQuickUse()
  $('#slide-editor-heading').textContent = headingOf(model, given, isQuick)
  const [first] = model.slides
  // Speaker and chapter fall back to those of the first page when the document has none of its
  // own. An empty string counts as a value and stays, because `??` passes over null and undefined
  // alone.
  session.deckFields.write({
    title: model.title,
    speaker: model.speaker ?? first?.speaker ?? '',
    chapter: model.chapter ?? first?.chapter ?? '',
  })
  writeOutline(emptyOutline())
  resetBackgroundPanel(session.slide()!)
  renderPage()
  hideInsertPanel()
  showTools('text')

  // Rendering still fills in fields.
  session.initialSnapshot = session.snapshot()
  openWorkspace($('#slide-editor'))
  revealGroup()
  session.captureCheckpoint()
}

export function setupOpening(): void {
  const panel = $('#slide-editor')

  // The keys lack the common start of the ids: 'editor-save' stands for `#slide-editor-save`.
  for (const [name, icon] of Object.entries(narrowIcons)) actionIcon($(`#slide-${name}`), icon, { adaptive: true })
  panel.addEventListener('close', closeEditor)
}
