// What the menu of a countdown task offers.
import { t } from '../../common/i18n.ts'
import { actionIcon, button, createRowMenu, element } from '../../common/ui-actions.ts'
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

/**
 * One menu serves every task: its entries are built anew at each opening and act on the task given
 * then.
 */
export function createTaskMenu(actions: TaskActions): TaskMenu {
  const menu = createRowMenu()

  const entry = (label: string, icon: string, act: () => void) => {
    const made = actionIcon(
      button(t(label), () => {
        // Closes first, so the menu is already shut when the action runs.
        menu.close()
        act()
      }),
      icon,
    )
    made.role = 'menuitem'
    return made
  }

  return {
    open(task, trigger, takesFocus) {
      // Made ahead of the list because it needs a class of its own; it still stands last, below
      // the rule.
      const remove = entry('删除', 'trash', () => actions.remove(task))
      remove.classList.add('danger')
      const entries = [
        entry('编辑', 'edit', () => actions.edit(task)),
        entry('复制', 'copy', () => actions.copy(task)),
        element('hr'),
        remove,
      ]
      menu.open(entries, trigger, takesFocus)
    },
    close: menu.close,
  }
}
