// Which displays get the output and whom each one serves: the operator's choice as the library keeps it, followed when
// displays come and go.
import type { DisplayRole, DisplayStatus } from '../common/projection-status.ts'
import {
  chooseTargets,
  type DisplayChoice,
  describeDisplays,
  readChoice,
  roleOf,
  type Selection,
  storedRoles,
} from './displays.ts'
import type { Host } from './host.ts'
import { followDisplays, type Renumbering, renumber } from './known-displays.ts'
import type { Display } from './shell/api.ts'

export interface ChosenDisplays {
  choice(): DisplayChoice
  /** Takes over what a page asks for. Fails on what isn't a choice. */
  choose(ids: unknown, roles: unknown): void
  targetDisplays(): Display[]
  displayRole(display: Display): DisplayRole
  /** Has to hear of every change of the displays; answers which are targets since then, and which have a new number. */
  update(): { added: Display[]; renumbered: Renumbering[] }
}

/** The display that holds the console window. */
export function consoleDisplay({ consoleWindow, shell }: Host): number | undefined {
  return consoleWindow && !consoleWindow.isDestroyed()
    ? shell.screen.getDisplayMatching(consoleWindow.getBounds()).id
    : undefined
}

export function describeConnected(host: Host): DisplayStatus[] {
  const { screen } = host.shell
  const places = { console: consoleDisplay(host), primary: screen.getPrimaryDisplay().id }
  return describeDisplays(screen.getAllDisplays(), places, host.text)
}

export function createChosenDisplays(host: Host, saved: { selection: Selection; roles: unknown }): ChosenDisplays {
  const { screen } = host.shell
  let connected = screen.getAllDisplays()
  let choice: DisplayChoice = { selection: saved.selection, roles: storedRoles(saved.roles) }
  const findRenumbered = followDisplays(choice, host.text)
  followNumbers()

  function store({ selection, roles }: DisplayChoice): void {
    host.library.commit([
      { space: 'preferences', key: 'projection-displays', type: 'put', value: selection },
      { space: 'preferences', key: 'projection-display-roles', type: 'put', value: roles },
    ])
  }

  /** A display that comes back under another number is still the one that was chosen, with its role. */
  function followNumbers(): Renumbering[] {
    // The console opens on the first display.
    const isConsole = (id: number) => id === (consoleDisplay(host) ?? screen.getPrimaryDisplay().id)
    const renumbered = findRenumbered(connected, choice, isConsole)
    if (!renumbered.length) return []
    choice = renumbered.reduce(renumber, choice)
    try {
      store(choice)
    } catch (error) {
      console.error('无法保存投影屏幕设置', error)
    }
    return renumbered
  }

  const targetsAmong = (displays: Display[]) => chooseTargets(displays, choice.selection, consoleDisplay(host))
  const targetDisplays = () => targetsAmong(screen.getAllDisplays())

  return {
    choice: () => choice,
    choose(ids, roles) {
      const chosen = readChoice({ ids, roles }, choice, describeConnected(host), host.text)
      store(chosen)
      choice = chosen
    },
    targetDisplays,
    displayRole: display => roleOf(choice.roles, display),
    update() {
      const before = targetsAmong(connected)
      connected = screen.getAllDisplays()
      const renumbered = followNumbers()
      return { added: targetDisplays().filter(({ id }) => !before.some(target => target.id === id)), renumbered }
    },
  }
}
