// The part of the inspector with the fields for a page's title and body, and the ways that lead there.

import { $, moveAlong } from '../../common/ui-actions.ts'
import { finishCanvasText } from '../canvas-text/writing.ts'
import { session } from '../given.ts'
import { revealInspectorSection, setInspectorVisible, showTools } from '../inspector/modes.ts'
import { clearSelection } from '../object-editor.ts'
import { setFormatTarget } from '../page-text/format-state.ts'
import type { FormatTarget, PageTextField } from '../types.ts'

/** Shows the field for the title or the body in the inspector. */
export function revealPageText(field: PageTextField): void {
  const section = $<HTMLDetailsElement>('.slide-page-text-fallback')
  setInspectorVisible(true)
  showTools('text')
  // 'title' becomes the target 'titleStyle', 'body' becomes 'bodyStyle'.
  setFormatTarget(`${field}Style`)
  section.open = true
  revealInspectorSection(section)
}

export function closePageText(): void {
  $<HTMLDetailsElement>('.slide-page-text-fallback').open = false
}

export function setupPageTextSection(): void {
  for (const field of ['title', 'body'] as const) {
    const control = $(`#slide-${field}`)
    control.addEventListener('focus', () => {
      // Writing in the inspector's field is about the whole page text, so selected letters and the
      // selection of the object editor are dropped before the field is revealed.
      session.selectedLetters = undefined
      clearSelection()
      revealPageText(field)
    })
    $(`#slide-layout-edit-${field}`).addEventListener('click', () => {
      if (!session.isReady()) return
      finishCanvasText()
      // Has to come before the focus: a control inside closed details can't take it. The focus
      // listener above then runs the same reveal again, which sets the same target.
      revealPageText(field)
      control.focus()
    })
  }
  $('#slide-layout-edit-image').addEventListener('click', () => {
    // Passes the click on to the file control, but only for the 'feature' layout and while the
    // session isn't busy.
    if (!session.busy && session.slide()?.layout === 'feature') $('#slide-layout-image-file').click()
  })
  const targets = $('#slide-format-target-options')
  // One listener serves the whole group. closest also finds the option when something inside it
  // was pressed; a press between options changes nothing.
  targets.addEventListener('click', ({ target }) => {
    const chosen = target instanceof Element && target.closest<HTMLElement>('[data-format-target]')
    if (chosen) setFormatTarget(chosen.dataset.formatTarget as FormatTarget)
  })
  moveAlong(targets)
}
