// A named row of colours to choose from.
import { button, element, namedGroup } from './dom.ts'

export interface ColorSwatches {
  section: HTMLElement
  /** Marks the colour in use; none without one. */
  press(color?: string): void
}

/**
 * A click only calls `choose`, with the colour as it was given; the mark moves when the caller
 * calls `press`.
 */
export function colorSwatches(
  label: string,
  colors: readonly string[],
  choose: (color: string) => void,
): ColorSwatches {
  const section = namedGroup('color-swatches', label)
  const swatches = colors.map(color => {
    const swatch = button('', () => choose(color), 'color-swatch')
    // The button has no text, so the colour value serves as its name.
    swatch.ariaLabel = swatch.title = color
    swatch.style.backgroundColor = color
    return { color: color.toLowerCase(), swatch }
  })
  const grid = element('div')
  grid.append(...swatches.map(({ swatch }) => swatch))
  section.append(element('small', undefined, label), grid)
  return {
    section,
    press(chosen) {
      // Compared in lower case, so `#FFAA00` matches `#ffaa00`. Without a colour each swatch
      // becomes `false`.
      for (const { color, swatch } of swatches) swatch.ariaPressed = String(color === chosen?.toLowerCase())
    },
  }
}
