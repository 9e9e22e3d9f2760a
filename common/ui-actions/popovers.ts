// Command popovers: menus and small panels that open beside the button that opened them.
import { type PopoverAlign, placeCommandPopover } from './popover-place.ts'

const menuItems = 'button:enabled, [role="menuitem"][href]'

export interface AnchorOptions {
  align?: PopoverAlign
  /** The panel is a menu: arrows, Home, End and Escape work inside it. */
  menu?: boolean
  /** Its first entry gets the focus whenever it opens. */
  takesFocus?: boolean
  alternateTrigger?: HTMLButtonElement
  alternateAlign?: PopoverAlign
  preferAbove?: boolean
}

/** Escape inside the panel closes it and goes no further; `getTrigger` answers who gets the focus back. */
export function closeOnEscape(panel: HTMLElement, getTrigger: () => HTMLElement): void {
  panel.addEventListener('keydown', event => {
    if (event.key !== 'Escape' || event.isComposing) return
    event.stopPropagation()
    // An open list inside the panel took it for itself.
    if (event.defaultPrevented) return
    event.preventDefault()
    panel.hidePopover()
    getTrigger().focus({ preventScroll: true })
  })
}

function visibleItems(panel: HTMLElement): HTMLElement[] {
  return [...panel.querySelectorAll<HTMLElement>(menuItems)].filter(item => item.checkVisibility())
}

/** Menu keys on a popover panel, Escape among them. */
export function bindMenuKeys(panel: HTMLElement, getTrigger: () => HTMLElement): void {
  closeOnEscape(panel, getTrigger)
  panel.addEventListener('keydown', event => {
    const target = event.target instanceof HTMLElement ? event.target : undefined
    if (event.key === ' ' && target?.matches('a[role="menuitem"][href]')) {
      event.preventDefault()
      target.click()
      return
    }
    if (!['ArrowUp', 'ArrowDown', 'Home', 'End'].includes(event.key)) return
    const items = visibleItems(panel)
    if (!items.length) return
    event.preventDefault()
    event.stopPropagation()
    const focused = items.indexOf(document.activeElement as HTMLElement)
    const last = items.length - 1
    let next = 0
    if (event.key === 'ArrowDown') next = (focused + 1) % items.length
    else if (event.key === 'ArrowUp') next = focused > 0 ? focused - 1 : last
    else if (event.key === 'End') next = last
    items[next]?.focus()
  })
}

/** Ties a panel to its trigger, or to one of two. Answers who opened it last. */
export function anchorCommandPopover(
  trigger: HTMLButtonElement,
  panel: HTMLElement,
  options: AnchorOptions = {},
): () => HTMLElement {
  const { align = 'start', menu = false, takesFocus = false, preferAbove = false } = options
  const { alternateTrigger, alternateAlign = align } = options
  const triggers = alternateTrigger ? [trigger, alternateTrigger] : [trigger]
  let opener = trigger
  panel.popover = 'auto'
  panel.classList.add('command-popover')
  if (!panel.id) panel.id = `command-popover-${crypto.randomUUID()}`

  const place = () => placeCommandPopover(opener, panel, opener === trigger ? align : alternateAlign, { preferAbove })
  const markExpanded = (open: boolean) => {
    for (const each of triggers) each.setAttribute('aria-expanded', String(open && each === opener))
  }
  for (const each of triggers) {
    each.setAttribute('aria-controls', panel.id)
    // As the popover's own button a trigger counts as part of it: pressing it is no click outside.
    each.popoverTargetElement = panel
  }
  markExpanded(false)

  if (alternateTrigger) {
    trigger.addEventListener('click', () => {
      opener = trigger
    })
    alternateTrigger.addEventListener('click', event => {
      event.preventDefault()
      const wasOpen = panel.matches(':popover-open')
      if (wasOpen) panel.hidePopover()
      if (wasOpen && opener === alternateTrigger) return
      opener = alternateTrigger
      panel.showPopover({ source: alternateTrigger })
    })
  }
  if (menu) bindMenuKeys(panel, () => opener)

  panel.addEventListener('beforetoggle', event => {
    if (event.target !== panel) return
    const opens = event.newState === 'open'
    const source = (event as ToggleEvent & { source?: Element | null }).source
    if (opens) opener = triggers.find(each => each === source) ?? opener
    markExpanded(opens)
    // The toggle event may come after the first paint, which would show the panel in its old place.
    if (opens) requestAnimationFrame(place)
  })
  panel.addEventListener('toggle', event => {
    if (event.target !== panel) return
    if (event.newState === 'open') {
      place()
      if (takesFocus && !panel.contains(document.activeElement)) visibleItems(panel)[0]?.focus()
      window.addEventListener('resize', place)
      window.addEventListener('scroll', place, true)
    } else {
      window.removeEventListener('resize', place)
      window.removeEventListener('scroll', place, true)
    }
  })
  return () => opener
}
