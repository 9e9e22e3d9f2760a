// Finds the largest font size at which an element fits into a height.

const rounds = 9

/** Leaves the element at the size it answers; when even the minimum overflows, that is the minimum. */
export function fitLines(element: HTMLElement, available: number, minimum: number, maximum: number): number {
  const fits = (fontSize: number): boolean => {
    element.style.fontSize = `${fontSize}px`
    return element.offsetHeight <= available
  }
  if (fits(maximum)) return maximum
  if (!fits(minimum)) return minimum
  let low = minimum
  let high = maximum
  for (let round = 0; round < rounds; round++) {
    const middle = (low + high) / 2
    if (fits(middle)) low = middle
    else high = middle
  }
  element.style.fontSize = `${low}px`
  return low
}
