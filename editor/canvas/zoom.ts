// How large the page shows on the canvas: as large as fits, or in percent of its own 1600 units.

import { $ } from '../../common/ui-actions.ts'
import { finishCanvasText } from '../canvas-text/writing.ts'

const wholePage = 'fit'

/** Answers how the whole page shows again. */
export function createZoom(): () => void {
  const select = $<HTMLSelectElement>('#slide-canvas-zoom')
  const well = $('.slide-canvas-well')

  function updateCanvasZoom(): void {
    finishCanvasText()
    if (select.value === wholePage) well.style.removeProperty('--canvas-width')
    else well.style.setProperty('--canvas-width', `${Number(select.value) * 16}px`)
    well.scrollTo(0, 0)
  }
  select.addEventListener('change', updateCanvasZoom)

  return () => {
    if (select.value === wholePage) return
    select.value = wholePage
    updateCanvasZoom()
  }
}
