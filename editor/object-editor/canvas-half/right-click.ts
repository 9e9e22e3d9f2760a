// The right click on the canvas: for the object that lies there, the text of the page, or the page itself.

import { t } from '../../../common/i18n.ts'
import type { SlideCanvas } from '../../../slides/slide-objects.ts'
import { options } from '../given.ts'
import { objectsAt, regionAt } from './hit-test.ts'
import { closeMenu, openMenu } from './menu.ts'
import { pasteEntry } from './object-menu.ts'
import { pagePoint } from './place.ts'
import { selectedObject } from './selected.ts'
import { selectObject } from './selection.ts'

export function setupRightClick(): void {
  const canvas: SlideCanvas = options.canvas
  canvas.addEventListener('contextmenu', event => {
    event.preventDefault()
    const slide = options.getSlide()
    // Without a button it comes from the keyboard, which has a rule of its own.
    if (event.button < 0 || options.isBusy() || !slide) return
    const point = pagePoint(canvas, slide, event)
    const overlapping = objectsAt(slide, point)
    const current = selectedObject()
    const target = overlapping.find(object => object === current) ?? overlapping[0]
    selectObject(target?.id)
    const { clientX, clientY } = event
    if (target) return openMenu(clientX, clientY, undefined, { overlapping })
    closeMenu()
    const region = regionAt(canvas.editableRegions, point)
    if (region) options.baseMenu(region, event)
    else openMenu(clientX, clientY, [pasteEntry()], { name: t('画布') })
  })
}
