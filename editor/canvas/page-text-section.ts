// The part of the inspector with the fields for a page's title and body, and the ways that lead there.

import { $, moveAlong } from '../../common/ui-actions.ts'
import { finishCanvasText } from '../canvas-text/writing.ts'
import type { CanvasOperations, Editor, FormatTarget, PageTextField } from '../types.ts'

export interface PageTextSection {
  operations: Pick<CanvasOperations, 'revealPageText'>
  close(): void
}

export function createPageTextSection(editor: Editor): PageTextSection {
  const { session } = editor
  const section = $<HTMLDetailsElement>('.slide-page-text-fallback')
  const fields: Record<PageTextField, HTMLElement> = { title: $('#slide-title'), body: $('#slide-body') }

  function revealPageText(field: PageTextField): void {
    const { operations } = editor
    operations.setInspectorVisible(true)
    operations.showTools('text')
    operations.setFormatTarget(`${field}Style`)
    section.open = true
    operations.revealInspectorSection(section)
  }

  for (const field of ['title', 'body'] as const) {
    fields[field].addEventListener('focus', () => {
      session.selectedLetters = undefined
      editor.operations.objectEditor.clear()
      revealPageText(field)
    })
    $(`#slide-layout-edit-${field}`).addEventListener('click', () => {
      if (!session.isReady()) return
      finishCanvasText()
      revealPageText(field)
      fields[field].focus()
    })
  }
  $('#slide-layout-edit-image').addEventListener('click', () => {
    if (!session.busy && session.slide()?.layout === 'feature') $('#slide-layout-image-file').click()
  })

  const targets = $('#slide-format-target-options')
  targets.addEventListener('click', ({ target }) => {
    const chosen = target instanceof Element && target.closest<HTMLElement>('[data-format-target]')
    if (chosen) editor.operations.setFormatTarget(chosen.dataset.formatTarget as FormatTarget)
  })
  moveAlong(targets)

  return {
    operations: { revealPageText },
    close() {
      section.open = false
    },
  }
}
