// Keeps the focus inside the editor: a control that is disabled or goes would drop it where no key is heard.

import { $ } from '../../common/ui-actions.ts'
import type { Editor } from '../types.ts'

export interface FocusKeeper {
  /** Focuses the control if it can take the focus, else the canvas or the current card. */
  focus(control?: Element | null): void
  /** Runs the action; a focus that it drops goes back to where it was. */
  keep(action: () => void): void
  /** The answer gives a dropped focus back to the control that has it now. */
  remember(): () => void
}

export function createFocusKeeper(editor: Editor): FocusKeeper {
  const panel = $('#slide-editor')
  const canvas = $('#slide-editor-preview')

  /** The page's active element stays a disabled or hidden one until the next frame. */
  function isDropped(): boolean {
    const focused = document.activeElement
    return !focused || focused === document.body || focused.matches(':disabled') || !focused.checkVisibility()
  }

  function focus(control?: Element | null): void {
    const before = document.activeElement
    for (const candidate of [control, canvas, editor.operations.currentCard(), panel]) {
      if (!(candidate instanceof HTMLElement) || candidate === document.body) continue
      candidate.focus({ preventScroll: true })
      // Some controls hand the focus on to a widget in front of them, so only the outcome tells.
      const now = document.activeElement
      if (!isDropped() && (now === candidate || now !== before)) return
    }
  }

  function remember(): () => void {
    const before = document.activeElement
    return () => {
      if (!panel.hidden && isDropped()) focus(before)
    }
  }

  // Many buttons disable themselves: the last page has no next one.
  panel.addEventListener('click', () => {
    if (!panel.hidden && !editor.session.busy && isDropped()) focus()
  })

  return {
    focus,
    remember,
    keep(action) {
      const giveBack = remember()
      action()
      giveBack()
    },
  }
}
