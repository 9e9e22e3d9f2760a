// Writes into the page only what has changed: the status is drawn with every answer of every screen, and each write
// triggers the page's mutation observers.
import { element } from './dom.ts'
import { renderIcon } from './icon-marks.ts'

export function writeText(line: HTMLElement, text: string): void {
  if (line.textContent !== text) line.textContent = text
}

/** A document keeps the mark of the language that was spoken when it came. */
const marksAtEnd = /(?<=.)((（(新版[导匯]入|副本)）| \((new import|copy|새로 가져옴|사본)\))( ?\d+)?)+$/

/** Where its line cuts a name, the marks at its end stay in sight: they alone tell a new document from the old one. */
export function writeName(line: HTMLElement, name: string): void {
  if (line.textContent === name) return
  const index = name.search(marksAtEnd)
  if (index < 0) {
    line.textContent = name
    return
  }
  const parts = element('span', 'marked-name')
  parts.ariaLabel = name
  parts.append(element('span', '', name.slice(0, index)), element('span', '', name.slice(index)))
  line.replaceChildren(parts)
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
