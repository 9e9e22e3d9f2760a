// The rows of groups and the cards of pages, as the items of their lists.

/** The one in which something happened. */
export const itemOf = ({ target }: Event): HTMLElement | null =>
  target instanceof Element ? target.closest('li') : null

/** Where the page of a card stands in the document. */
export const positionOf = ({ dataset }: HTMLElement): number => Number(dataset.pageIndex)

/** The card of the current page, if the cards show. */
export const currentCard = (): HTMLElement | null =>
  document.querySelector<HTMLElement>('#slide-page-list .slide-thumbnail-card[aria-current]')

/** Brings a list to new contents with as few changes as it takes: the browser's work grows with what moves. */
export function placeItems(list: HTMLElement, items: readonly HTMLElement[]): void {
  const wanted = new Set<Element>(items)
  for (const item of [...list.children]) if (!wanted.has(item)) item.remove()
  let next = list.firstElementChild
  for (const item of items) {
    if (item === next) next = next.nextElementSibling
    else list.insertBefore(item, next)
  }
}
