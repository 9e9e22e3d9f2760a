// Where a dragged page would come among the cards, which stand in one column, one row or a grid.

export interface CardGap {
  /** The page comes before or after this one. */
  card: HTMLElement
  isAfter: boolean
  /** Of the card, where the gap lies. */
  side: 'left' | 'right' | 'top' | 'bottom'
}

/** The free space behind the last card counts to its end; nothing when there are no cards. */
export function gapAt(list: HTMLElement, { clientX, clientY }: MouseEvent): CardGap | undefined {
  const { gridTemplateColumns, rowGap } = getComputedStyle(list)
  const isInRows = gridTemplateColumns.includes(' ')
  const rowEnd = (card: Element) => card.getBoundingClientRect().bottom + Number.parseFloat(rowGap)
  const isPassed = (card: Element) => {
    const { left, top, width, height } = card.getBoundingClientRect()
    if (!isInRows) return clientY > top + height / 2
    return clientY > rowEnd(card) || (clientY >= top && clientX > left + width / 2)
  }
  const cards = [...list.querySelectorAll<HTMLElement>(':scope > li')]
  const position = cards.findLastIndex(isPassed)
  const previous = cards[position]
  const next = cards[position + 1]
  if (previous && (!isInRows || !next || clientY <= rowEnd(previous))) {
    return { card: previous, isAfter: true, side: isInRows ? 'right' : 'bottom' }
  }
  return next && { card: next, isAfter: false, side: isInRows ? 'left' : 'top' }
}
