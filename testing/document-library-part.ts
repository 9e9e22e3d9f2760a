// The document library as one module for tests, between a booth, an editor and screens that only do as they are told.
import type { PresentationFrame } from '../common/frames/presentation.ts'
import { initializeI18n } from '../common/i18n.ts'
import type { Screens } from '../common/screens.ts'
import { followed } from '../common/signals.ts'
import { localState, storage } from '../common/storage.ts'
import { initializeFileUploads } from '../common/widgets/index.ts'
import type { EditOptions, SlideEditor } from '../editor/slide-editor.ts'
import type { SaveDocument } from '../editor/surroundings.ts'
import type { Area, Booth, Library } from '../presentations/console/area.ts'
import { createLibrary } from '../presentations/console/library.ts'
import { type PresentationOptions, withDefaults } from '../presentations/console/options.ts'
import { keepSelection } from '../presentations/console/saved-selection.ts'
import { createSelection } from '../presentations/console/selection.ts'
import type { PresentationDocument } from '../slides/types.ts'

export { localState, storage }

interface Scene {
  live?: PresentationFrame
  isOutputOpen: boolean
  isActive: boolean
  sessionActive: boolean
  isBoothOpen: boolean
  removed: string[]
  /** By document, the flow that plays it, once it is known. */
  flows: Record<string, Promise<string>>
  /**
   * Holds the arguments of the last `edit` call. The editor counts as open while this is set, so a
   * test closes it by setting it back to undefined.
   */
  edited?: { document: PresentationDocument; page?: number; options?: EditOptions }
}

/** What the test decides, and what it can look at. */
export const scene = followed<Scene>({
  live: undefined,
  isOutputOpen: false,
  isActive: true,
  sessionActive: false,
  isBoothOpen: false,
  removed: [],
  flows: {},
  edited: undefined,
})
/**
 * Has no value until the library sets up its editor through the factory below. Importers see the
 * later assignment, because exports are live bindings; a copy taken early would stay undefined.
 */
export let save: SaveDocument
/** The editor has closed. */
export let closed = () => {}

/**
 * Opens nothing: `edit` notes what it was given, and the test then plays the user through `save`
 * and `closed`.
 */
const editor: SlideEditor = {
  choose() {},
  openQuick() {},
  edit(document, page, options) {
    scene.edited = { document, page, options }
  },
  isOpen: () => scene.edited !== undefined,
}

const booth: Partial<Booth> = {
  async open() {
    scene.isBoothOpen = true
  },
  close() {
    scene.isBoothOpen = false
  },
  isOpen: () => scene.isBoothOpen,
  scene: () => undefined,
}

/**
 * The functions read `scene` at each call, so a change by the test counts from the next call on.
 * `lastProjection` gives the live frame even with the output closed, while `shown` gives it with
 * the output open alone.
 */
const given: Partial<PresentationOptions> = {
  change() {},
  lastProjection: () => scene.live,
  screens: { shown: () => (scene.isOutputOpen ? scene.live : undefined) } as Screens,
  // A deck without an entry gives undefined; an entry that is still pending keeps the caller
  // waiting, which lets a test decide when the flow becomes known.
  flowWith: async deckId => scene.flows[deckId],
  removed(deckId) {
    // Makes a new array, so one that a test took earlier stays as it was. A deck removed twice is
    // listed twice.
    scene.removed = [...scene.removed, deckId]
  },
  isActive: () => scene.isActive,
  sessionActive: () => scene.sessionActive,
}

await initializeI18n(localState)
document.body.classList.add('presentation-mode')
document.querySelector('#presentation-library')?.removeAttribute('hidden')
const options = withDefaults(given as PresentationOptions)
export const selection = createSelection(options.change)
const area: Area = {
  options,
  selection,
  booth: booth as Booth,
  // A getter, because the library is made from this area and doesn't exist yet. Reading it before
  // `createLibrary` has returned would throw.
  get library() {
    return library
  },
}
export const library: Library = createLibrary(area, async () => ({
  setupSlideEditor(given, options) {
    save = given
    // Calls the callback of the latest set-up but leaves `scene.edited` alone, so `isOpen` still
    // says yes until the test clears that.
    closed = () => options.closed?.()
    return editor
  },
}))
keepSelection(selection)
initializeFileUploads()
// Awaited at the top level, so the module counts as loaded once opening has finished, and a
// failure here fails the import.
await library.open()
