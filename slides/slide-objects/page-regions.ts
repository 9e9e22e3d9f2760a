// What a drawn page leaves on its canvas for those who lay something over it: where its texts stand, where a text
// or a picture is missing, and where links are. All in page units.
import { slideFontFamily } from '../../common/slide-fonts.ts'
import { activeObjects } from '../slide-geometry.ts'
import type { SlideLinkRegion } from '../slide-text.ts'
import type { Box, Slide, TextAlign } from '../types.ts'
import { containedBox } from './bitmap.ts'
import type { FittedText } from './page-fit.ts'
import { type PagePlan, planPage } from './page-plan.ts'
import { lineHeightRatio, type TextBlock } from './page-text.ts'

export interface TextRegion extends Box {
  field: 'title' | 'body'
  size: number
  weight: string
  /** As a ratio of the size. */
  lineHeight: number
  color: string
  font: string
  align: TextAlign
}

export interface ImageRegion extends Box {
  field: 'image'
}

export interface DrawnPage {
  pageHeight: number
  editableRegions: TextRegion[]
  placeholderRegions: (TextRegion | ImageRegion)[]
  slideLinkRegions: SlideLinkRegion[]
  hasReferenceWebLinks: boolean
}

export type SlideCanvas = HTMLCanvasElement & Partial<DrawnPage>

export const secondColumnLeft = 870
export const columnsTop = 190
const pictureBoxes = {
  alone: { x: 80, y: 60, width: 1440, height: 780 },
  besideText: { x: 810, y: 90, width: 680, height: 720 },
}

type Size = Pick<Box, 'width' | 'height'>

/** Where a page shows its own picture, in the frame of the layout. */
export const pagePictureBox = ({ isSplit }: PagePlan, picture: Size): Box =>
  containedBox(picture, pictureBoxes[isSplit ? 'besideText' : 'alone'])

/** Where the page shows its own picture, and whether its texts stand beside it. */
export function pagePicturePlace(slide: Slide, picture: Size): { place: Box; isSplit: boolean } {
  const plan = planPage(slide, false, false)
  const box = pagePictureBox(plan, picture)
  return { place: { ...box, y: box.y + plan.offset }, isSplit: plan.isSplit }
}

const slotHeights = { title: 104, body: 132 }
const slotGap = 24
const slotLimits = { top: 64, bottom: 860 }
const emptyTops = new Map([
  ['columns', columnsTop],
  ['poster', 480],
  ['cover', 428],
])
const defaultEmptyTop = 320

const meets = (one: Box, other: Box): boolean =>
  one.x < other.x + other.width &&
  other.x < one.x + one.width &&
  one.y < other.y + other.height &&
  other.y < one.y + one.height

/** Pages that show a picture or a file as they are have no room for text. */
function takesText({ slide, hasText, layout }: PagePlan): boolean {
  if (slide.sourceMode || slide.media) return false
  if (hasText) return true
  return activeObjects(slide).length === 0 && (!slide.image || layout === 'feature')
}

/** The places for a title, a body and a picture that the page lacks; `top` is where its text begins. */
export function placeholderRegions(plan: PagePlan, fitted: FittedText, top: number): (TextRegion | ImageRegion)[] {
  if (!takesText(plan)) return []
  const { slide, layout, left, offset, columnWidth, hasBodyColumn, hasText, tone, defaultAlign, texts } = plan
  const emptyTop = emptyTops.get(layout) ?? defaultEmptyTop
  const regions: (TextRegion | ImageRegion)[] = []

  function addSlot(field: 'title' | 'body', x: number, y: number, block: TextBlock): void {
    const height = slotHeights[field]
    if (y < slotLimits.top || y + height > slotLimits.bottom) return
    const style = slide[`${field}Style`] ?? {}
    regions.push({
      field,
      x,
      y: y + offset,
      width: columnWidth,
      height,
      size: block.size,
      weight: block.weight,
      font: block.family ?? slideFontFamily(style.font),
      lineHeight: lineHeightRatio(style),
      color: style.color || tone.text,
      align: style.align || defaultAlign,
    })
  }

  // Around whatever text there is: a first page may have a speaker before it has a title.
  if (!texts.title.text) {
    const y = hasText && !hasBodyColumn ? top - slotGap - slotHeights.title : emptyTop
    addSlot('title', left, y, fitted.title)
  }
  if (!texts.body.text) {
    const below = hasText ? top + fitted.height + slotGap : emptyTop + slotHeights.title + slotGap
    addSlot('body', hasBodyColumn ? secondColumnLeft : left, hasBodyColumn ? columnsTop : below, fitted.body)
  }
  const pictureSlot = { ...pictureBoxes.besideText, y: pictureBoxes.besideText.y + offset }
  const hasPicture = slide.overlays?.some(
    object => object.kind === 'image' && !object.hidden && meets(object, pictureSlot),
  )
  const isFree = !slide.image && !plan.isFeaturePicture && !hasPicture
  if (layout === 'feature' && isFree) regions.push({ field: 'image', ...pictureSlot })
  return regions
}
