// The fonts for slides in a list to choose from, each shown in itself.

import { t } from '../../common/i18n.ts'
import { type SlideFontEntry, slideFontGroups } from '../../common/slide-fonts.ts'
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
