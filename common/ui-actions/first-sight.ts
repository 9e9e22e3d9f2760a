// What is drawn or fetched only once it is seen.

/** Observes elements, and calls once for each, when it first comes into sight. */
export function atFirstSight(act: (target: Element) => void, options?: IntersectionObserverInit): IntersectionObserver {
  const sight = new IntersectionObserver(entries => {
    for (const { isIntersecting, target } of entries) {
      if (!isIntersecting) continue
      sight.unobserve(target)
      act(target)
    }
  }, options)
  return sight
}
