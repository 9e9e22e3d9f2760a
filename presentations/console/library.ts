// The document library: the list of documents, what can be done with each, and the page buttons under the preview.

import { setupPresentationCloud } from '../../account/presentation-cloud.ts'
import { t } from '../../common/i18n.ts'
import { $, setFeedbackState } from '../../common/ui-actions.ts'
import type { SlideEditor } from '../../editor/slide-editor.ts'
import type { Area, Library } from './area.ts'
import { setupDraftPreview } from './draft-preview.ts'

const painted = () => new Promise<void>(resolve => requestAnimationFrame(() => setTimeout(resolve)))

async function saveDocument(): Promise<void> {
  throw new Error(t('幻灯片文档库将在后续版本提供。'))
}

export function createLibrary({ options }: Area): Library {
  let editor: SlideEditor | undefined

  const report = (message: string) => setFeedbackState($('#presentation-feedback'), message)

  /** The editor is large, so the console's first picture doesn't wait for it. */
  async function loadEditor(): Promise<void> {
    await painted()
    const { setupSlideEditor } = await import('../../editor/slide-editor.ts')
    const { findContent, contentLibrary, searchScripture, quickActions } = options
    const draftPreview = setupDraftPreview()
    editor = setupSlideEditor(saveDocument, {
      findContent,
      contentLibrary,
      searchScripture,
      quickActions,
      draftPreview,
    })
    setupPresentationCloud({
      host: $('#presentation-library-header'),
      notice: report,
      canTransfer: () => !editor?.isOpen(),
      changed() {},
    })
  }

  void loadEditor()
  return {
    async open() {},
    async refresh() {},
    async enter() {},
    previewDeck: async () => false,
    async importForFlow() {
      throw new Error(t('幻灯片文档库将在后续版本提供。'))
    },
    updateDeleteAvailability() {},
    report,
    focus() {},
    async edit() {},
    isEditing: () => editor?.isOpen() ?? false,
    openQuick: (opener, options) => editor?.openQuick(opener, options),
    forgetReturn() {},
  }
}
