import { element } from './dom.ts'
import { renderIcon } from './icon-marks.ts'

/** Stands in the middle of a place without content: an icon, a sentence, and the one button that ends the emptiness. */
export function emptyState(icon: string, ...content: HTMLElement[]): HTMLElement {
  const place = element('div', 'empty-state')
  const mark = element('span')
  mark.dataset.icon = icon
  renderIcon(mark, icon)
  place.append(mark, ...content)
  return place
}
