// The shape of pages: one list for the open document, which first shows what would become of it, and one for the next
// new document, which follows the screen.

import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import type { AspectRatio } from '../../slides/types.ts'
import type { Editor, InspectorOperations } from '../types.ts'
import { createRatioDialog } from './page-ratio/dialog.ts'

type RatioOperations = Pick<InspectorOperations, 'recommendRatio' | 'recommendedRatio' | 'syncPageRatio'>

/** Of the first chosen screen, which may not be open yet; 0 without any. */
async function screenRatio(): Promise<number> {
  const shownRatio = Number($('#preview').style.getPropertyValue('--projection-ratio'))
  try {
    const { displays, targetIds } = await window.projectionWindowControl.status()
    const display = displays.find(({ id }) => id === targetIds[0])
    return display ? display.width / display.height : shownRatio
  } catch {
    return shownRatio
  }
}

const nearestRatio = (ratio: number): AspectRatio =>
  ratio > 0 && Math.abs(ratio - 4 / 3) < Math.abs(ratio - 16 / 9) ? '4:3' : '16:9'

export function createPageRatio(editor: Editor): RatioOperations {
  const { session } = editor
  const documentList = $<HTMLSelectElement>('#slide-page-ratio')
  const newDocumentList = $<HTMLSelectElement>('#slide-new-page-ratio')
  const showConversion = createRatioDialog(editor)
  let recommendedRatio: AspectRatio = '16:9'
  let recommendationVersion = 0

  const currentRatio = () => session.model?.aspectRatio ?? '16:9'
  const syncPageRatio = () => {
    documentList.value = currentRatio()
  }
  documentList.addEventListener('change', () => {
    const chosen = documentList.value as AspectRatio
    // The document keeps its shape until the change is applied.
    syncPageRatio()
    if (session.isReady() && chosen !== currentRatio()) showConversion(currentRatio(), chosen)
  })
  newDocumentList.addEventListener('change', () => {
    recommendedRatio = newDocumentList.value as AspectRatio
    recommendationVersion++
  })

  return {
    syncPageRatio,
    recommendedRatio: () => recommendedRatio,
    async recommendRatio() {
      const version = ++recommendationVersion
      const ratio = await screenRatio()
      if (version !== recommendationVersion) return
      recommendedRatio = nearestRatio(ratio)
      newDocumentList.value = recommendedRatio
      $('#slide-ratio-recommendation').textContent =
        ratio > 0 ? t('根据所选大屏推荐 {0}', [recommendedRatio]) : t('未检测到大屏，默认 16:9')
    },
  }
}
