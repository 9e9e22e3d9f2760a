// The menu of a list: every row opens it at its own button, since a menu or a select for each of hundreds costs seconds.
import { element } from './dom.ts'
import { placeCommandPopover } from './popover-place.ts'
import { bindMenuKeys } from './popovers.ts'

export interface RowMenu {
  /** Closes it when it is open at that button already. From the keyboard it takes the focus. */
  open(entries: readonly HTMLElement[], trigger: HTMLButtonElement, takesFocus: boolean): void
  close(): void
}

export function createRowMenu(): RowMenu {
  const menu = element('div', 'command-popover')
  menu.popover = 'auto'
  menu.role = 'menu'
  document.body.append(menu)
  let opener: HTMLButtonElement | undefined

  menu.addEventListener('beforetoggle', ({ newState }) => {
    if (opener) opener.ariaExpanded = String(newState === 'open')
  })
  bindMenuKeys(menu, () => opener ?? menu)

  return {
    open(entries, trigger, takesFocus) {
      const wasOpen = menu.matches(':popover-open')
      if (wasOpen) menu.hidePopover()
      if (wasOpen && opener === trigger) return
      opener = trigger
      // As the menu's own button it counts as part of it: pressing it again is no click outside.
      trigger.popoverTargetElement = menu
      menu.replaceChildren(...entries)
      menu.showPopover()
      placeCommandPopover(trigger, menu, 'end')
      if (takesFocus)
        (menu.querySelector<HTMLElement>('[aria-checked="true"]') ?? menu.querySelector('button'))?.focus()
    },
    close: () => menu.hidePopover(),
  }
}
