// What the document library is given, and through it the slide editor.

import { screens } from '../../output/screens.ts'
import { createPresentationControls } from '../../presentations/console.ts'
import { shell } from '../shell-state.ts'
import { syncBoothLayout } from '../workbench.ts'

export function createPresentations(): void {
  shell.presentation = createPresentationControls({
    screens,
    onBoothVisibility: visible => syncBoothLayout(visible),
  })
}
