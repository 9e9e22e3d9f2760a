// The two panels that change a single entry: the question before a removal, and the new name.
import { joinTexts, t } from '../../common/i18n.ts'
import { drawn, followed, whenChanged } from '../../common/signals.ts'
import { $, writeHidden } from '../../common/ui-actions.ts'
import { normalizeText } from '../../scripture/scripture.ts'
import type { MediaItem, MediaType } from '../records.ts'
import { firstPick, importButton, removeAction, updateItems } from './list-update.ts'
import { currentItems, removalReason, searchFor, state } from './state.ts'
import { report } from './status.ts'

/**
 * Moving the focus must not make a long list jump.
 */
const quiet = { preventScroll: true }

/**
 * The id stands inside a quoted selector, so it is escaped. Null when the list shows no such row.
 */
const rowPart = (id: string, selector: string) =>
  document.querySelector<HTMLElement>(`#media-items [data-media-id="${CSS.escape(id)}"] ${selector}`)

/**
 * The type is kept beside the item because the list can be switched while a panel is open; both
 * confirmations compare it with the current type before they write.
 */
interface Entry {
  item: MediaItem
  type: MediaType
}

/** The entry that each panel is about. */
const panels = followed<{ removing: Entry | undefined; renaming: Entry | undefined }>({
  removing: undefined,
  renaming: undefined,
})

const confirm = () => $('#media-remove-confirm')
const field = () => $<HTMLInputElement>('#media-rename-input')
/**
 * Looks the entry up afresh, since the one a panel holds may have been replaced or removed
 * meanwhile.
 */
const find = (id: string) => currentItems().find(item => item.id === id)

function drawAvailability(): void {
  const { removing } = panels
  $<HTMLButtonElement>('#media-remove-accept').disabled =
    state.isBusy || !removing || removalReason(removing.item.id) !== ''
  $<HTMLButtonElement>('#media-remove-cancel').disabled = state.isBusy
}

/**
 * Closes the other panel first, as openRename does in turn, so that one at most is open. The focus
 * goes to the cancel button: Enter pressed at once removes nothing.
 */
export function requestRemoval(item: MediaItem): void {
  if (state.isBusy || removalReason(item.id)) return
  closeRename()
  panels.removing = { item, type: state.type }
  $('#media-remove-message').textContent = t('从列表移除「{0}」？', [item.title])
  writeHidden(confirm(), false)
  $('#media-remove-cancel').focus()
}

/** `moveFocus` also brings the keyboard back to where the panel was opened. */
export function closeRemoval(moveFocus = false): void {
  // Read before the entry is cleared, since the row to return to is found by it.
  const id = panels.removing?.item.id
  panels.removing = undefined
  writeHidden(confirm(), true)
  if (!moveFocus || !id) return
  // A disabled button can't take the focus, so the row's name comes next, and the import button
  // when the row is gone.
  const place = rowPart(id, `[data-media-action="${removeAction}"]:enabled`) ?? rowPart(id, '.imported-file-pick')
  ;(place ?? importButton()).focus(quiet)
}

/**
 * Checks everything again, because playback, screens or the list may have changed while the
 * question stood open. An entry that is already gone just closes the panel.
 */
async function confirmRemoval(): Promise<void> {
  const { removing } = panels
  if (state.isBusy || !removing || removing.type !== state.type) return
  const { id } = removing.item
  const reason = removalReason(id)
  if (reason) return report(reason)
  if (!find(id)) return closeRemoval(true)
  const isRemoved = await updateItems(
    currentItems().filter(item => item.id !== id),
    [],
    [id],
  )
  // After a failed update the question stays open, so that it can be confirmed again.
  if (!isRemoved) return
  closeRemoval()
  const current = document.querySelector<HTMLElement>('#media-items [aria-current="true"]')
  ;(current ?? firstPick() ?? importButton()).focus(quiet)
}

function openRename(): void {
  const item = state.selected
  if (state.isBusy || !item) return
  closeRemoval()
  panels.renaming = { item, type: state.type }
  field().value = item.title
  $('#media-original-name').textContent = joinTexts(t('原文件：'), item.originalName ?? item.title, t('（保持不变）'))
  writeHidden($('#media-rename-panel'), false)
  field().focus()
  field().select()
}

/**
 * Clears the entry without saving; what was typed is overwritten the next time the panel opens.
 */
function closeRename(moveFocus = false): void {
  panels.renaming = undefined
  writeHidden($('#media-rename-panel'), true)
  if (moveFocus) $('#media-rename').focus(quiet)
}

async function saveRename(): Promise<void> {
  const { renaming } = panels
  if (state.isBusy || !renaming || renaming.type !== state.type) return
  const { id } = renaming.item
  const { type } = renaming
  const title = field().value.trim()
  if (!title) {
    report(t('请填写显示名称。'))
    field().focus()
    return
  }
  if (!find(id)) return closeRename(true)
  // The first renaming fixes the original name: 'a.mp4' renamed to 'Intro' and then to 'Song'
  // keeps 'a.mp4'.
  const renamed = (item: MediaItem) => ({ ...item, title, originalName: item.originalName ?? item.title })
  const isSaved = await updateItems(currentItems().map(item => (item.id === id ? renamed(item) : item)))
  // The list may have been switched during the update; selection and search then belong to the
  // other one.
  if (!isSaved || state.type !== type) return
  // The selection still holds the entry with the old title, so it is taken from the list again.
  if (state.selected?.id === id) state.selected = find(id)
  // A search that the new title doesn't match would hide the renamed row, so it is cleared.
  if (!normalizeText(title).includes(normalizeText(state.queries[type]))) searchFor('')
  closeRename()
  report(t('已更新列表名称，原文件保持不变。'))
  $('#media-rename').focus(quiet)
}

export function setupPanels(): void {
  $('#media-remove-cancel').addEventListener('click', () => closeRemoval(true))
  $('#media-remove-accept').addEventListener('click', () => void confirmRemoval())
  confirm().addEventListener('keydown', event => {
    if (event.key !== 'Escape' || state.isBusy) return
    event.preventDefault()
    closeRemoval(true)
  })
  $('#media-rename').addEventListener('click', openRename)
  $('#media-rename-save').addEventListener('click', () => void saveRename())
  $('#media-rename-cancel').addEventListener('click', () => closeRename(true))
  $('#media-rename-panel').addEventListener('keydown', event => {
    // While an input method composes, Enter and Escape belong to it and not to the panel.
    if (event.isComposing) return
    // Enter counts in the field only; on a button it presses that button.
    const isSave = event.key === 'Enter' && event.target === field()
    if (!isSave && event.key !== 'Escape') return
    event.preventDefault()
    event.stopPropagation()
    // Saving checks for itself whether the program is busy; closing doesn't, hence the check here.
    if (isSave) void saveRename()
    else if (!state.isBusy) closeRename(true)
  })
  drawn(drawAvailability)
  // Another selection or the other list leaves nothing for them to be about.
  whenChanged(
    () => state.selected?.id,
    id => {
      if (panels.renaming && panels.renaming.item.id !== id) closeRename()
    },
  )
  whenChanged(
    () => state.type,
    () => closeRemoval(),
  )
}
