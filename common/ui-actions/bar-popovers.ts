// The popovers of a floating bar. They open above their buttons, where they cover the least of what is edited.
import { placeCommandPopover } from './popover-place.ts'
import { anchorCommandPopover, closeOnEscape } from './popovers.ts'

interface BarPopoverOptions {
  menu?: boolean
  /** Brings the content up to date before the panel shows. */
  opening?(): void
}

export interface BarPopovers {
  /** The panel opens and closes with the trigger, and lies beside it in the page. */
  add(trigger: HTMLButtonElement, panel: HTMLElement, options?: BarPopoverOptions): void
  close(): void
  /** Places the open panel again, after the bar has moved. */
  reposition(): void
}

export function createBarPopovers(): BarPopovers {
  const popovers: { trigger: HTMLButtonElement; panel: HTMLElement }[] = []

  function add(trigger: HTMLButtonElement, panel: HTMLElement, { menu = false, opening }: BarPopoverOptions = {}) {
    popovers.push({ trigger, panel })
    trigger.after(panel)
    // With the focus still in the edited text, that text would take Escape and lose what was typed.
    const closeFromOutside = (event: KeyboardEvent) => {
      if (event.key !== 'Escape' || event.isComposing || panel.contains(event.target as Node)) return
      event.preventDefault()
      event.stopImmediatePropagation()
      panel.hidePopover()
    }
    panel.addEventListener('beforetoggle', event => {
      if (event.target !== panel) return
      window.removeEventListener('keydown', closeFromOutside, { capture: true })
      if (event.newState !== 'open') return
      window.addEventListener('keydown', closeFromOutside, { capture: true })
      opening?.()
    })
    anchorCommandPopover(trigger, panel, { menu, preferAbove: true })
    if (!menu) closeOnEscape(panel, () => trigger)
    panel.addEventListener('toggle', event => {
      // Whoever came by keyboard goes on inside; a press leaves the focus in the edited text.
      if (event.target !== panel || event.newState !== 'open' || !trigger.matches(':focus-visible')) return
      const chosen = panel.querySelector<HTMLElement>('[aria-checked="true"], [aria-pressed="true"]')
      const first = chosen ?? panel.querySelector<HTMLElement>('button:enabled')
      first?.focus({ preventScroll: true })
    })
  }

  return {
    add,
    close() {
      for (const { panel } of popovers) panel.hidePopover()
    },
    reposition() {
      for (const { trigger, panel } of popovers) placeCommandPopover(trigger, panel, 'start', { preferAbove: true })
    },
  }
}
