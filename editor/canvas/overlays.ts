// What the editor lays over the page on the canvas: the outline of the selected page text, and places to click where a
// title, a text or a picture is missing. Their places are in page units.

import { t } from '../../common/i18n.ts'
import { $, element } from '../../common/ui-actions.ts'
import type { Slide } from '../../slides/types.ts'
import { session } from '../given.ts'
import { objectsAt } from '../object-editor/canvas-half/hit-test.ts'
import { pagePoint, placeOnPage } from '../object-editor/canvas-half/place.ts'
import type { PageTextField, ScreenPoint } from '../types.ts'
import { findCanvas } from './find-canvas.ts'

const findHost = () => findCanvas().parentElement!
const findPlaceholders = () => findHost().querySelectorAll<HTMLElement>('.slide-canvas-placeholder')

/** The canvas may still show the page before. */
const isCurrent = () => {
  const { slotsFor } = findCanvas()
  return slotsFor !== undefined && slotsFor === session.slide()
}
const slotOf = (field: string | undefined) => findCanvas().placeholderRegions?.find(region => region.field === field)

/** What is missing on the page where that was pressed. */
export function missingAt(target: EventTarget | null): PageTextField | 'image' | undefined {
  const placeholder = target instanceof Element && target.closest<HTMLElement>('.slide-canvas-placeholder')
  return placeholder && !session.busy && isCurrent() ? slotOf(placeholder.dataset.field)?.field : undefined
}

/** Where the pointer was last seen over the page. */
let pointer: ScreenPoint | undefined

/** The buttons lie above the whole page: where an object covers one, the press is meant for the object. */
function followPointer(): void {
  const slide = session.slide()
  const covering = slide && pointer ? objectsAt(slide, pagePoint(findCanvas(), slide, pointer)) : []
  findHost().toggleAttribute('data-over-object', covering.length > 0)
}

/** The outline of the selected page text. */
export function syncBaseSelection(): void {
  const outline = $('.slide-base-selection')
  const slide = session.slide()
  const regions = isCurrent() ? findCanvas().editableRegions : undefined
  const region = regions?.find(({ field }) => field === session.selectedBaseField)
  outline.hidden = !region
  if (region && slide) placeOnPage(outline, region, slide)
}

export function syncEmptyPlaceholders(slide: Slide): void {
  const isDrawn = findCanvas().slotsFor === slide
  const isWriting = findHost().querySelector('.slide-canvas-writing') !== null
  const { selectedBaseField: written } = session
  for (const placeholder of findPlaceholders()) {
    const field = placeholder.dataset.field as PageTextField | 'image'
    // From the title one goes on with the text. A press that only ends the writing must not open the dialog for files.
    const canBegin = isDrawn && (!isWriting || (written && written !== field && field !== 'image'))
    const region = canBegin && (field === 'image' || !slide[field].trim()) ? slotOf(field) : undefined
    placeholder.hidden = !region
    if (!region) continue
    placeOnPage(placeholder, region, slide)
    if (region.field !== 'image') placeholder.style.color = region.color
  }
  followPointer()
}

export function setupOverlays(): void {
  const host = findHost()
  const outline = element('div', 'slide-base-selection')
  outline.hidden = true
  outline.ariaHidden = 'true'
  const labels = { title: t('单击添加标题'), body: t('单击添加正文'), image: t('添加图片') }
  const placeholders = Object.entries(labels).map(([field, label]) => {
    const placeholder = element('button', 'slide-canvas-placeholder')
    placeholder.type = 'button'
    placeholder.append(element('span', undefined, label))
    placeholder.dataset.field = field
    placeholder.hidden = true
    return placeholder
  })
  host.append(outline, ...placeholders)
  host.addEventListener(
    'pointermove',
    ({ clientX, clientY }) => {
      pointer = { clientX, clientY }
      followPointer()
    },
    { capture: true },
  )
}
