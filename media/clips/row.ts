// One row of a media list. It stands there with its name; what else it tells, and what can be done with its entry, is
// made when it comes near the view.
import { joinTexts, t } from '../../common/i18n.ts'
import {
  actionIcon,
  button,
  element,
  type LongRow,
  writeHidden,
  writeText,
  writeTitle,
} from '../../common/ui-actions.ts'
import type { MediaItem } from '../records.ts'
import { removeAction } from './list-update.ts'
import { requestRemoval } from './panels.ts'
import { type PurposeMenu, purposeName } from './purposes.ts'
import { select } from './selection.ts'
import { audio, isOnAir, options, removalReason, state } from './state.ts'

/**
 * The larger unit stands first because the first that fits is taken: 5,242,880 bytes give '5.0
 * MB'. Below one MB it counts whole KB and at least one, so 300 bytes give '1 KB'.
 */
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
  // The original name comes first, since a new title may have lost the extension. 'a.b.mp4' gives
  // 'MP4'; a name without a dot gives none.
  const name = item.originalName ?? item.title
  const extension = name.includes('.') ? name.slice(name.lastIndexOf('.') + 1).toUpperCase() : ''
  const size = Number.isFinite(item.size) ? formatSize(item.size!) : ''
  // An unknown part is dropped together with its separator.
  return [extension, size].filter(Boolean).join(' · ')
}

/** The entry with those that the list shows before and after it. */
interface Place {
  item: MediaItem
  above: MediaItem | undefined
  below: MediaItem | undefined
}

/** What a complete row has besides its name. */
interface Details {
  /**
   * `write` follows the entry and its place in the list, `refresh` what plays or is selected.
   */
  write(): void
  refresh(): void
}

export interface Row extends LongRow {
  write(place: Place): void
  /** Badge and removal change with the playback and with the screens. */
  refresh(): void
}

interface RowGiven {
  purposes: PurposeMenu
  swap(item: MediaItem, neighbour: MediaItem): void
}

/**
 * `name` is the fixed mark by which other code finds the button, as the removal panel does;
 * `label` is the translated text.
 */
function createAction(icon: string, label: string, name: string, press: () => void): HTMLButtonElement {
  const made = button('', press, 'icon-only')
  made.dataset.mediaAction = name
  made.title = label
  return actionIcon(made, icon, { compact: true })
}

/**
 * The handlers read `place` when they are pressed, so a row that moves gets a new place and keeps
 * its buttons.
 */
export function createRow({ purposes, swap }: RowGiven, first: Place): Row {
  let place = first
  let written = ''
  let details: Details | undefined
  const row = element('li', 'row media-row')
  // Set once and not by `write`, so a row has to stay with the entry it was made for.
  row.dataset.mediaId = place.item.id
  const pick = button('', () => {
    void select(place.item)
    pick.focus({ preventScroll: true })
  })
  pick.className = 'imported-file-pick'
  const name = element('span', 'imported-file-name')
  const text = element('span', 'row-text')
  text.append(name)
  pick.append(text)
  row.append(pick)

  // The first that holds wins: on a screen, then playing, then selected. A selected sound counts
  // as paused only between its start and its end; at 0 or after the end it is just selected.
  function playback(): [text: string, state: '' | 'selected' | 'active'] {
    const { id } = place.item
    if (isOnAir(id)) return [t('已上屏'), 'active']
    const isLoaded = state.type === 'audio' && audio.loadedId() === id
    const { paused, ended, currentTime } = audio.element
    if (isLoaded && !paused) return [t('播放中'), 'active']
    if (state.selected?.id !== id) return ['', '']
    return [isLoaded && currentTime > 0 && !ended ? t('已暂停') : t('已选择'), 'selected']
  }

  // Appends the parts anew at each call, so a row is completed once. The type is read here, and a
  // row made for a film gets no purpose button.
  function createDetails(): Details {
    const icon = element('span')
    options.renderIcon(icon, state.type === 'audio' ? 'audio' : 'video')
    const info = element('small')
    const badge = element('span', 'media-row-state tag')
    const purpose = state.type === 'audio' ? purposes.createButton(() => place.item) : undefined
    // Without a neighbour the press does nothing, even before the button is drawn as disabled.
    const up = createAction('up', t('上移'), '上移', () => place.above && swap(place.item, place.above))
    const down = createAction('down', t('下移'), '下移', () => place.below && swap(place.item, place.below))
    const remove = createAction('trash', t('移除'), removeAction, () => requestRemoval(place.item))
    remove.classList.add('danger')
    pick.prepend(icon)
    text.append(info)
    pick.append(badge)
    row.append(...(purpose ? [purpose] : []), up, down, remove)
    return {
      write() {
        const { item, above, below } = place
        const { title } = item
        writeText(info, fileInfo(item))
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
      refresh() {
        const { id } = place.item
        const [text, played] = playback()
        writeText(badge, text)
        writeHidden(badge, !text)
        // Here and below, an attribute is written only when it changes, since refreshing happens
        // often and each write can cost a new style.
        if (row.dataset.playback !== played) row.dataset.playback = played
        // Green belongs to what a screen shows; sound is not on the screens.
        const isLive = played === 'active' && isOnAir(id)
        // A sound that plays gets 'sound', an entry on a screen 'live', and one that is merely
        // selected or paused no tone.
        const tone = isLive ? 'live' : played === 'active' ? 'sound' : ''
        if (badge.dataset.state !== tone) badge.dataset.state = tone
        const rowState = isLive ? 'live' : state.selected?.id === id ? 'chosen' : ''
        if (!rowState) delete row.dataset.state
        else if (row.dataset.state !== rowState) row.dataset.state = rowState
        // The same reason that makes requestRemoval refuse disables the button and becomes its
        // tooltip.
        const reason = removalReason(id)
        const isHeld = state.isBusy || reason !== ''
        if (remove.disabled !== isHeld) remove.disabled = isHeld
        writeTitle(remove, reason || t('移除'))
      },
    }
  }

  return {
    element: row,
    complete() {
      details = createDetails()
      // Earlier writes reached only the name, so the new parts are filled at once.
      details.write()
      details.refresh()
    },
    write(next) {
      // Taken over before the early return below: a swap must use the new neighbours even when the
      // row looks the same.
      place = next
      const { item, above, below } = place
      const isChosen = item.id === state.selected?.id
      // Each write costs the row a new style, and a long list has hundreds.
      const look = JSON.stringify([item, isChosen, state.isBusy, !above, !below])
      if (look === written) return
      written = look
      const { title, originalName = title } = item
      writeText(name, title)
      pick.title = originalName === title ? title : `${title}\n${joinTexts(t('原文件：'), originalName)}`
      // Null takes the attribute away; the removal panel looks for 'true' to find the chosen row.
      pick.ariaCurrent = isChosen ? 'true' : null
      details?.write()
    },
    // Before the row is complete there is no badge or button to refresh.
    refresh: () => details?.refresh(),
  }
}
