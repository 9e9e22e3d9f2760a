// The buttons that the toolbar is made of, and its menus.
import { t } from '../../common/i18n.ts'
import { actionIcon, button, element, namedGroup, renderIcon, writeIcon } from '../../common/ui-actions.ts'

/** A part of the bar with a name of its own. */
export const controlGroup = (label: string, ...controls: HTMLElement[]): HTMLElement =>
  namedGroup('slide-bar-group', label, ...controls)

/** An icon as part of a button's face. */
export function iconFace(name: string, className?: string): HTMLElement {
  const place = element('span', className)
  writeIcon(place, name)
  return place
}

/** A button that opens a panel; its face shows what is chosen there. */
export function panelTrigger(label: string, ...face: HTMLElement[]): HTMLButtonElement {
  const made = button('', () => {}, 'slide-bar-trigger')
  made.ariaLabel = made.title = label
  made.append(...face, iconFace('down', 'slide-bar-chevron'))
  return made
}

export interface Choice<T> {
  value: T
  label: string
  icon?: string
}

export interface ChoiceMenu<T> {
  panel: HTMLElement
  /** Adds a command of the menu that is no choice. */
  addCommand(label: string, icon: string, action: () => void): HTMLButtonElement
  mark(value: T | undefined): void
}

/** A menu of which one entry is the current one. `leave` runs after each command. */
export function choiceMenu<T>(
  { id, label, leave }: { id: string; label: string; leave(): void },
  choices: readonly Choice<T>[],
  choose: (value: T) => void,
): ChoiceMenu<T> {
  const panel = element('div')
  panel.id = id
  panel.role = 'menu'
  panel.ariaLabel = label
  const entry = (text: string, name: string | undefined, role: string, action: () => void) => {
    const made = button(text, () => {
      action()
      leave()
    })
    made.role = role
    if (name) actionIcon(made, name)
    return made
  }
  const items = choices.map(choice => {
    const item = entry(t(choice.label), choice.icon, 'menuitemradio', () => choose(choice.value))
    const tick = element('span', 'slide-bar-tick')
    renderIcon(tick, 'check')
    item.append(tick)
    panel.append(item)
    return { value: choice.value, item }
  })
  return {
    panel,
    addCommand(text, name, action) {
      const made = entry(text, name, 'menuitem', action)
      panel.append(made)
      return made
    },
    mark(value) {
      for (const { value: own, item } of items) item.ariaChecked = String(own === value)
    },
  }
}
