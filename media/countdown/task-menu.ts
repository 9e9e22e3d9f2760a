// The menu that every row of the countdown tasks opens at its own button.
import { t } from '../../common/i18n.ts'
import { actionIcon, bindMenuKeys, button, element, placeCommandPopover } from '../../common/ui-actions.ts'
import type { StoredTask } from './versions.ts'

export interface TaskActions {
  edit(task: StoredTask): void
  copy(task: StoredTask): void
  remove(task: StoredTask): void
}

export interface TaskMenu {
  /** Closes it when it is open at that button already. */
  open(task: StoredTask, trigger: HTMLButtonElement, takesFocus: boolean): void
  close(): void
}

export function createTaskMenu(actions: TaskActions): TaskMenu {
  const menu = element('div', 'command-popover countdown-task-menu')
  menu.popover = 'auto'
  menu.role = 'menu'
  document.body.append(menu)
  let opener: HTMLButtonElement | undefined

  const entry = (label: string, icon: string, act: () => void) => {
    const made = actionIcon(
      button(t(label), () => {
        menu.hidePopover()
        act()
      }),
      icon,
    )
    made.role = 'menuitem'
    return made
  }

  menu.addEventListener('beforetoggle', ({ newState }) => {
    if (opener) opener.ariaExpanded = String(newState === 'open')
  })
  bindMenuKeys(menu, () => opener ?? menu)

  return {
    open(task, trigger, takesFocus) {
      const wasOpen = menu.matches(':popover-open')
      if (wasOpen) menu.hidePopover()
      if (wasOpen && opener === trigger) return
      opener = trigger
      // As the menu's own button it counts as part of it: pressing it again is no click outside.
      trigger.popoverTargetElement = menu
      const remove = entry('删除', 'trash', () => actions.remove(task))
      remove.classList.add('danger')
      menu.replaceChildren(
        entry('编辑', 'edit', () => actions.edit(task)),
        entry('复制', 'copy', () => actions.copy(task)),
        element('hr'),
        remove,
      )
      menu.showPopover()
      placeCommandPopover(trigger, menu, 'end')
      if (takesFocus) menu.querySelector('button')?.focus()
    },
    close: () => menu.hidePopover(),
  }
}
