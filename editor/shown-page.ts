// Shows the current page in every tool, in the order in which they build on one another.

import { whenChanged } from '../common/signals.ts'
import { $ } from '../common/ui-actions.ts'
import { editor, session } from './given.ts'
import { renderPageNavigation, revealGroup } from './pages/navigation.ts'
import { shown } from './pages/render-page.ts'

function showPage({ takesFocus = false, isRestored = false }: typeof shown.page): void {
  const { operations } = editor
  const slide = session.slide()
  if (!slide) return
  operations.animationPanel.stopPreview()
  if (!session.model?.groups?.length) session.viewingGroupPages = false
  session.selectedBaseField = undefined
  operations.syncBaseSelection()
  session.syncSpeaker()
  operations.syncSpeakerNotes()
  operations.syncDeckSettings(slide)
  operations.syncPageRatio()
  operations.syncPageMedia(slide)
  operations.syncEmptyPlaceholders(slide)
  operations.syncPageFields(slide)
  operations.objectEditor.load()
  operations.syncSlideSourceControls(slide)
  $('#slide-design-controls').hidden = slide.sourceMode !== undefined
  operations.syncPageCommands(slide)
  operations.setFormatTarget('bodyStyle')
  operations.syncBackground()
  operations.syncPagePicture(slide)
  operations.updateOutline()
  renderPageNavigation(takesFocus)
  if (!session.viewingGroupPages) operations.refreshPreview()
  else if (isRestored) revealGroup()
}

export function setupShownPage(): void {
  whenChanged(() => shown.page, showPage)
}
