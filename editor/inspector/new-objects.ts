// Text boxes and shapes as they come onto a page.

import { t } from '../../common/i18n.ts'
import { activeObjects, slidePageSize } from '../../slides/slide-geometry.ts'
import type { CatalogItem } from '../../slides/slide-shapes.ts'
import { addedTextColor } from '../../slides/slide-style.ts'
import type { Box, Slide, SlideObject } from '../../slides/types.ts'

const offset = 24

/** A new object doesn't hide the last one: it moves on while one stands there, as long as there is page left. */
function freePlace<T extends Box>(slide: Slide, object: T): T {
  const others = activeObjects(slide)
  const { height } = slidePageSize(slide)
  const place = { ...object }
  while (others.some(({ x, y }) => x === place.x && y === place.y) && place.y + place.height + offset <= height) {
    place.x += offset
    place.y += offset
  }
  return place
}

/** Without a name: the list of layers shows its words. */
export function newTextBox(slide: Slide): SlideObject {
  return freePlace(slide, {
    kind: 'text',
    text: t('输入文字'),
    x: 120,
    y: 120,
    width: 700,
    height: 160,
    rotation: 0,
    style: {
      font: 'auto',
      size: 48,
      color: addedTextColor(slide),
      align: 'left',
      weight: '400',
      lineHeight: 1.3,
    },
  })
}

export function newShape(slide: Slide, { id, name, line, icon }: CatalogItem): SlideObject {
  const isLine = line && !icon
  return freePlace(slide, {
    kind: 'shape',
    name: t(name),
    shape: id,
    text: '',
    x: 160,
    y: 160,
    width: icon || id === 'ellipse' ? 220 : 400,
    height: isLine ? 68 : 220,
    rotation: 0,
    fill: line ? 'none' : '#dbe6fa',
    stroke: '#405684',
    strokeWidth: icon ? 11 : isLine ? 5 : 2,
    verticalAlign: 'middle',
    style: { align: 'center' },
    ...(id === 'line' && { lineHorizontal: true }),
  })
}
