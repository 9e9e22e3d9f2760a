// How large the page shows on the canvas: as large as fits, or in percent of its own 1600 units.

import { $ } from '../../common/ui-actions.ts'
import { finishCanvasText } from '../canvas-text/writing.ts'

const wholePage = 'fit'

function updateCanvasZoom(): void {
  const { value } = $<HTMLSelectElement>('#slide-canvas-zoom')
  const well = $('.slide-canvas-well')
  finishCanvasText()
  if (value === wholePage) well.style.removeProperty('--canvas-width')
  else well.style.setProperty('--canvas-width', `${Number(value) * 16}px`)
  well.scrollTo(0, 0)
}

/** The whole page shows again. */
export function resetZoom(): void {
  const select = $<HTMLSelectElement>('#slide-canvas-zoom')
  if (select.value === wholePage) return
  select.value = wholePage
  updateCanvasZoom()
}

export function setupZoom(): void {
  $('#slide-canvas-zoom').addEventListener('change', updateCanvasZoom)
}
