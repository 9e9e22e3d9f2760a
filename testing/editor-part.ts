// The slide editor as one module for tests, on the console's own markup. What it is given notes what it is asked, and
// does as the test tells it.
import { initializeI18n } from '../common/i18n.ts'
import { localState, storage } from '../common/storage.ts'
import { $, closeWorkspace, drawPageIcons } from '../common/ui-actions.ts'
import { initializeFileUploads } from '../common/widgets/index.ts'
import { initializeSelects } from '../common/widgets/kit.ts'
import { options, session } from '../editor/given.ts'
import { edit as openDocument } from '../editor/opening.ts'
import { sameSignature } from '../editor/session.ts'
import { setupSlideEditor } from '../editor/slide-editor.ts'
import type { QuickActions, SlideEditorOptions } from '../editor/surroundings.ts'
import { newSlide } from '../slides/slide-geometry.ts'
import type { PresentationDocument, Slide } from '../slides/types.ts'

export { syncBackground } from '../editor/backgrounds.ts'
export { hideCanvas, refreshPreview } from '../editor/canvas/preview.ts'
export {
  invalidateStyleThumbnail,
  pageThumbnail,
  showGroupPreview,
  watchThumbnail,
} from '../editor/canvas/thumbnails.ts'
export { finishCanvasText } from '../editor/canvas-text/writing.ts'
export { openResource } from '../editor/insertion/insert-panel.ts'
export { setInspectorVisible, showTools } from '../editor/inspector/modes.ts'
export { recommendedRatio, recommendRatio } from '../editor/inspector/page-ratio.ts'
export { openPictureCrop, openSlideData } from '../editor/object-dialogs.ts'
export {
  addObject,
  clearSelection,
  copyToClipboard,
  editText,
  pasteObject,
  readTable,
  selectedObject,
  selectObject,
  updateStyles,
} from '../editor/object-editor.ts'
export { createBlankPage } from '../editor/page-commands.ts'
export { editBaseText } from '../editor/page-text/canvas-editing.ts'
export { setFormatTarget } from '../editor/page-text/format-state.ts'
export { openBaseMenu } from '../editor/page-text/text-menu.ts'
export { usedSlideTextColors } from '../editor/page-text/used-colors.ts'
export { selectPage } from '../editor/pages/choosing.ts'
export { askGroup } from '../editor/pages/group-dialog.ts'
export { renderPage } from '../editor/pages/render-page.ts'
export { importSlideAsset, setBackground } from '../editor/pictures.ts'
export { openQuick } from '../editor/quick-use.ts'
export { requestClose } from '../editor/saving.ts'
export { animationPanel } from '../editor/slide-animation-panel.ts'
export { setupRichBody } from '../editor/slide-editor.ts'
export { choose } from '../editor/templates/chooser.ts'
export { copyRecord, newSlide } from '../slides/slide-geometry.ts'
export { drawAuthoredSlide } from '../slides/slide-objects.ts'
export { localState, openDocument, options, session, storage }

const newScene = () => ({
  saved: [] as { document: PresentationDocument; page: number }[],
  /** The next save fails with it. */
  saveFailure: undefined as string | undefined,
  sent: [] as { action: string; slide: Slide; title: string; flow?: unknown }[],
  /** What the quick actions answer; a text is a failure. */
  quickAnswer: true as boolean | string,
  isWorkbenchOpen: false,
  played: undefined as { slides: Slide[]; page: number; title: string } | undefined,
})

/** What the test decides, and what it can look at. */
export const scene = newScene()

/** Before each test of a shared window: the document is whatever the test opens. */
export function tidy(): void {
  Object.assign(scene, newScene())
  for (const dialog of document.querySelectorAll<HTMLDialogElement>('dialog[open]')) dialog.close()
}

/** Leaves no document, and no draft of one. */
export async function closeEditor(): Promise<void> {
  if (session.model) closeWorkspace($('#slide-editor'))
  await session.drafts.settled()
  const drafts = await storage.keys('editorDrafts')
  await storage.write(access => {
    for (const key of drafts) access.delete('editorDrafts', key)
  })
}

const quickAction =
  (action: string) =>
  async (slide: Slide, title: string, flow?: unknown): Promise<boolean> => {
    if (typeof scene.quickAnswer === 'string') throw new Error(scene.quickAnswer)
    scene.sent.push({ action, slide, title, flow })
    return scene.quickAnswer
  }

const quickActions: QuickActions = {
  project: quickAction('project'),
  queue: quickAction('queue'),
  selected: quickAction('selected'),
  returnToWorkbench() {
    scene.isWorkbenchOpen = true
  },
}

const surroundings: SlideEditorOptions = {
  quickActions,
  draftPreview: {
    open(slides, page, title) {
      scene.played = { slides, page, title }
    },
    close() {
      scene.played = undefined
    },
  },
}

async function save(document: PresentationDocument, page: number): Promise<void> {
  const { saveFailure } = scene
  scene.saveFailure = undefined
  if (saveFailure) throw new Error(saveFailure)
  scene.saved.push({ document, page })
}

await initializeI18n(localState)
drawPageIcons()
initializeSelects()
initializeFileUploads()
document.body.classList.add('presentation-mode')
document.querySelector('#presentation-library')?.removeAttribute('hidden')
setupSlideEditor(save, surroundings)

const { change, whileBusy } = session

/** Only `touched` brings what a command changes inside another page into undo and draft, where no test may look. */
function comparePages(): true {
  if (sameSignature(session.snapshot(), session.snapshot(true))) return true
  throw new Error('A command has changed another page without `session.touched`.')
}

session.change = action => change(action) && comparePages()
session.whileBusy = run => whileBusy(run).finally(comparePages)

/** Opens pages with these fields in a document without groups of its own. */
export function edit(pages: Partial<Slide>[], document: Partial<PresentationDocument> = {}): void {
  const slides = pages.map(page => ({ ...newSlide(), ...page }))
  openDocument({ title: '活水的江河', ...document, slides }, 1, { editCurrentPage: true })
}
