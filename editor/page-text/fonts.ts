// The fonts for slides in a list to choose from, each shown in itself.

import { t } from '../../common/i18n.ts'
import { type SlideFontEntry, slideFontFamily, slideFontGroups, slideFontName } from '../../common/slide-fonts.ts'
import { element } from '../../common/ui-actions.ts'

function fontOption([id, label, family, searchNames]: SlideFontEntry): HTMLOptionElement {
  const option = new Option(t(label), id)
  option.style.fontFamily = family
  option.dataset.search = searchNames
  return option
}

export function populateSlideFonts(select: HTMLSelectElement): void {
  for (const [label, fonts] of slideFontGroups) {
    const options = fonts.map(fontOption)
    if (!label) {
      select.append(...options)
      continue
    }
    const group = element('optgroup')
    group.label = t(label)
    group.append(...options)
    select.append(group)
  }
}

/** Imported pages bring fonts that the list doesn't know. */
export function includeSlideFont(select: HTMLSelectElement, font: string): void {
  if (!font || [...select.options].some(({ value }) => value === font)) return
  const option = new Option(slideFontName(font), font)
  option.style.fontFamily = slideFontFamily(font)
  select.add(option)
}
