// What the editor lays over the page on the canvas: the outline of the selected page text, and places to click where a
// title, a text or a picture is missing. Their places are in page units.

import { t } from '../../common/i18n.ts'
import { $, button, element } from '../../common/ui-actions.ts'
import { objectsAt } from '../object-editor/canvas-half/hit-test.ts'
import { pagePoint, placeOnPage } from '../object-editor/canvas-half/place.ts'
import type { CanvasOperations, Editor, EditorCanvas, ScreenPoint } from '../types.ts'

type OverlayOperations = Pick<CanvasOperations, 'syncBaseSelection' | 'syncEmptyPlaceholders'>

export function createOverlays(editor: Editor, canvas: EditorCanvas): OverlayOperations {
  const { session } = editor
  const host = canvas.parentElement!
  const outline = element('div', 'slide-base-selection')
  outline.hidden = true
  outline.ariaHidden = 'true'

  /** The canvas may still show the page before. */
  const isCurrent = () => canvas.slotsFor !== undefined && canvas.slotsFor === session.slide()
  const slotOf = (field: string) => canvas.placeholderRegions?.find(region => region.field === field)

  function begin(field: string): void {
    const region = slotOf(field)
    if (!region || session.busy || !isCurrent()) return
    if (region.field === 'image') $('#slide-layout-image-file').click()
    else editor.operations.editBaseText(region.field)
  }

  const placeholders = (
    [
      ['title', t('单击添加标题')],
      ['body', t('单击添加正文')],
      ['image', t('添加图片')],
    ] as const
  ).map(([field, label]) => {
    const placeholder = button('', () => begin(field), 'slide-canvas-placeholder')
    placeholder.append(element('span', undefined, label))
    placeholder.dataset.field = field
    placeholder.hidden = true
    return { field, placeholder }
  })
  host.append(outline, ...placeholders.map(({ placeholder }) => placeholder))

  /** Where the pointer was last seen over the page. */
  let pointer: ScreenPoint | undefined

  /** The buttons lie above the whole page: where an object covers one, the press is meant for the object. */
  function followPointer(): void {
    const slide = session.slide()
    const covering = slide && pointer ? objectsAt(slide, pagePoint(canvas, slide, pointer)) : []
    host.toggleAttribute('data-over-object', covering.length > 0)
  }
  host.addEventListener(
    'pointermove',
    ({ clientX, clientY }) => {
      pointer = { clientX, clientY }
      followPointer()
    },
    { capture: true },
  )

  return {
    syncBaseSelection() {
      const slide = session.slide()
      const region = isCurrent() && canvas.editableRegions?.find(({ field }) => field === session.selectedBaseField)
      outline.hidden = !region
      if (region && slide) placeOnPage(outline, region, slide)
    },
    syncEmptyPlaceholders(slide) {
      const canBegin = canvas.slotsFor === slide && !host.querySelector('.slide-canvas-writing')
      for (const { field, placeholder } of placeholders) {
        const region = canBegin && (field === 'image' || !slide[field].trim()) ? slotOf(field) : undefined
        placeholder.hidden = !region
        if (!region) continue
        placeOnPage(placeholder, region, slide)
        if (region.field !== 'image') placeholder.style.color = region.color
      }
      followPointer()
    },
  }
}
