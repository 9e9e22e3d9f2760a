// The rows of a media list. A row is kept as long as its entry, and what changes is written into it.
import { $, createLongList, moveInList } from '../../common/ui-actions.ts'
import { normalizeText } from '../../scripture/scripture.ts'
import type { MediaItem } from '../records.ts'
import { firstPick } from './list-update.ts'
import { createPurposeMenu } from './purposes.ts'
import { createRow, type Row } from './row.ts'
import { currentItems, type MediaContext, type MediaState } from './state.ts'

/**
 * `addControls` creates this element, so it has to run before the first draw. The chosen purpose
 * lives in the element alone, not in the state.
 */
const purposeFilter = () => $<HTMLSelectElement>('#media-audio-category')

export const isFiltered = ({ type, queries }: MediaState): boolean =>
  normalizeText(queries[type]) !== '' || (type === 'audio' && purposeFilter().value !== 'all')

export function matchingItems(state: MediaState): MediaItem[] {
  const { type, queries } = state
  const query = normalizeText(queries[type])
  const purpose = type === 'audio' ? purposeFilter().value : 'all'
  return currentItems(state).filter(
    ({ title, originalName = '', category = 'uncategorized' }) =>
      (purpose === 'all' || category === purpose) &&
      (!query || normalizeText(title).includes(query) || normalizeText(originalName).includes(query)),
  )
}

export interface MediaRows {
  draw(): void
  /** Badges and what may be removed change with the playback and with the screens. */
  refresh(): void
}

export function createRows(context: MediaContext): MediaRows {
  const { state, calls } = context
  const list = $('#media-items')
  const longList = createLongList(list)
  /** By type and id; those that are not shown wait outside the page. */
  const rows = new Map<string, Row>()

  /** Past the neighbour that is shown, however many others lie between them. */
  function swap(item: MediaItem, neighbour: MediaItem): void {
    // With `a`, `b`, `c` in the list and `b` filtered out, moving `c` up gives `c`, `b`, `a`: the
    // two trade places and `b` keeps its own. This works on a copy, as the list in the state is
    // read-only.
    const items = [...currentItems(state)]
    const places = [item, neighbour].map(({ id }) => items.findIndex(each => each.id === id))
    // `findIndex` gives -1 for an entry that is gone from the list by now, and nothing is written
    // then.
    const [from = -1, to = -1] = places
    if (from < 0 || to < 0) return
    ;[items[from], items[to]] = [items[to]!, items[from]!]
    void calls.updateItems(items)
  }

  const purposes = createPurposeMenu(({ id }, category) => {
    void calls.updateItems(currentItems(state).map(item => (item.id === id ? { ...item, category } : item)))
  })

  const keyOf = ({ id }: MediaItem) => `${state.type} ${id}`

  function draw(): void {
    const shown = matchingItems(state)
    const wanted = shown.map((item, index) => {
      const place = { item, above: shown[index - 1], below: shown[index + 1] }
      const row = rows.get(keyOf(item)) ?? createRow({ context, purposes, swap }, place)
      rows.set(keyOf(item), row)
      // Written for reused rows as well, since their entry or their neighbours may have changed.
      row.write(place)
      return row
    })
    longList.show(wanted)
    // Taken from the whole list, not from what is shown: a row that a search hides is kept for
    // later, and one whose entry is gone is dropped. Rows of the other type, told by the prefix of
    // the key, are left alone.
    const kept = new Set(currentItems(state).map(keyOf))
    for (const key of rows.keys()) if (key.startsWith(`${state.type} `) && !kept.has(key)) rows.delete(key)
    list.ariaBusy = String(state.isBusy)
  }

  function refresh(): void {
    // Hidden rows are passed over; `draw` writes them before they are shown again.
    for (const row of rows.values()) if (row.element.isConnected) row.refresh()
  }

  list.addEventListener('keydown', event => {
    // Queried at each key press, because drawing changes the rows and their order.
    moveInList(event, [...list.querySelectorAll<HTMLElement>('.imported-file-pick')])
  })
  $('#media-search').addEventListener('keydown', event => {
    if (event.key !== 'ArrowDown' || event.isComposing) return
    event.preventDefault()
    event.stopPropagation()
    firstPick()?.focus()
  })

  return { draw, refresh }
}
