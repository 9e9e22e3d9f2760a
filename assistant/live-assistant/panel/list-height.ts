// The height of the list: as much as the drawer leaves, until the operator sets one.

import { $ } from '../../../common/ui-actions.ts'

const minHeight = 40
const maxHeight = 400
const step = 50
/** From the corner of the list, where it can be dragged. */
const handleSize = 18

export function setupListHeight(): void {
  const area = $('#assistant-viewport')
  let height: number | undefined

  function set(pixels: number): void {
    height = pixels
    area.style.height = `${pixels}px`
    area.dataset.sized = ''
  }

  const change = (delta: number) => set(Math.min(maxHeight, Math.max(minHeight, (height ?? area.offsetHeight) + delta)))

  $('#assistant-height-less').addEventListener('click', () => change(-step))
  $('#assistant-height-more').addEventListener('click', () => change(step))
  area.addEventListener('pointerdown', ({ clientX, clientY }) => {
    const { right, bottom } = area.getBoundingClientRect()
    if (right - clientX <= handleSize && bottom - clientY <= handleSize) set(area.offsetHeight)
  })
  window.addEventListener('pointerup', () => {
    if (height !== undefined && area.offsetHeight) height = area.offsetHeight
  })
}
