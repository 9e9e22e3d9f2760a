// The card in the inspector that shows the layout of the current page.

import { t } from '../../common/i18n.ts'
import { $, element } from '../../common/ui-actions.ts'
import type { Slide } from '../../slides/types.ts'
import { session } from '../given.ts'
import { type LayoutEntry, layoutsFor, showExample } from './layout-examples.ts'

/**
 * Shows the current page's layout by name and example, and redraws the example only when its entry
 * changes. layoutsFor answers with the same entries while theme, colour and shape stay, so
 * comparing by identity is enough.
 */
let cardPreview: LayoutEntry | undefined

export function syncLayoutCard(slide: Slide): void {
  const picture = $('#slide-layout-edit-image')
  const layouts = layoutsFor(slide, slide.aspectRatio ?? session.model?.aspectRatio ?? '16:9')
  // A layout that is not in the list is shown as center.
  const entry = layouts.get(slide.layout) ?? layouts.get('center')!
  $('#slide-current-layout').textContent = entry.label
  picture.hidden = slide.layout !== 'feature'
  picture.textContent = slide.image ? t('替换图片') : t('添加图片')
  if (entry === cardPreview) return
  cardPreview = entry
  const canvas = element('canvas')
  canvas.ariaHidden = 'true'
  $('#slide-layout-change').querySelector('canvas')!.replaceWith(canvas)
  showExample(canvas, entry)
}
