// The slide editor as one module for tests, on the console's own markup. What it is given notes what it is asked, and
// does as the test tells it.
import { initializeI18n } from '../common/i18n.ts'
import { localState, storage } from '../common/storage.ts'
import { drawPageIcons } from '../common/ui-actions.ts'
import { initializeFileUploads } from '../common/widgets/index.ts'
import { initializeSelects } from '../common/widgets/kit.ts'
import {
  invalidateStyleThumbnail,
  pageThumbnail,
  showGroupPreview,
  watchThumbnail,
} from '../editor/canvas/thumbnails.ts'
import { finishCanvasText } from '../editor/canvas-text/writing.ts'
import { selectPage } from '../editor/pages/choosing.ts'
import { askGroup } from '../editor/pages/group-dialog.ts'
import { renderPage } from '../editor/pages/render-page.ts'
import { createEditor } from '../editor/slide-editor.ts'
import type { QuickActions, SlideEditorOptions } from '../editor/surroundings.ts'
import { newSlide } from '../slides/slide-geometry.ts'
import type { PresentationDocument, Slide } from '../slides/types.ts'

export { copyRecord, newSlide } from '../slides/slide-geometry.ts'
export { localState, storage }

/** What the test decides, and what it can look at. */
export const scene = {
  saved: [] as { document: PresentationDocument; page: number }[],
  /** The next save fails with it. */
  saveFailure: undefined as string | undefined,
  sent: [] as { action: string; slide: Slide; title: string; flow?: unknown }[],
  /** What the quick actions answer; a text is a failure. */
  quickAnswer: true as boolean | string,
  isWorkbenchOpen: false,
  played: undefined as { slides: Slide[]; page: number; title: string } | undefined,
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
const made = createEditor(save, surroundings)
/** With what the tests call of the plain modules. */
export const editor = {
  ...made,
  operations: Object.assign(made.operations, {
    renderPage,
    selectPage,
    askGroup,
    finishCanvasText,
    pageThumbnail,
    watchThumbnail,
    showGroupPreview,
    invalidateStyleThumbnail,
  }),
}
/** Set more of them before the first use, for example `findContent`. */
export const { options } = editor

/** Opens pages with these fields in a document without groups of its own. */
export function edit(pages: Partial<Slide>[], document: Partial<PresentationDocument> = {}): void {
  const slides = pages.map(page => ({ ...newSlide(), ...page }))
  editor.operations.edit({ title: '活水的江河', ...document, slides }, 1, { editCurrentPage: true })
}
