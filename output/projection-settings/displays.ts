// What the display dialog says about the connected and the saved displays.
import { t } from '../../common/i18n.ts'
import type { DisplayStatus, ProjectionStatus } from '../../common/projection-status.ts'

export interface DisplayRow {
  id: number
  /** The number in display order, or a dash. */
  number: string
  name: string
  details: string
}

/** The pixels, which the host puts behind the name in full-width brackets. */
const size = /（(\d+ × \d+)）/

export const withoutSize = (name: string): string => name.replace(size, '')

/** With the brackets of the interface's language. */
export function withSize(name: string): string {
  const [label = '', pixels, rest = ''] = name.split(size)
  return pixels ? t('{0}（{1}）', [label, pixels]) + rest : name
}

function connectedRow({ id, number, name, width, height, console: isConsole, primary }: DisplayStatus): DisplayRow {
  const details = [size.exec(name)?.[1] ?? `${width} × ${height}`]
  if (isConsole) details.push(t('控制台所在屏'))
  if (primary) details.push(t('主屏'))
  return { id, number: String(number), name: withoutSize(name), details: details.join(' · ') }
}

/** The connected displays in their order, then those of the selection that are not connected. */
export function displayRows({ displays, selection }: Pick<ProjectionStatus, 'displays' | 'selection'>): DisplayRow[] {
  const missing = (selection ?? []).filter(({ id }) => !displays.some(display => display.id === id))
  return [
    ...displays.map(connectedRow),
    ...missing.map(({ id, name }) => ({ id, number: '—', name: withoutSize(name), details: t('未连接') })),
  ]
}

export const recommendedDisplay = (displays: readonly DisplayStatus[]): DisplayStatus | undefined =>
  displays.find(display => !display.console) ?? displays[0]

/** Names of the displays with visible windows, when they are not the ones that a new show would use. */
export function currentDisplays({ displays, visible, targetIds }: ProjectionStatus): string[] {
  const shown = visible.map(window => window.id)
  const isAsChosen = shown.length === targetIds.length && shown.every(id => targetIds.includes(id))
  if (isAsChosen) return []
  return shown.map(id => displays.find(display => display.id === id)?.name ?? String(id)).map(withSize)
}
