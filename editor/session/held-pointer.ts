// Tells whether a pointer is held down anywhere in the window, and when that begins and ends.

interface HeldPointerOptions {
  /** Before anything hears of the press. */
  pressed(): void
  /** Once everything has heard of the release. */
  released(): void
}

export function watchHeldPointer({ pressed, released }: HeldPointerOptions): () => boolean {
  const held = new Set<number>()

  function release(id?: number): void {
    if (!held.size) return
    if (id === undefined) held.clear()
    else held.delete(id)
    if (!held.size) setTimeout(released)
  }

  const listen = (type: string, handler: (event: PointerEvent) => void) =>
    window.addEventListener(type, event => handler(event as PointerEvent), { capture: true })
  listen('pointerdown', ({ pointerId }) => {
    if (!held.size) pressed()
    held.add(pointerId)
  })
  listen('pointerup', ({ pointerId }) => release(pointerId))
  listen('pointercancel', ({ pointerId }) => release(pointerId))
  // A release outside the window, or behind a panel of the system, is never told.
  listen('pointermove', ({ pointerId, buttons }) => {
    if (!buttons) release(pointerId)
  })
  window.addEventListener('blur', () => release())
  return () => held.size > 0
}
