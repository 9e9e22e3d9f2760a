// Tells whether a pointer is held down anywhere in the window, and when that begins and ends.

interface HeldPointerOptions {
  /** Before anything hears of the press. */
  pressed(): void
  /** Once everything has heard of the release. */
  released(): void
}

/** A made-up pointer id for the system's colour chooser, whose own pointer the page never sees. */
const colorChooser = -1

export function watchHeldPointer({ pressed, released }: HeldPointerOptions): () => boolean {
  const held = new Set<number>()

  function hold(id: number): void {
    if (!held.size) pressed()
    held.add(id)
  }

  function release(id?: number): void {
    if (!held.size) return
    if (id === undefined) held.clear()
    else held.delete(id)
    if (!held.size) setTimeout(released)
  }

  const listen = (type: string, handler: (event: PointerEvent) => void) =>
    window.addEventListener(type, event => handler(event as PointerEvent), { capture: true })
  listen('pointerdown', ({ pointerId }) => {
    release(colorChooser)
    hold(pointerId)
  })
  listen('pointerup', ({ pointerId }) => release(pointerId))
  listen('pointercancel', ({ pointerId }) => release(pointerId))
  // A release outside the window, or behind a panel of the system, is never told.
  listen('pointermove', ({ pointerId, buttons }) => {
    if (!buttons) release(pointerId)
  })
  window.addEventListener('blur', () => release())

  // The chooser reports every colour on the way, and a change when it closes.
  const isColor = ({ target }: Event) => target instanceof HTMLInputElement && target.type === 'color'
  window.addEventListener('input', event => isColor(event) && hold(colorChooser), { capture: true })
  window.addEventListener('change', event => isColor(event) && release(colorChooser))
  // None comes when its field has gone meanwhile.
  window.addEventListener('keydown', () => release(colorChooser), { capture: true })
  return () => held.size > 0
}
