// Shows the current page in every tool, in the order in which they build on one another.

import { whenChanged } from '../common/signals.ts'
import { $ } from '../common/ui-actions.ts'
import { syncBackground } from './backgrounds.ts'
import { syncBaseSelection, syncEmptyPlaceholders } from './canvas/overlays.ts'
import { syncPageMedia } from './canvas/page-media.ts'
import { refreshPreview } from './canvas/preview.ts'
import { syncDeckSettings } from './deck-settings.ts'
import { session } from './given.ts'
import { syncContext } from './insertion/add-pages.ts'
import { updateOutline } from './insertion/outline.ts'
import { syncSpeakerNotes } from './inspector/notes.ts'
import { syncPageRatio } from './inspector/page-ratio.ts'
import { syncSlideSourceControls } from './inspector/source-modes.ts'
import { loadObjects } from './object-editor.ts'
import { syncPageCommands } from './page-commands/page-options.ts'
import { setFormatTarget } from './page-text/format-state.ts'
import { syncPageFields } from './page-text/page-fields.ts'
import { renderPageNavigation, revealGroup } from './pages/navigation.ts'
import { shown } from './pages/render-page.ts'
import { syncPagePicture } from './pictures.ts'
import { animationPanel } from './slide-animation-panel.ts'

/**
 * Starts with what belonged to the page before, then fills the tools one by one. The order of the
 * calls matters, so a new tool belongs after those it builds on.
 */
function showPage({ takesFocus = false, isRestored = false }: typeof shown.page): void {
  const slide = session.slide()
  if (!slide) return
  // Ends a trial that may still run for the page before, and redraws the animation panel if it is
  // visible.
  animationPanel.stopPreview()
  // Without groups there are no group pages to look at, so the view falls back to the single page.
  if (!session.model?.groups?.length) session.viewingGroupPages = false
  // A text selected on the former page means nothing here, and is forgotten before the selection
  // is drawn.
  session.selectedBaseField = undefined
  syncBaseSelection()
  session.syncSpeaker()
  syncSpeakerNotes()
  syncDeckSettings(slide)
  syncPageRatio()
  syncPageMedia(slide)
  syncEmptyPlaceholders(slide)
  syncPageFields(slide)
  loadObjects()
  syncSlideSourceControls(slide)
  $('#slide-design-controls').hidden = slide.sourceMode !== undefined
  syncPageCommands(slide)
  // Formatting starts at the body again, whatever text it was aimed at before.
  setFormatTarget('bodyStyle')
  syncBackground()
  syncPagePicture(slide)
  $('#slide-rich-status').textContent = ''
  syncContext()
  updateOutline()
  renderPageNavigation(takesFocus)
  // While the pages of a group are viewed the preview isn't refreshed. A restored state brings its
  // group into view instead.
  if (!session.viewingGroupPages) refreshPreview()
  else if (isRestored) revealGroup()
}

export function setupShownPage(): void {
  whenChanged(() => shown.page, showPage)
}
