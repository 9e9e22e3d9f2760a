// Where a click on an object or a text leads: another page or a web address, nothing else.
import { webAddress } from '../web-address.ts'
import { type Relationships, relationshipOf } from './parts.ts'
import type { ClickAction, SlideReading } from './reading.ts'
import { textAttribute } from './xml.ts'

export function readClickAction(
  { deck }: SlideReading,
  click: Element | undefined,
  relationships: Relationships,
): ClickAction {
  const { type, path = '', url } = relationshipOf(relationships, click, 'id') ?? {}
  if (type === 'slide' && textAttribute(click, 'action') === 'ppaction://hlinksldjump') {
    const slideLink = deck.flowPageIds.get(path)
    return slideLink === undefined ? {} : { slideLink }
  }
  const webLink = type === 'hyperlink' ? webAddress(url) : undefined
  return webLink === undefined ? {} : { webLink }
}
