// What a page is called in lists.

import { fieldsOf } from '../common/unchecked.ts'

const smallestTitleSize = 20
const longestTitle = 110
/** Lower edge of the upper half of a page, in page units. */
const upperHalf = { wide: 450, standard: 600 }

/** An imported slide has no title of its own: the largest text of its upper half stands in. */
export function slideTitle(page: unknown): string {
  const slide = fieldsOf(page)
  if (typeof slide.title === 'string' && slide.title.trim()) return slide.title
  if (!slide.sourceMode || !Array.isArray(slide.elements)) return ''
  const bottom = slide.aspectRatio === '4:3' ? upperHalf.standard : upperHalf.wide
  let best = { text: '', size: 0, y: 0 }
  for (const element of slide.elements.map(fieldsOf)) {
    if (element.kind !== 'text' || element.hidden || element.widget || element.tablePart) continue
    const { y } = element
    const { size } = fieldsOf(element.style)
    const text = typeof element.text === 'string' ? element.text.trim().replace(/\s+/g, ' ') : ''
    if (typeof y !== 'number' || y < 0 || y > bottom) continue
    if (typeof size !== 'number' || size < smallestTitleSize) continue
    if (text.length > longestTitle || !/\p{L}/u.test(text)) continue
    if (size > best.size || (size === best.size && y < best.y)) best = { text, size, y }
  }
  return best.text
}
