// Controls for panels that are built by code.
import { button, element } from './dom.ts'
import { writeIcon } from './write.ts'

/** Shows the icon alone; the label is its name and its tooltip. */
export function iconButton(
  label: string,
  icon: string,
  action: (event: MouseEvent) => void = () => {},
): HTMLButtonElement {
  const made = button('', action, 'icon-only')
  const place = element('span')
  writeIcon(place, icon)
  made.ariaLabel = made.title = label
  made.append(place)
  return made
}

/**
 * A control with its caption. It belongs to no form: the one around the panel would refuse to save while something half
 * typed stands in the field.
 */
export function captionedField(
  caption: string,
  control: HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement,
): HTMLElement {
  const field = element('label', 'field')
  control.setAttribute('form', '')
  field.append(element('span', undefined, caption), control)
  return field
}

/** Values with their shown names. */
export function selectOf(choices: Readonly<Record<string, string>>): HTMLSelectElement {
  const select = element('select')
  select.append(...Object.entries(choices).map(([value, label]) => new Option(label, value)))
  return select
}

/** Escape first empties the search, as typing would, and Down leads into the list. */
export function setupSearchKeys(search: HTMLInputElement, enterList?: () => void): void {
  search.addEventListener('keydown', event => {
    if (event.isComposing) return
    if (event.key === 'Escape' && search.value) {
      event.preventDefault()
      search.value = ''
      search.dispatchEvent(new Event('input'))
    } else if (event.key === 'ArrowDown' && enterList) {
      event.preventDefault()
      enterList()
    }
  })
}

/** A field with the search icon before it. */
export function searchBox(label: string): { box: HTMLElement; field: HTMLInputElement } {
  const box = element('div', 'search-box')
  const icon = element('span')
  writeIcon(icon, 'search')
  const field = element('input')
  field.type = 'search'
  field.autocomplete = 'off'
  field.placeholder = field.ariaLabel = label
  box.append(icon, field)
  return { box, field }
}
