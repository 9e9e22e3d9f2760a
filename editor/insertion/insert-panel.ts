// Where scripture and songs are chosen: in the panel that adds pages, or in the inspector for the canvas.

import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import { finishCanvasText } from '../canvas-text/writing.ts'
import type { Editor, InsertionOperations, InsertState } from '../types.ts'
import type { AddPages } from './add-pages.ts'
import { chosenKind, type InsertPicker, kindNames } from './insert-picker.ts'

type PanelOperations = Pick<InsertionOperations, 'openResource' | 'closeInsertPanel' | 'renderInsertKind'>

export function createInsertPanel(
  editor: Editor,
  state: InsertState,
  { picker, addPages }: { picker: InsertPicker; addPages: AddPages },
): PanelOperations {
  const { session } = editor
  const panel = $('#slide-insert-panel')
  const kindSelect = $<HTMLSelectElement>('#slide-insert-kind')
  const heading = $('#slide-insert-heading')
  const canvasOpener = $('#slide-insert-menu-toggle')
  const kindButtons = [...document.querySelectorAll<HTMLButtonElement>('[data-insert-kind]')]
  let insertOpener: HTMLElement | undefined

  function renderInsertKind(): void {
    const kind = chosenKind()
    for (const button of kindButtons) {
      button.ariaExpanded = String(!panel.hidden && !state.insertToCanvas && button.dataset.insertKind === kind)
    }
    heading.textContent = t('插入{0}页', [kindNames()[kind]])
  }

  function closeInsertPanel(focus = true): void {
    picker.close()
    panel.hidden = true
    if (state.insertToCanvas) {
      state.insertToCanvas = false
      state.insertLibrary = undefined
      $('#slide-outline-panel').before(panel)
      panel.setAttribute('aria-labelledby', heading.id)
    }
    renderInsertKind()
    if (!focus) return
    addPages.chooseSource()
    session.focus(insertOpener)
  }

  function openForPages(button: HTMLButtonElement): void {
    const { operations } = editor
    const kind = button.dataset.insertKind!
    if (!session.isReady() || (!panel.hidden && kindSelect.value === kind)) return
    insertOpener = button
    operations.closeOutline(false)
    operations.showDeckAdd()
    panel.hidden = false
    kindSelect.value = kind
    kindSelect.dispatchEvent(new Event('input'))
    heading.focus({ preventScroll: true })
  }

  function openResource(kind: 'scripture' | 'lyrics'): void {
    if (!session.isReady()) return
    const { operations } = editor
    const title = $('#slide-inspector-title')
    if (state.insertToCanvas && kindSelect.value === kind) {
      operations.setInspectorVisible(true)
      const field = panel.querySelector<HTMLElement>('#slide-scripture-search, #slide-insert-song')
      ;(field ?? title).focus()
      return
    }
    finishCanvasText()
    closeInsertPanel(false)
    operations.closeOutline(false)
    operations.closeDeckAdd(false)
    state.insertToCanvas = true
    kindSelect.value = kind
    insertOpener = canvasOpener
    $('#slide-rich-toolbar').before(panel)
    panel.setAttribute('aria-labelledby', title.id)
    panel.hidden = false
    operations.openTools('resource')
    title.focus({ preventScroll: true })
    void operations.loadInsertLibrary()
  }

  for (const button of kindButtons) button.addEventListener('click', () => openForPages(button))
  kindSelect.addEventListener('input', () => {
    renderInsertKind()
    if (session.model && !panel.hidden) void editor.operations.loadInsertLibrary()
  })
  $('#slide-insert-close').addEventListener('click', () => closeInsertPanel())

  function closeResource(): void {
    editor.operations.showTools('text')
    canvasOpener.focus()
  }
  $('#slide-resource-close').addEventListener('click', closeResource)
  // In the inspector heading and close button stand beside the panel, and the heading has the focus at first.
  for (const area of [panel, $('.slide-inspector-header')]) {
    area.addEventListener('keydown', event => {
      if (event.key !== 'Escape' || event.defaultPrevented || event.isComposing || session.busy) return
      if (area !== panel && !state.insertToCanvas) return
      event.preventDefault()
      event.stopPropagation()
      if (state.insertToCanvas) closeResource()
      else closeInsertPanel()
    })
  }

  return { openResource, closeInsertPanel, renderInsertKind }
}
