// Menus as Electron has them: a program that sets none gets Electron's own, and every role brings its key along.
import type { MenuItem, ShellMenu } from '../desktop/shell/api.ts'

const keysOfRoles: Record<string, string> = {
  undo: 'Z',
  redo: 'Shift+Z',
  cut: 'X',
  copy: 'C',
  paste: 'V',
  selectAll: 'A',
}

/** What Electron's own menu does to a service: ends it, takes it off the screens, enlarges or reloads them. */
const keysOfDefaultMenu = ['Q', 'W', 'H', 'M', 'R', 'Plus', 'Minus', 'Alt+I', ...Object.values(keysOfRoles)]

class FakeMenu implements ShellMenu {
  readonly items: readonly MenuItem[]
  readonly #shown: FakeMenu[]

  constructor(items: MenuItem[], shown: FakeMenu[]) {
    for (const { label, role, type, submenu } of items) {
      if (!label && !role && !type) throw new TypeError('Invalid template for MenuItem')
      if (submenu) new FakeMenu(submenu, shown)
    }
    this.items = items
    this.#shown = shown
  }

  popup(): void {
    this.#shown.push(this)
  }

  /** The item of this text, wherever it lies. */
  find(label: string, items: readonly MenuItem[] = this.items): MenuItem | undefined {
    const within = items.flatMap(({ submenu }) => (submenu ? (this.find(label, submenu) ?? []) : []))
    return items.find(item => item.label === label) ?? within[0]
  }

  keys(items: readonly MenuItem[] = this.items): string[] {
    return items.flatMap(({ role = '', submenu = [] }) => [keysOfRoles[role] ?? [], this.keys(submenu)].flat())
  }
}

export function createFakeMenus() {
  /** Those that popped up. */
  const shown: FakeMenu[] = []
  const state = {
    shown,
    /** Nothing has been said yet: Electron then makes its own. */
    application: undefined as FakeMenu | null | undefined,
    /** With Command on macOS, else with Control. */
    keys: () => (state.application === undefined ? keysOfDefaultMenu : (state.application?.keys() ?? [])),
    Menu: {
      buildFromTemplate: (items: MenuItem[]) => new FakeMenu(items, shown),
      setApplicationMenu(menu: ShellMenu | null) {
        state.application = menu as FakeMenu | null
      },
    },
  }
  return state
}
