// Which displays get an output window and how they are called: the operator's selection and roles,
// their checks, and the choice of the target displays. No windows here.
import { readFileSync } from 'node:fs'
import type { DisplayRole, DisplayStatus, SelectedDisplay } from '../common/projection-status.ts'
import { fieldsOf, isRecord } from '../common/unchecked.ts'
import type { Display } from './shell/api.ts'

export type Selection = SelectedDisplay[] | null
export type DisplayRoles = Record<string, DisplayRole>

export type Translate = (source: string) => string

const displayRoles: ReadonlySet<unknown> = new Set<DisplayRole>(['audience', 'stage', 'broadcast'])

function validSelection(value: unknown): value is SelectedDisplay[] {
  return (
    Array.isArray(value) &&
    value.length > 0 &&
    value.every(entry => Number.isInteger(entry?.id) && typeof entry.name === 'string')
  )
}

/** The stored selection; anything else means that the host chooses the display. */
export function storedSelection(value: unknown): Selection {
  return validSelection(value) ? value.map(({ id, name }) => ({ id, name })) : null
}

/** The selection that older versions kept in a file of its own. */
export function readSelection(file: string): Selection {
  try {
    return storedSelection(JSON.parse(readFileSync(file, 'utf8')))
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') console.error('无法读取投影屏幕设置', error)
    return null
  }
}

export function storedRoles(value: unknown): DisplayRoles {
  const entries = Object.entries(fieldsOf(value))
  return Object.fromEntries(entries.filter((entry): entry is [string, DisplayRole] => displayRoles.has(entry[1])))
}

export function roleOf(roles: DisplayRoles, display: Pick<Display, 'id'>): DisplayRole {
  return roles[display.id] ?? 'audience'
}

/** What displays are called that have no name of their own. */
const madeUpLabels = (text: Translate) => ({ internal: text('内建屏幕'), external: text('外接屏幕') })

export const isMadeUp = (label: string, text: Translate): boolean => Object.values(madeUpLabels(text)).includes(label)

export const displayLabel = ({ label, internal }: Display, text: Translate): string =>
  label.trim() || madeUpLabels(text)[internal ? 'internal' : 'external']

/** As in a projector's own menu: a full-HD one stays one where the system enlarges everything. */
export const pixelsOf = ({ bounds, scaleFactor }: Display): string =>
  [bounds.width, bounds.height].map(length => Math.round(length * scaleFactor)).join(' × ')

const displayName = (display: Display, text: Translate): string =>
  `${displayLabel(display, text)}（${pixelsOf(display)}）`

export interface DisplayPlaces {
  /** The display that holds the console window. */
  console: number | undefined
  primary: number | undefined
}

export function describeDisplays(displays: Display[], places: DisplayPlaces, text: Translate): DisplayStatus[] {
  const names = displays.map(display => displayName(display, text))
  return displays.map(({ id, bounds }, position) => {
    const name = names[position] ?? ''
    const unique = names.indexOf(name) === names.lastIndexOf(name)
    return {
      id,
      name: unique ? name : `${name} · ${text('位置')} ${bounds.x}, ${bounds.y}`,
      width: bounds.width,
      height: bounds.height,
      console: id === places.console,
      primary: id === places.primary,
      number: position + 1,
    }
  })
}

/** Always in display order, whatever the order of the selection. */
export function chooseTargets(
  displays: Display[],
  selection: Selection,
  consoleDisplay: number | undefined,
): Display[] {
  if (selection) return displays.filter(({ id }) => selection.some(selected => selected.id === id))
  const free = displays.find(({ id }) => id !== consoleDisplay) ?? displays[0]
  return free ? [free] : []
}

/** Every display that may be selected: the connected ones, and those saved before under the name they had. */
function knownDisplays(current: Selection, connected: DisplayStatus[]): Map<number, string> {
  return new Map([...(current ?? []), ...connected].map(({ id, name }) => [id, name]))
}

export interface DisplayChoice {
  selection: Selection
  roles: DisplayRoles
}

/** The choice that a page asks for; without roles the current ones stay. Fails on what isn't a choice. */
export function readChoice(
  request: { ids: unknown; roles: unknown },
  current: DisplayChoice,
  connected: DisplayStatus[],
  text: Translate,
): DisplayChoice {
  const known = knownDisplays(current.selection, connected)
  const { ids, roles } = request
  if (
    ids !== null &&
    !(Array.isArray(ids) && ids.length > 0 && new Set(ids).size === ids.length && ids.every(id => known.has(id)))
  ) {
    throw new Error(text('请选择可用或之前保存的屏幕'))
  }
  if (
    roles !== undefined &&
    !(isRecord(roles) && Object.entries(roles).every(([id, role]) => known.has(Number(id)) && displayRoles.has(role)))
  ) {
    throw new Error('无效的屏幕用途。')
  }
  return {
    selection: ids && (ids as number[]).map(id => ({ id, name: known.get(id) ?? '' })),
    roles: roles === undefined ? current.roles : { ...(roles as DisplayRoles) },
  }
}
