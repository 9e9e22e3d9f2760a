// Fonts in a list to choose from.

import { slideFontFamily, slideFontName } from '../../common/slide-fonts.ts'

/** Imported pages bring fonts that the list doesn't know. */
export function includeSlideFont(select: HTMLSelectElement, font: string): void {
  if (!font || [...select.options].some(({ value }) => value === font)) return
  const option = new Option(slideFontName(font), font)
  option.style.fontFamily = slideFontFamily(font)
  select.add(option)
}
