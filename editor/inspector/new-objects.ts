// Text boxes and shapes as they come onto a page.

import { t } from '../../common/i18n.ts'
import type { CatalogItem } from '../../slides/slide-shapes.ts'
import { addedTextColor } from '../../slides/slide-style.ts'
import type { Slide, SlideObject } from '../../slides/types.ts'

export function newTextBox(slide: Slide): SlideObject {
  return {
    kind: 'text',
    name: t('新增文字'),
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
  }
}

export function newShape({ id, name, line, icon }: CatalogItem): SlideObject {
  const isLine = line && !icon
  return {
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
    ...(id === 'line' && { lineHorizontal: true }),
  }
}
