// The slide editor beside the library: documents open in it and come back stored, and the booth opens again after it.

import { interfaceErrorMessage, t } from '../../../common/i18n.ts'
import { $, type FeedbackState, setFeedbackState } from '../../../common/ui-actions.ts'
import { showConsoleSuccess } from '../../../common/widgets/index.ts'
import type { SlideEditor } from '../../../editor/slide-editor.ts'
import type { PresentationDocument } from '../../../slides/types.ts'
import type { Area, EditRequest, Library } from '../area.ts'
import { setupDraftPreview } from '../draft-preview.ts'
import type { Decks } from './decks.ts'
import { readEditable } from './document.ts'
import type { DeckList } from './list.ts'
import { fitTitle } from './names.ts'
import { storeSaved } from './save.ts'

const copyNameLimit = 75

export interface Editing {
  /** Nothing until it has been loaded. */
  editor(): SlideEditor | undefined
  /** A document is being read for the editor. */
  isPreparing(): boolean
  editDocument(copy: boolean, request?: EditRequest): Promise<void>
  openQuick: Library['openQuick']
  forgetReturn(): void
}

export type LoadEditor = () => Promise<Pick<typeof import('../../../editor/slide-editor.ts'), 'setupSlideEditor'>>

interface EditingOptions {
  area: Area
  loadEditor: LoadEditor
  decks: Decks
  list: DeckList
  report(message: string, state?: FeedbackState): void
}

const painted = () => new Promise<void>(resolve => requestAnimationFrame(() => setTimeout(resolve)))

/** What can be pressed to edit a document; the booth has its own two. */
const editButtons = ['#presentation-edit', '#presentation-duplicate', '#booth-edit', '#booth-edit-page']

export function createEditing({ area, loadEditor, decks, list, report }: EditingOptions): Editing {
  const { options, selection } = area
  const buttons = editButtons.map(selector => $<HTMLButtonElement>(selector))
  let editor: SlideEditor | undefined
  let isPreparing = false
  /** The booth opens when the editor closes. */
  let boothReturn = false

  function forgetReturn(): void {
    boothReturn = false
  }

  async function save(document: PresentationDocument, page: number): Promise<void> {
    // Something else may lie over the page, which comes back.
    const deck = await storeSaved(document, page, () => options.lastProjection() ?? options.getScenePpt())
    decks.put(deck)
    const wasHidden = list.reveal(deck)
    selection.select(deck)
    boothReturn = true
    const saved = wasHidden ? '幻灯片已保存到本机。已清除筛选，显示保存的文档。' : '幻灯片已保存到本机。'
    report(t(saved), 'success')
    // A page for the moment is also made, and kept, while other things are on the console.
    if (!options.isActive()) showConsoleSuccess(t(saved))
  }

  function setPreparing(value: boolean): void {
    isPreparing = value
    for (const button of buttons) button.disabled = value
  }

  /** A copy becomes a document of its own with its first save. */
  function copyOf(document: PresentationDocument): PresentationDocument {
    const { speaker, chapter, groups, customShows, liveQueue, aspectRatio, slides, importSource } = document
    const title = fitTitle(document.title, '{0}（副本）', copyNameLimit)
    return {
      title,
      speaker,
      chapter,
      groups,
      customShows,
      liveQueue,
      liveQueueVersion: 0,
      aspectRatio,
      slides,
      importSource,
    }
  }

  async function editDocument(copy: boolean, request: EditRequest = {}): Promise<void> {
    const { fromBooth = false, editCurrentPage = false } = request
    const deck = selection.current()
    if (!deck || isPreparing) return
    const say = (text: string, state: FeedbackState = 'working') =>
      fromBooth ? setFeedbackState($('#booth-feedback'), text, text ? state : '') : report(text, text ? state : '')
    setPreparing(true)
    try {
      if (fromBooth) say(t('正在准备页面编辑…'))
      const document = await readEditable(deck, say)
      if (!document) throw new Error(t('找不到可编辑的幻灯片。'))
      const editor = await loading
      say('')
      const selected = selection.current()
      if (selected?.deckId !== deck.deckId || editor.isOpen() || !options.isActive()) return
      if (fromBooth && !area.booth.isOpen()) return
      area.booth.close()
      if (copy) editor.edit(copyOf(document), 1, { copy })
      else editor.edit(document, selected.page, { editCurrentPage })
      if (fromBooth && editor.isOpen()) boothReturn = true
    } catch (error) {
      if (fromBooth && !area.booth.isOpen()) await area.booth.open({ requireActive: true })
      say(interfaceErrorMessage(error, '无法打开编辑器。'), 'error')
    } finally {
      setPreparing(false)
    }
  }

  function closed(): void {
    if (!boothReturn) return
    forgetReturn()
    if (options.isActive()) void area.booth.open()
  }

  /** The editor is large, so the console's first picture doesn't wait for it. */
  async function setUp(): Promise<SlideEditor> {
    await painted()
    const { setupSlideEditor } = await loadEditor()
    const { findContent, contentLibrary, searchScripture, quickActions } = options
    const draftPreview = setupDraftPreview()
    editor = setupSlideEditor(save, {
      findContent,
      contentLibrary,
      searchScripture,
      quickActions,
      draftPreview,
      closed,
    })
    $('#slide-keep-editing').addEventListener('click', forgetReturn)
    return editor
  }

  // What can be pressed keeps its place from the start on: a press waits for the editor.
  $('#presentation-quick-use').hidden = !options.quickActions
  $('#presentation-edit').addEventListener('click', () => void editDocument(false))
  $('#presentation-duplicate').addEventListener('click', () => void editDocument(true))
  $('#presentation-create').addEventListener('click', async () => {
    await Promise.all([decks.open(), loading])
    // Whoever pressed early may be in another room by now.
    if (editor && !editor.isOpen() && options.isActive()) editor.choose()
  })
  $('#booth-recover').addEventListener('click', () => {
    area.booth.close()
    boothReturn = true
    $('.presentation-recovery').click()
  })
  /** A link that starts the program asks for the editor before it is there. */
  const loading = setUp()
  return {
    editor: () => editor,
    isPreparing: () => isPreparing,
    editDocument,
    async openQuick(opener, given) {
      await loading
      // The running list asks for it from any room.
      if (given || options.isActive()) editor?.openQuick(opener, given)
    },
    forgetReturn,
  }
}
