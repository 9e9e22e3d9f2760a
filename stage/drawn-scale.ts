/** How much smaller than laid out an element is drawn: the console's previews are, the screens are not. */
export const drawnScale = (element: HTMLElement): number =>
  element.getBoundingClientRect().height / element.offsetHeight || 1
