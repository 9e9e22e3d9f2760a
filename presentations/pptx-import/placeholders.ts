// Finds the shapes of layout and master that a placeholder takes its look from.

/** The `ph` of a shape, which only placeholders have. */
export const placeholderOf = (_shape: Element | undefined): Element | undefined => undefined

export function layoutPlaceholder(_shape: Element, _layout: Element | undefined): Element | undefined {
  return undefined
}

export function masterPlaceholder(_shape: Element, _master: Element | undefined): Element | undefined {
  return undefined
}
