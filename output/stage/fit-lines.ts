// Finds the largest size at which text fits into a height.

const rounds = 9

/** The largest value between the two that fits; the smallest one when none does. It is the last one tried. */
export function largestFit(minimum: number, maximum: number, fits: (value: number) => boolean): number {
  if (fits(maximum)) return maximum
  if (!fits(minimum)) return minimum
  let low = minimum
  let high = maximum
  for (let round = 0; round < rounds; round++) {
    const middle = (low + high) / 2
    if (fits(middle)) low = middle
    else high = middle
  }
  fits(low)
  return low
}

/** Leaves the element at the font size it answers; when even the minimum overflows, that is the minimum. */
export const fitLines = (element: HTMLElement, available: number, minimum: number, maximum: number): number =>
  largestFit(minimum, maximum, fontSize => {
    element.style.fontSize = `${fontSize}px`
    // Not `offsetHeight`: rounded down, text would count as fitting that loses its last line.
    return Number.parseFloat(getComputedStyle(element).height) <= available
  })
