// The shape of pages: one list for the open document, which first shows what would become of it, and one for the next
// new document, which follows the screen.

import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import type { AspectRatio } from '../../slides/types.ts'
import { session } from '../given.ts'
import { openRatioDialog } from './page-ratio/dialog.ts'

/** A console's own display of this shape or wider is a laptop's, and says nothing about the hall. */
const laptopRatio = 1.4

/** Of the first chosen screen, which may not be open yet; 0 without any. */
async function screenRatio(): Promise<number> {
  const shownRatio = Number($('#preview').style.getPropertyValue('--projection-ratio'))
  try {
    const { displays, targetIds } = await window.projectionWindowControl.status()
    const display = displays.find(({ id }) => id === targetIds[0])
    const ratio = display ? display.width / display.height : shownRatio
    return display?.console && ratio >= laptopRatio ? 0 : ratio
  } catch {
    return shownRatio
  }
}

const nearestRatio = (ratio: number): AspectRatio =>
  ratio > 0 && Math.abs(ratio - 4 / 3) < Math.abs(ratio - 16 / 9) ? '4:3' : '16:9'

let recommended: AspectRatio = '16:9'
let recommendationVersion = 0
const currentRatio = () => session.model?.aspectRatio ?? '16:9'

/** The shape of the open document, in its settings. */
export function syncPageRatio(): void {
  $<HTMLSelectElement>('#slide-page-ratio').value = currentRatio()
}

export const recommendedRatio = (): AspectRatio => recommended

/** Asks the chosen screen for the shape of new documents. */
export async function recommendRatio(): Promise<void> {
  const version = ++recommendationVersion
  const ratio = await screenRatio()
  if (version !== recommendationVersion) return
  recommended = nearestRatio(ratio)
  $<HTMLSelectElement>('#slide-new-page-ratio').value = recommended
  $('#slide-ratio-recommendation').textContent =
    ratio > 0 ? t('根据所选大屏推荐 {0}', [recommended]) : t('未检测到大屏，默认 16:9')
}

export function setupPageRatio(): void {
  const documentList = $<HTMLSelectElement>('#slide-page-ratio')
  const newDocumentList = $<HTMLSelectElement>('#slide-new-page-ratio')

  documentList.addEventListener('change', () => {
    const chosen = documentList.value as AspectRatio
    // The document keeps its shape until the change is applied.
    syncPageRatio()
    if (session.isReady() && chosen !== currentRatio()) openRatioDialog(currentRatio(), chosen)
  })
  newDocumentList.addEventListener('change', () => {
    recommended = newDocumentList.value as AspectRatio
    recommendationVersion++
  })
}
