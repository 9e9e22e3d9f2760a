// Where a command popover stands: beside its trigger and inside the window.

/** Kept free at the window's edges, and between the trigger and its panel. */
const edgeGap = 8
const triggerGap = 6

export type PopoverAlign = 'start' | 'end'

export interface PlaceOptions {
  preferAbove?: boolean
  /**
   * Only the part of the trigger inside this box counts, for a trigger that is partly scrolled away. The panel keeps
   * to its width as well, where it can.
   */
  within?: Pick<DOMRect, 'top' | 'right' | 'bottom' | 'left'>
  /** Free between trigger and panel. */
  gap?: number
}

export function placeCommandPopover(
  trigger: HTMLElement,
  panel: HTMLElement,
  align: PopoverAlign = 'start',
  { preferAbove = false, within, gap = triggerGap }: PlaceOptions = {},
): void {
  if (!trigger.isConnected || !panel.matches(':popover-open')) return
  const box = trigger.getBoundingClientRect()
  const anchor = within
    ? {
        top: Math.max(box.top, within.top),
        left: Math.max(box.left, within.left),
        bottom: Math.min(box.bottom, within.bottom),
        right: Math.min(box.right, within.right),
      }
    : box
  const drawn = panel.getBoundingClientRect()
  const scale = panel.offsetWidth ? drawn.width / panel.offsetWidth : 1
  const borders = panel.offsetHeight - panel.clientHeight
  // Where nothing scrolls, lists that open from the panel lie outside it.
  const canScroll = getComputedStyle(panel).overflowY !== 'visible'
  const height = canScroll ? Math.max(drawn.height, (panel.scrollHeight + borders) * scale) : drawn.height

  const below = window.innerHeight - anchor.bottom - gap - edgeGap
  const above = anchor.top - gap - edgeGap
  const opensAbove = (preferAbove && height <= above) || (height > below && above > below)
  const space = Math.max(0, opensAbove ? above : below)

  const rightToLeft = getComputedStyle(trigger).direction === 'rtl'
  const wanted = rightToLeft !== (align === 'end') ? anchor.right - drawn.width : anchor.left
  const room = { left: within?.left ?? 0, right: within?.right ?? window.innerWidth }
  const inRoom = Math.max(room.left + edgeGap, Math.min(wanted, room.right - drawn.width - edgeGap))
  const left = Math.max(edgeGap, Math.min(inRoom, window.innerWidth - drawn.width - edgeGap))
  const top = opensAbove ? anchor.top - gap - Math.min(space, height) : anchor.bottom + gap

  panel.style.setProperty('--popover-space', `${Math.floor(space / scale)}px`)
  panel.style.left = `${left / scale}px`
  panel.style.top = `${Math.max(edgeGap, top) / scale}px`
}
