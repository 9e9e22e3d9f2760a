// The two panels that change a single entry: the question before a removal, and the new name.
import { joinTexts, t } from '../../common/i18n.ts'
import { $, writeHidden } from '../../common/ui-actions.ts'
import { normalizeText } from '../../scripture/scripture.ts'
import type { MediaItem, MediaType } from '../records.ts'
import { firstPick, importButton } from './list-update.ts'
import { removeAction } from './row.ts'
import { currentItems, type MediaContext } from './state.ts'

const quiet = { preventScroll: true }

/**
 * Finds a part of an entry's row, or null while a search or filter keeps that row out of the list.
 */
const rowPart = (id: string, selector: string) =>
  document.querySelector<HTMLElement>(`#media-items [data-media-id="${CSS.escape(id)}"] ${selector}`)

/**
 * At most one of the two panels is open, since opening one closes the other. Each keeps the type
 * beside its entry, because the shown type may have changed by the time it is confirmed.
 */
export function createPanels({ state, calls }: MediaContext) {
  /** The entry that a panel is about. */
  let removing: { item: MediaItem; type: MediaType } | undefined
  let renaming: { item: MediaItem; type: MediaType } | undefined
  const confirm = $('#media-remove-confirm')
  const accept = $<HTMLButtonElement>('#media-remove-accept')
  const panel = $('#media-rename-panel')
  const field = $<HTMLInputElement>('#media-rename-input')

  const find = (id: string) => currentItems(state).find(item => item.id === id)

  function updateAvailability(): void {
    accept.disabled = state.isBusy || !removing || calls.removalReason(removing.item.id) !== ''
    $<HTMLButtonElement>('#media-remove-cancel').disabled = state.isBusy
  }

  function requestRemoval(item: MediaItem): void {
    if (state.isBusy || calls.removalReason(item.id)) return
    closeRename()
    removing = { item, type: state.type }
    $('#media-remove-message').textContent = t('从列表移除「{0}」？', [item.title])
    writeHidden(confirm, false)
    updateAvailability()
    // The focus goes to the button that changes nothing, so a further Enter doesn't remove the
    // entry.
    $('#media-remove-cancel').focus()
  }

  function closeRemoval(moveFocus = false): void {
    const id = removing?.item.id
    removing = undefined
    writeHidden(confirm, true)
    if (!moveFocus || !id) return
    // The row's removal button can't take the focus while it is disabled, so the row itself comes
    // next, and the import button where the row isn't shown.
    const place = rowPart(id, `[data-media-action="${removeAction}"]:enabled`) ?? rowPart(id, '.imported-file-pick')
    ;(place ?? importButton()).focus(quiet)
  }

  async function confirmRemoval(): Promise<void> {
    if (state.isBusy || !removing || removing.type !== state.type) return
    const { id } = removing.item
    const reason = calls.removalReason(id)
    if (reason) return calls.report(reason)
    // The list may have been read anew since the question was asked; an entry that is gone leaves
    // just the panel to close.
    if (!find(id)) return closeRemoval(true)
    const isRemoved = await calls.updateItems(
      currentItems(state).filter(item => item.id !== id),
      [],
      [id],
    )
    // Both `false` and `undefined`, the answer while another update runs, leave the question open
    // for another try.
    if (!isRemoved) return
    closeRemoval()
    const current = document.querySelector<HTMLElement>('#media-items [aria-current="true"]')
    ;(current ?? firstPick() ?? importButton()).focus(quiet)
  }

  function openRename(): void {
    const item = state.selected
    if (state.isBusy || !item) return
    closeRemoval()
    renaming = { item, type: state.type }
    field.value = item.title
    $('#media-original-name').textContent = joinTexts(t('原文件：'), item.originalName ?? item.title, t('（保持不变）'))
    writeHidden(panel, false)
    field.focus()
    field.select()
  }

  function closeRename(moveFocus = false): void {
    renaming = undefined
    writeHidden(panel, true)
    if (moveFocus) $('#media-rename').focus(quiet)
  }

  async function saveRename(): Promise<void> {
    if (state.isBusy || !renaming || renaming.type !== state.type) return
    const { id } = renaming.item
    const { type } = renaming
    const title = field.value.trim()
    if (!title) {
      calls.report(t('请填写显示名称。'))
      field.focus()
      return
    }
    if (!find(id)) return closeRename(true)
    // The first title is kept for good: renaming `a` to `b` and then to `c` leaves `originalName`
    // at `a`.
    const renamed = (item: MediaItem) => ({ ...item, title, originalName: item.originalName ?? item.title })
    const isSaved = await calls.updateItems(currentItems(state).map(item => (item.id === id ? renamed(item) : item)))
    // If the other type is shown by now, search, selection and focus belong to that one and stay
    // untouched.
    if (!isSaved || state.type !== type) return
    // `renamed` makes a new object, so the selection would go on showing the old title if it
    // weren't taken from the list again.
    if (state.selected?.id === id) state.selected = find(id)
    // A search that the new title doesn't contain is emptied, as it could otherwise take the
    // renamed row out of sight.
    if (!normalizeText(title).includes(normalizeText(state.queries[type]))) state.queries[type] = ''
    closeRename()
    calls.render()
    calls.report(t('已更新列表名称，原文件保持不变。'))
    $('#media-rename').focus(quiet)
  }

  $('#media-remove-cancel').addEventListener('click', () => closeRemoval(true))
  accept.addEventListener('click', () => void confirmRemoval())
  confirm.addEventListener('keydown', event => {
    if (event.key !== 'Escape' || state.isBusy) return
    event.preventDefault()
    closeRemoval(true)
  })
  $('#media-rename').addEventListener('click', openRename)
  $('#media-rename-save').addEventListener('click', () => void saveRename())
  $('#media-rename-cancel').addEventListener('click', () => closeRename(true))
  panel.addEventListener('keydown', event => {
    // While an input method is composing, Enter and Escape belong to it.
    if (event.isComposing) return
    const isSave = event.key === 'Enter' && event.target === field
    if (!isSave && event.key !== 'Escape') return
    event.preventDefault()
    event.stopPropagation()
    if (isSave) void saveRename()
    else if (!state.isBusy) closeRename(true)
  })

  return {
    requestRemoval,
    closeRemoval,
    closeRename,
    updateAvailability,
    /** A selection or a list of another type leaves nothing for the panels to be about. */
    follow(item: MediaItem | undefined): void {
      // A rename is about the selected entry and ends with it. A removal can be asked for from a
      // row that isn't selected, so a new selection leaves it open and just a change of type
      // closes it.
      if (renaming && renaming.item.id !== item?.id) closeRename()
      if (removing && removing.type !== state.type) closeRemoval()
    },
  }
}
