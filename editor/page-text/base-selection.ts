// Selecting the title or body of a page on the canvas, or the page itself.

import { $ } from '../../common/ui-actions.ts'
import type { TextRegion } from '../../slides/slide-objects.ts'
import { syncBaseSelection } from '../canvas/overlays.ts'
import { session } from '../given.ts'
import { syncFloatingTools } from '../inspector/floating-tools.ts'
import { showTools } from '../inspector/modes.ts'
import { clearSelection } from '../object-editor.ts'
import { animationPanel } from '../slide-animation-panel.ts'
import { setFormatTarget } from './format-state.ts'

/** Selects a text of the page on the canvas, or without one the page itself. */
export function selectBase(region?: Pick<TextRegion, 'field'>): void {
  // Several objects may be selected, of which none is the current one.
  if (region) clearSelection()
  session.selectedLetters = undefined
  session.selectedBaseField = region?.field
  syncBaseSelection()
  $<HTMLDetailsElement>('.slide-page-text-fallback').open = false
  if (region) setFormatTarget(`${region.field}Style`)

  const mode = $('#slide-editor').dataset.inspector
  if (mode === 'notes') return
  if (mode === 'animation') {
    animationPanel.refresh()
    return
  }
  if (region) {
    showTools('text')
    $('#slide-inspector').scrollTop = 0
  } else showTools('page')
  syncFloatingTools()
}
