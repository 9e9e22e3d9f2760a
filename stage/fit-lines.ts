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

/** Nobody sees a smaller difference. */
const precisionPx = 0.25
/** Aims slightly below the full height: heights are rounded, and the text would often be too high. */
const aimed = 0.999

/**
 * Leaves the element at the font size it answers; when even the minimum overflows, that is the minimum. Every size that
 * is tried costs a layout, so the height at one tells the next: lines that stay the same grow with their text.
 */
export function fitLines(element: HTMLElement, available: number, minimum: number, maximum: number): number {
  let size = maximum
  /** The size at which the same lines fill the height. */
  let full = maximum
  function fits(fontSize: number): boolean {
    size = fontSize
    element.style.fontSize = `${size}px`
    // Not `offsetHeight`: rounded down, text would count as fitting that loses its last line.
    const height = Number.parseFloat(getComputedStyle(element).height)
    full = (size * available) / height
    return height <= available
  }
  if (fits(maximum) || (full <= minimum && !fits(minimum))) return size
  let low = minimum
  let high = maximum
  for (let round = 0; round < rounds && high - low > precisionPx; round++) {
    const next = full * aimed
    if (fits(next > low && next < high ? next : (low + high) / 2)) {
      low = size
      // Larger text takes at least as many lines.
      high = Math.min(high, full)
    } else high = size
  }
  if (size !== low) fits(low)
  return low
}
