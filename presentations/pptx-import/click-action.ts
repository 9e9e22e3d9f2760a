// Where a click on an object or a text leads: another page or a web address, nothing else.
import type { Relationships } from './parts.ts'
import type { ClickAction, SlideReading } from './reading.ts'

export function readClickAction(
  _reading: SlideReading,
  _click: Element | undefined,
  _relationships: Relationships,
): ClickAction {
  return {}
}
