// A background that is chosen by its picture.

import { button, element, renderIcon } from '../../common/ui-actions.ts'

/** Shows on the chosen button alone. */
export function backgroundSelectionIcon(): HTMLElement {
  const mark = element('span', 'slide-background-selected')
  mark.ariaHidden = 'true'
  renderIcon(mark, 'check')
  return mark
}

export function pictureButton(address: string, title: string, choose: () => void): HTMLButtonElement {
  const made = button('', choose, 'slide-picture')
  made.title = title
  const picture = element('img')
  // The address comes last, or the picture would be fetched before anybody sees it.
  Object.assign(picture, { alt: '', loading: 'lazy', decoding: 'async', src: address })
  made.append(picture, element('span', undefined, title), backgroundSelectionIcon())
  return made
}
