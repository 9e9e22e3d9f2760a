// The rows of a media list. A row stays in the page as long as its entry: what changes is written into it, and
// what the search leaves out is hidden.
import { joinTexts, t } from '../../common/i18n.ts'
import { $, actionIcon, button, element, moveInList, writeHidden, writeText } from '../../common/ui-actions.ts'
import { normalizeText } from '../../scripture/scripture.ts'
import type { MediaItem } from '../records.ts'
import { firstPick } from './list-update.ts'
import { createPurposeMenu, purposeName } from './purposes.ts'
import { currentItems, isOnAir, type MediaContext, type MediaState } from './state.ts'

function formatSize(bytes: number): string {
  const units = [
    ['GB', 1024 ** 3],
    ['MB', 1024 ** 2],
  ] as const
  const unit = units.find(([, size]) => bytes >= size)
  return unit ? `${(bytes / unit[1]).toFixed(1)} ${unit[0]}` : `${Math.max(1, Math.round(bytes / 1024))} KB`
}

/** Kind and size of the file, as far as they are known. */
export function fileInfo(item: MediaItem | undefined): string {
  if (!item) return ''
  const name = item.originalName ?? item.title
  const extension = name.includes('.') ? name.slice(name.lastIndexOf('.') + 1).toUpperCase() : ''
  const size = Number.isFinite(item.size) ? formatSize(item.size!) : ''
  return [extension, size].filter(Boolean).join(' · ')
}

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
      (normalizeText(title).includes(query) || normalizeText(originalName).includes(query)),
  )
}

/** What a row's button does, the same in every language. */
export const removeAction = '移除'

interface Row {
  element: HTMLElement
  /** Writes what the entry and its place among the shown ones say. */
  write(item: MediaItem, above: MediaItem | undefined, below: MediaItem | undefined): void
}

export interface MediaRows {
  draw(): void
  /** Badges and what may be removed change with the playback and with the screens. */
  refresh(): void
}

export function createRows(context: MediaContext): MediaRows {
  const { options, state, audio, calls } = context
  const list = $('#media-items')
  /** By type and id; those of the other type wait outside the page. */
  const rows = new Map<string, Row>()

  /** Past the neighbour that is shown, however many others lie between them. */
  function swap(item: MediaItem, neighbour: MediaItem): void {
    const items = [...currentItems(state)]
    const places = [item, neighbour].map(({ id }) => items.findIndex(each => each.id === id))
    const [from = -1, to = -1] = places
    if (from < 0 || to < 0) return
    ;[items[from], items[to]] = [items[to]!, items[from]!]
    void calls.updateItems(items)
  }

  function createAction(icon: string, label: string, name: string, press: () => void): HTMLButtonElement {
    const made = button('', press, 'icon-only')
    made.dataset.mediaAction = name
    made.title = label
    return actionIcon(made, icon, { compact: true })
  }

  const purposes = createPurposeMenu(({ id }, category) => {
    void calls.updateItems(currentItems(state).map(item => (item.id === id ? { ...item, category } : item)))
  })

  function createRow(first: MediaItem): Row {
    let item = first
    let neighbours: { above?: MediaItem; below?: MediaItem } = {}
    let written = ''
    const row = element('li', 'row media-row')
    row.dataset.mediaId = item.id
    const pick = button('', () => {
      void calls.select(item)
      pick.focus({ preventScroll: true })
    })
    pick.className = 'imported-file-pick'
    const icon = element('span')
    options.renderIcon(icon, state.type === 'audio' ? 'audio' : 'video')
    const name = element('span', 'imported-file-name')
    const info = element('small')
    const badge = element('span', 'media-row-state tag')
    const text = element('span', 'row-text')
    text.append(name, info)
    pick.append(icon, text, badge)
    const purpose = state.type === 'audio' ? purposes.createButton(() => item) : undefined
    const up = createAction('up', t('上移'), '上移', () => neighbours.above && swap(item, neighbours.above))
    const down = createAction('down', t('下移'), '下移', () => neighbours.below && swap(item, neighbours.below))
    const remove = createAction('trash', t('移除'), removeAction, () => calls.requestRemoval(item))
    remove.classList.add('danger')
    row.append(pick, ...(purpose ? [purpose] : []), up, down, remove)
    return {
      element: row,
      write(next, above, below) {
        item = next
        neighbours = { above, below }
        const isChosen = item.id === state.selected?.id
        // Each write costs the row a new style, and a long list has hundreds.
        const look = JSON.stringify([item, isChosen, state.isBusy, !above, !below])
        if (look === written) return
        written = look
        const { title, originalName = title } = item
        writeText(name, title)
        writeText(info, fileInfo(item))
        pick.title = originalName === title ? title : `${title}\n${joinTexts(t('原文件：'), originalName)}`
        pick.ariaCurrent = isChosen ? 'true' : null
        if (purpose) {
          const value = purposeName(item)
          writeText(purpose, value)
          purpose.ariaLabel = `${t('音乐用途')} · ${title} · ${value}`
          purpose.disabled = state.isBusy
        }
        for (const [action, label] of [
          [up, t('上移')],
          [down, t('下移')],
          [remove, t('移除')],
        ] as const) {
          action.ariaLabel = `${label} ${title}`
        }
        up.disabled = state.isBusy || !above
        down.disabled = state.isBusy || !below
      },
    }
  }

  function rowOf(item: MediaItem): Row {
    const key = `${state.type} ${item.id}`
    const row = rows.get(key) ?? createRow(item)
    rows.set(key, row)
    return row
  }

  function draw(): void {
    const items = currentItems(state)
    const shown = matchingItems(state)
    const wanted = items.map(item => rowOf(item).element)
    const isSame = wanted.length === list.children.length && wanted.every((row, place) => row === list.children[place])
    if (!isSame) {
      const { activeElement } = document
      for (const row of [...list.children]) if (!wanted.includes(row as HTMLElement)) row.remove()
      // Moving one row leaves the others where they are.
      for (const [place, row] of wanted.entries()) {
        if (list.children[place] !== row) list.insertBefore(row, list.children[place] ?? null)
      }
      if (activeElement instanceof HTMLElement && list.contains(activeElement)) {
        activeElement.focus({ preventScroll: true })
      }
    }
    for (const item of items) {
      const place = shown.indexOf(item)
      const row = rowOf(item)
      writeHidden(row.element, place < 0)
      row.write(item, shown[place - 1], place < 0 ? undefined : shown[place + 1])
    }
    for (const [key, { element }] of rows) {
      const isKept = key.startsWith(`${state.type} `) ? element.isConnected : true
      if (!isKept) rows.delete(key)
    }
    list.ariaBusy = String(state.isBusy)
  }

  function stateOf(id: string): [text: string, playback: '' | 'selected' | 'active'] {
    if (isOnAir(options, id)) return [t('已上屏'), 'active']
    const isLoaded = state.type === 'audio' && audio.loadedId() === id
    const { paused, ended, currentTime } = audio.element
    if (isLoaded && !paused) return [t('播放中'), 'active']
    if (state.selected?.id !== id) return ['', '']
    return [isLoaded && currentTime > 0 && !ended ? t('已暂停') : t('已选择'), 'selected']
  }

  function refresh(): void {
    for (const row of list.children as HTMLCollectionOf<HTMLElement>) {
      const id = row.dataset.mediaId ?? ''
      const [text, playback] = stateOf(id)
      const badge = row.querySelector<HTMLElement>('.media-row-state')!
      writeText(badge, text)
      writeHidden(badge, !text)
      if (row.dataset.playback !== playback) row.dataset.playback = playback
      // Green belongs to what a screen shows; sound is not on the screens.
      const isLive = playback === 'active' && isOnAir(options, id)
      const tone = isLive ? 'live' : playback === 'active' ? 'sound' : ''
      if (badge.dataset.state !== tone) badge.dataset.state = tone
      const rowState = isLive ? 'live' : state.selected?.id === id ? 'chosen' : ''
      if (!rowState) delete row.dataset.state
      else if (row.dataset.state !== rowState) row.dataset.state = rowState
      const remove = row.querySelector<HTMLButtonElement>(`[data-media-action="${removeAction}"]`)!
      const reason = calls.removalReason(id)
      const isHeld = state.isBusy || reason !== ''
      if (remove.disabled !== isHeld) remove.disabled = isHeld
      const title = reason || t('移除')
      if (remove.title !== title) remove.title = title
    }
  }

  list.addEventListener('keydown', event => {
    moveInList(event, [...list.querySelectorAll<HTMLElement>(':scope > :not([hidden]) .imported-file-pick')])
  })
  $('#media-search').addEventListener('keydown', event => {
    if (event.key !== 'ArrowDown' || event.isComposing) return
    event.preventDefault()
    event.stopPropagation()
    firstPick()?.focus()
  })

  return { draw, refresh }
}
