// Scripture and lyrics as text boxes on the current page.

import { t } from '../../common/i18n.ts'
import type { TextRegion } from '../../slides/slide-objects.ts'
import { addedTextColor } from '../../slides/slide-style.ts'
import { objectTextOverflow, type TextContext } from '../../slides/slide-text.ts'
import type { Slide, SlideObject } from '../../slides/types.ts'
import type { IncomingPage } from '../types.ts'

const smallestSize = 14
const largestSize = 48
const lineHeight = 1.35
const bodyBox = { x: 120, y: 200, width: 1360, height: 600 }
/** The box without its insets. */
const roomForText = { width: 1360, height: 560 }
/** A character takes about half as much again as its square, with the space between lines. */
const characterArea = 1.5

/** Where to start: lines end before the edge, so the text may still need to become smaller. */
function estimatedSize(text: string): number {
  const byArea = Math.sqrt((roomForText.width * roomForText.height) / Math.max(1, text.length) / characterArea)
  const byLines = roomForText.height / Math.max(1, text.split('\n').length) / lineHeight
  return Math.max(smallestSize, Math.min(largestSize, byArea, byLines))
}

function bodyObject(text: string, color: string, context: TextContext): SlideObject {
  const sized = (size: number): SlideObject => ({
    kind: 'text',
    name: t('内容正文'),
    text,
    ...bodyBox,
    style: { size, color, align: 'left', lineHeight },
  })
  let size = estimatedSize(text)
  while (size > smallestSize && objectTextOverflow(context, sized(size))?.overflow) {
    size = Math.max(smallestSize, size - 1)
  }
  return sized(size)
}

/** A picture is darkened behind the page's own text, so what is added reads only in the colour of that text. */
export function canvasTextColor(slide: Slide, regions: readonly TextRegion[] = []): string {
  const ownText = regions.find(({ field }) => field === 'body') ?? regions[0]
  return slide.backgroundImage && ownText ? ownText.color : addedTextColor(slide)
}

/** All pages become one title and one body. The context measures. */
export function canvasTexts(pages: readonly IncomingPage[], color: string, context: TextContext): SlideObject[] {
  const title = pages[0]?.title
  const body = pages
    .map(page => page.body)
    .filter(Boolean)
    .join('\n\n')
  const titleObject: SlideObject = {
    kind: 'text',
    name: t('内容标题'),
    text: title,
    x: 120,
    y: 80,
    width: 1360,
    height: 100,
    style: { size: 40, color, align: 'center' },
  }
  return [...(title ? [titleObject] : []), ...(body ? [bodyObject(body, color, context)] : [])]
}
