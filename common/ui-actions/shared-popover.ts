// A popover that opens at whichever button asked for it, for instance at a menu that holds the real command.
import { placeCommandPopover } from './popover-place.ts'
import { closeOnEscape } from './popovers.ts'

export interface SharedPopover {
  isOpen(): boolean
  /** The button that opened it last. */
  anchor(): HTMLButtonElement | undefined
  open(source: HTMLButtonElement): void
  /** Closes it and gives the focus back to the button. */
  close(): void
  place(): void
}

/**
 * While the panel is open, its button counts as part of it. Otherwise pressing the button would close the panel,
 * and the click that follows would open it again.
 */
function adopt(source: HTMLButtonElement, panel: HTMLElement): () => void {
  const { popoverTargetElement, popoverTargetAction } = source
  source.popoverTargetElement = panel
  source.popoverTargetAction = 'hide'
  return () => {
    source.popoverTargetElement = popoverTargetElement
    source.popoverTargetAction = popoverTargetAction
  }
}

/** `tellsState` answers whether that button's `aria-expanded` speaks of this panel. */
export function createSharedPopover(
  panel: HTMLElement,
  { tellsState = () => true }: { tellsState?(source: HTMLButtonElement): boolean } = {},
): SharedPopover {
  let anchor: HTMLButtonElement | undefined
  let release = () => {}
  let tracking = new AbortController()
  panel.popover = 'auto'
  panel.role = 'dialog'
  panel.classList.add('command-popover')

  const isOpen = () => panel.matches(':popover-open')

  function place(): void {
    if (!anchor || !isOpen()) return
    if (!anchor.checkVisibility({ visibilityProperty: true })) {
      panel.hidePopover()
      return
    }
    // The panel's own scrolling area would otherwise hide how high it wants to be.
    panel.style.removeProperty('--popover-space')
    placeCommandPopover(anchor, panel)
  }

  function close(): void {
    panel.hidePopover()
    anchor?.focus({ preventScroll: true })
  }

  closeOnEscape(panel, () => anchor ?? panel)
  panel.addEventListener('beforetoggle', event => {
    if (event.target !== panel || !anchor) return
    tracking.abort()
    release()
    release = () => {}
    if (event.newState !== 'open') {
      if (tellsState(anchor)) anchor.ariaExpanded = 'false'
      return
    }
    tracking = new AbortController()
    const { signal } = tracking
    window.addEventListener('resize', place, { signal })
    window.addEventListener(
      'scroll',
      ({ target }) => {
        if (!(target instanceof Node && panel.contains(target))) place()
      },
      { signal, capture: true },
    )
  })
  panel.addEventListener('toggle', event => {
    // Only now: the click that opened the panel would close it at its end.
    if (event.target === panel && event.newState === 'open' && anchor && isOpen()) release = adopt(anchor, panel)
  })

  return {
    isOpen,
    anchor: () => anchor,
    open(source) {
      if (isOpen()) panel.hidePopover()
      anchor = source
      panel.showPopover({ source })
      // Last, since the menu that asked for the panel has just closed and told the same button so.
      if (tellsState(source)) source.ariaExpanded = 'true'
      place()
    },
    close,
    place,
  }
}
