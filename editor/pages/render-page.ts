// Shows the current page in every tool, in the order in which they build on one another.

import { $ } from '../../common/ui-actions.ts'
import type { Editor } from '../types.ts'

export function renderPage({ session, operations }: Editor, focusPage = false): void {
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
  operations.renderPageNavigation(focusPage)
  if (!session.viewingGroupPages) operations.refreshPreview()
}
