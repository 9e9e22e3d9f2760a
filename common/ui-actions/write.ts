// Writes into the page only what has changed: the status is drawn with every answer of every screen, and each write
// triggers the page's mutation observers.
import { renderIcon } from './icon-marks.ts'

export function writeText(line: HTMLElement, text: string): void {
  if (line.textContent !== text) line.textContent = text
}

export function writeTitle(part: HTMLElement, title: string): void {
  if (part.title !== title) part.title = title
}

export function writeHidden(part: HTMLElement, hidden: boolean): void {
  if (part.hidden !== hidden) part.hidden = hidden
}

export function writeIcon(place: HTMLElement, name: string): void {
  if (place.dataset.icon === name && place.hasChildNodes()) return
  place.dataset.icon = name
  renderIcon(place, name)
}
