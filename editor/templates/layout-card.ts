// The card in the inspector that shows the layout of the current page.

import { t } from '../../common/i18n.ts'
import { $, element } from '../../common/ui-actions.ts'
import type { AspectRatio, Slide } from '../../slides/types.ts'
import type { Editor, TemplateOperations } from '../types.ts'
import { type LayoutEntry, type Layouts, showExample } from './layout-examples.ts'

export function createLayoutCard(
  { session }: Editor,
  layoutsFor: (slide: Slide, ratio: AspectRatio) => Layouts,
): Pick<TemplateOperations, 'syncLayoutCard'> {
  const card = $('#slide-layout-change')
  const name = $('#slide-current-layout')
  const picture = $('#slide-layout-edit-image')
  let cardPreview: LayoutEntry | undefined
  return {
    syncLayoutCard(slide) {
      const layouts = layoutsFor(slide, slide.aspectRatio ?? session.model?.aspectRatio ?? '16:9')
      const entry = layouts.get(slide.layout) ?? layouts.get('center')!
      name.textContent = entry.label
      picture.hidden = slide.layout !== 'feature'
      picture.textContent = slide.image ? t('替换图片') : t('添加图片')
      if (entry === cardPreview) return
      cardPreview = entry
      const canvas = element('canvas')
      canvas.ariaHidden = 'true'
      card.querySelector('canvas')!.replaceWith(canvas)
      showExample(canvas, entry)
    },
  }
}
