// Where scripture and songs are chosen: in the panel that adds pages, or in the inspector for the canvas.

import { $ } from '../../common/ui-actions.ts'
import { finishCanvasText } from '../canvas-text/writing.ts'
import { session } from '../given.ts'
import { openTools, setInspectorVisible, showTools } from '../inspector/modes.ts'
import { chooseSource, showDeckAdd } from './add-pages.ts'
import { hideDeckAdd, hideInsertPanel, hideOutline, renderInsertKind } from './hide-panels.ts'
import { loadInsertLibrary } from './insert-picker.ts'
import { insertState } from './insert-state.ts'

/**
 * Set by both ways of opening the panel, so that leave knows where the focus belongs.
 */
let insertOpener: HTMLElement | undefined

/** Gives the focus to what opened the panel. */
function leave(): void {
  hideInsertPanel()
  chooseSource()
  session.focus(insertOpener)
}

function openForPages(button: HTMLButtonElement): void {
  const panel = $('#slide-insert-panel')
  const kindSelect = $<HTMLSelectElement>('#slide-insert-kind')
  const kind = button.dataset.insertKind!
  // Pressing the button of the kind that is already open does nothing, which keeps the choice made
  // so far.
  if (!session.isReady() || (!panel.hidden && kindSelect.value === kind)) return
  insertOpener = button
  hideOutline()
  showDeckAdd()
  // Has to be visible before the event below, because the input listener doesn't load a library
  // for a hidden panel.
  panel.hidden = false
  kindSelect.value = kind
  // Setting the value in code fires no event. This one runs renderInsertKind and loads the
  // library.
  kindSelect.dispatchEvent(new Event('input'))
  $('#slide-insert-heading').focus({ preventScroll: true })
}

/** Scripture or lyrics for the canvas, in the inspector. */
export function openResource(kind: 'scripture' | 'lyrics'): void {
  const panel = $('#slide-insert-panel')
  const kindSelect = $<HTMLSelectElement>('#slide-insert-kind')
  if (!session.isReady()) return
  const title = $('#slide-inspector-title')
  // Already open for this kind: the library and selection are kept and just the focus moves.
  if (insertState.insertToCanvas && kindSelect.value === kind) {
    setInspectorVisible(true)
    const field = panel.querySelector<HTMLElement>('#slide-scripture-search, #slide-insert-song')
    ;(field ?? title).focus()
    return
  }
  finishCanvasText()
  hideInsertPanel()
  hideOutline()
  hideDeckAdd()
  // Must be set before the library loads, since the picker reads it to choose between the canvas
  // picker and the page browser.
  insertState.insertToCanvas = true
  // No event is sent here; the library is loaded directly at the end instead.
  kindSelect.value = kind
  insertOpener = $('#slide-insert-menu-toggle')
  // Moves the one panel into the inspector, with its listeners, rather than making a second.
  $('#slide-rich-toolbar').before(panel)
  panel.setAttribute('aria-labelledby', title.id)
  panel.hidden = false
  openTools('resource')
  // loadInsertLibrary looks for the focus here: if it is still on the title when the library
  // arrives, it goes on to the search field.
  title.focus({ preventScroll: true })
  void loadInsertLibrary()
}

function closeResource(): void {
  showTools('text')
  $('#slide-insert-menu-toggle').focus()
}

export function setupInsertPanel(): void {
  const panel = $('#slide-insert-panel')
  const kindSelect = $<HTMLSelectElement>('#slide-insert-kind')
  for (const button of document.querySelectorAll<HTMLButtonElement>('[data-insert-kind]')) {
    button.addEventListener('click', () => openForPages(button))
  }
  kindSelect.addEventListener('input', () => {
    renderInsertKind()
    if (session.model && !panel.hidden) void loadInsertLibrary()
  })
  $('#slide-insert-close').addEventListener('click', leave)
  $('#slide-resource-close').addEventListener('click', closeResource)
  // In the inspector heading and close button stand beside the panel, and the heading has the focus at first.
  for (const area of [panel, $('.slide-inspector-header')]) {
    area.addEventListener('keydown', event => {
      // While text is being composed, Escape belongs to the input method, and while the session is
      // busy the panel stays open.
      if (event.key !== 'Escape' || event.defaultPrevented || event.isComposing || session.busy) return
      // The inspector header lies outside the panel, so Escape there counts just while the panel
      // serves the canvas.
      if (area !== panel && !insertState.insertToCanvas) return
      event.preventDefault()
      event.stopPropagation()
      if (insertState.insertToCanvas) closeResource()
      else leave()
    })
  }
}
