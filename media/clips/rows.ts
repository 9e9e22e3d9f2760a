// The rows of a media list. A row is kept as long as its entry, and what changes is written into it.
import { $, createLongList, moveInList } from '../../common/ui-actions.ts'
import { normalizeText } from '../../scripture/scripture.ts'
import type { MediaItem } from '../records.ts'
import { firstPick, updateItems } from './list-update.ts'
import { createPurposeMenu, type PurposeMenu } from './purposes.ts'
import { createRow, type Row } from './row.ts'
import { currentItems, state } from './state.ts'

export const isFiltered = (): boolean =>
  normalizeText(state.queries[state.type]) !== '' || (state.type === 'audio' && state.purpose !== 'all')

export function matchingItems(): MediaItem[] {
  const { type, queries } = state
  const query = normalizeText(queries[type])
  const purpose = type === 'audio' ? state.purpose : 'all'
  return currentItems().filter(
    ({ title, originalName = '', category = 'uncategorized' }) =>
      (purpose === 'all' || category === purpose) &&
      (!query || normalizeText(title).includes(query) || normalizeText(originalName).includes(query)),
  )
}

/** Made with the workspace. */
let longList: ReturnType<typeof createLongList>
let purposes: PurposeMenu

/** By type and id; those that are not shown wait outside the page. */
const rows = new Map<string, Row>()

/** Past the neighbour that is shown, however many others lie between them. */
function swap(item: MediaItem, neighbour: MediaItem): void {
  const items = [...currentItems()]
  const places = [item, neighbour].map(({ id }) => items.findIndex(each => each.id === id))
  const [from = -1, to = -1] = places
  if (from < 0 || to < 0) return
  ;[items[from], items[to]] = [items[to]!, items[from]!]
  void updateItems(items)
}

const keyOf = ({ id }: MediaItem) => `${state.type} ${id}`

export function drawRows(): void {
  const shown = matchingItems()
  const wanted = shown.map((item, index) => {
    const place = { item, above: shown[index - 1], below: shown[index + 1] }
    const row = rows.get(keyOf(item)) ?? createRow({ purposes, swap }, place)
    rows.set(keyOf(item), row)
    row.write(place)
    return row
  })
  longList.show(wanted)
  const kept = new Set(currentItems().map(keyOf))
  for (const key of rows.keys()) if (key.startsWith(`${state.type} `) && !kept.has(key)) rows.delete(key)
  $('#media-items').ariaBusy = String(state.isBusy)
}

/** Badges and what may be removed change with the playback and with the screens. */
export function refreshRows(): void {
  for (const row of rows.values()) if (row.element.isConnected) row.refresh()
}

export function setupRows(): void {
  const list = $('#media-items')
  longList = createLongList(list)
  purposes = createPurposeMenu(({ id }, category) => {
    void updateItems(currentItems().map(item => (item.id === id ? { ...item, category } : item)))
  })
  list.addEventListener('keydown', event => {
    moveInList(event, [...list.querySelectorAll<HTMLElement>('.imported-file-pick')])
  })
  $('#media-search').addEventListener('keydown', event => {
    if (event.key !== 'ArrowDown' || event.isComposing) return
    event.preventDefault()
    event.stopPropagation()
    firstPick()?.focus()
  })
}
