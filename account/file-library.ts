// The page of the account's cloud files: opened from the rail to look after them, or beside a file input to take
// one of them there.
import type { FileLibraryStatus } from '../common/account-records.ts'
import { t } from '../common/i18n.ts'
import { $, hostValue, openConsolePage } from '../common/ui-actions.ts'
import type { FileOrder, FileType } from './file-library/files.ts'
import { type ImportPlace, setupImportButtons } from './file-library/import-buttons.ts'
import { createOperations } from './file-library/operations.ts'
import { createFileRows } from './file-library/rows.ts'
import { createLibraryState, freshPage, type LibraryState } from './file-library/state.ts'
import { createTransferTrack } from './file-library/transfer-track.ts'
import { createLibraryView } from './file-library/view.ts'

/**
 * Joins the parts that share one `state`: the handlers here change it and then have the view draw
 * it. Without a file library control it does nothing, and the page's markup stays as it is.
 */
export function setupFileLibrary(): void {
  const { fileLibraryControl, subscriptionControl } = window
  if (!fileLibraryControl) return

  const panel = $('#cloud-file-library')
  const entry = $<HTMLButtonElement>('#cloud-file-library-open')
  const back = $<HTMLButtonElement>('#file-library-back')
  const search = $<HTMLInputElement>('#file-library-search')
  const sort = $<HTMLSelectElement>('#file-library-sort')
  const pageField = $<HTMLInputElement>('#file-library-page')
  const confirmation = $<HTMLDialogElement>('#file-library-confirm')
  const state = createLibraryState()
  let hidePage = () => {}

  // `operations` is made further down and needs the view, which needs these rows. The arrow
  // function looks it up only when a row is used, by which time it exists.
  const rows = createFileRows({ choose, use: () => operations.use() })
  const view = createLibraryView(state, rows)
  const track = createTransferTrack(cancelTransfer)
  const operations = createOperations({ state, view, track, listed: () => setAvailability(true, true), close })
  const imports = setupImportButtons(open)

  // Also called when no transfer may be running, so a refusal is ignored.
  function cancelTransfer(): void {
    fileLibraryControl.call('cancel-transfer').catch(() => {})
  }

  // Whether there is a library

  /** Nobody has answered for this account yet. */
  let isUnknown = true

  // The entry needs only a library; the buttons beside file inputs need one that is configured as
  // well.
  function setAvailability(isAvailable: boolean, isConfigured: boolean): void {
    entry.hidden = !isAvailable
    imports.show(isAvailable && isConfigured)
  }

  async function askStatus(): Promise<void> {
    // Kept from before the call. If the account changes while the host answers, the numbers differ
    // and the old account's answer is dropped.
    const { epoch } = state
    try {
      const { available, configured }: FileLibraryStatus = hostValue(await fileLibraryControl.call('status'))
      if (epoch !== state.epoch) return
      isUnknown = false
      // Absent values count differently: without `available` there is no library, but without
      // `configured` it counts as configured. `{ available: true }` alone shows both entry and
      // buttons.
      setAvailability(available === true, configured !== false)
    } catch {
      // Nobody has signed in, or there is no network: what was known still holds.
    }
  }

  // The window gets the focus often, so the host is asked again only as long as there is no answer
  // for this account.
  function askAgain(): void {
    if (isUnknown) askStatus()
  }

  // Opening and closing

  function open(place: ImportPlace | undefined, opener: HTMLButtonElement): void {
    if (state.isOpen || state.isBusy || opener.disabled) return
    // The fresh values come first, so nothing of an earlier visit remains, neither choice nor
    // search nor target.
    Object.assign(state, freshPage(), { isOpen: true } satisfies Partial<LibraryState>)
    // Copies what the input accepts at this moment, so that a later change of the input can be
    // noticed before a file goes there.
    if (place) state.target = { ...place, accept: place.input.accept }
    search.value = ''
    sort.value = state.order
    view.showStatus()
    view.draw()
    hidePage = openConsolePage(panel, $('#file-library-title'), opener)
    operations.load()
  }

  // Ends whatever the page was waiting for by raising `epoch`, then empties the state before the
  // page is hidden. Closing a closed page does nothing, so callers needn't ask first.
  function close(): void {
    if (!state.isOpen) return
    state.epoch += 1
    confirmation.close()
    // A hidden list can't be scrolled, and would open where it was left.
    $('#file-library-list').scrollTop = 0
    Object.assign(state, freshPage(), { isOpen: false } satisfies Partial<LibraryState>)
    track.hide()
    view.draw()
    hidePage()
  }

  /** An open page stays: it tells what has become of the operator's files. */
  function forgetStatus(): void {
    isUnknown = true
    setAvailability(false, false)
  }

  // Raises `epoch` itself, because `close` does so only for an open page and a status may be on
  // its way with the page closed. The status is asked last, so that it carries the new number.
  function changeAccount(): void {
    state.epoch += 1
    forgetStatus()
    close()
    cancelTransfer()
    askStatus()
  }

  // Finding files

  function change(changes: Partial<LibraryState>): void {
    // The page stands first so that `changes` can override it: a new search or order starts at
    // page 1, while `turnTo` passes a page of its own.
    Object.assign(state, { page: 1 }, changes)
    view.draw()
    $('#file-library-list').scrollTop = 0
  }

  function clearSearch(): void {
    search.value = ''
    change({ search: '' })
    search.focus()
  }

  function choose(file: NonNullable<LibraryState['selected']>): void {
    if (state.isBusy) return
    // The status and the reveal button tell of the file downloaded last, and would seem to speak
    // of another one once that is chosen.
    if (state.downloaded && file.id !== state.downloaded.fileId) {
      state.downloaded = undefined
      view.showStatus()
    }
    state.selected = file
    view.draw()
    rows.focus(file)
  }

  function turnTo(page: number): void {
    if (state.isBusy) return
    const { pages } = view.page
    // Brings the number into the range there is: with three pages, 99 becomes 3 and 0 becomes 1.
    change({ page: Math.min(Math.max(page, 1), pages) })
  }

  /** The button that was pressed may just have lost its use. */
  function turnBy(step: number): void {
    turnTo(state.page + step)
    if (state.page === 1 || state.page === view.page.pages) pageField.focus()
  }

  function readPageField(): void {
    const text = pageField.value.trim()
    // An empty field counts as no number; `Number('')` would make it 0 and lead to page 1. Such
    // input and fractions turn to the present page, whose drawing puts the field right.
    turnTo(text && Number.isInteger(Number(text)) ? Number(text) : state.page)
  }

  entry.addEventListener('click', () => open(undefined, entry))
  back.addEventListener('click', close)
  search.addEventListener('input', () => change({ search: search.value }))
  $('#file-library-search-clear').addEventListener('click', clearSearch)
  sort.addEventListener('change', () => change({ order: sort.value as FileOrder }))
  for (const button of $('#file-library-types').querySelectorAll('button')) {
    button.addEventListener('click', () => change({ type: button.dataset.type as FileType | '' }))
  }
  $('#file-library-previous').addEventListener('click', () => turnBy(-1))
  $('#file-library-next').addEventListener('click', () => turnBy(1))
  pageField.addEventListener('change', readPageField)
  pageField.addEventListener('keydown', event => {
    // Enter that ends a composition belongs to the input method and must not turn the page.
    if (event.key === 'Enter' && !event.isComposing) readPageField()
  })
  $('#file-library-state > button').addEventListener('click', () => {
    // One button with two uses: after a failed loading it tries again, otherwise it clears the
    // search and the kind that left nothing to show.
    if (state.loadError) return operations.load()
    search.value = ''
    change({ search: '', type: '' })
  })

  // What can be done with them

  $('#file-library-upload').addEventListener('click', operations.upload)
  $('#file-library-use').addEventListener('click', operations.use)
  $('#file-library-reveal').addEventListener('click', operations.reveal)
  $('#file-library-delete').addEventListener('click', () => {
    $('#file-library-confirm-name').textContent = state.selected?.name ?? ''
    confirmation.showModal()
  })
  $('#file-library-remove').addEventListener('click', () => {
    confirmation.close()
    operations.remove()
  })
  fileLibraryControl.onProgress(progress => {
    // Progress may still arrive after a transfer has ended or the page has closed, and would bring
    // the display back.
    if (state.isOpen && state.isBusy) track.show(progress)
  })

  // A click beside the controls takes the focus out of the page, but not the keys.
  document.addEventListener('keydown', event => {
    // Keys that the question, an input method or another handler has used are left alone.
    if (!state.isOpen || confirmation.open || event.isComposing || event.defaultPrevented) return
    if (event.key === 'Escape') {
      // While the way back is closed, Escape is closed too.
      if (back.disabled) return
      event.preventDefault()
      if (event.target === search && search.value) clearSearch()
      else close()
      return
    }
    // Stands after Escape, which has its own condition; the search key and the row keys do nothing
    // during an operation.
    if (state.isBusy) return
    if (event.key.toLowerCase() === 'f' && (event.ctrlKey || event.metaKey)) {
      // Keeps the browser's own search from opening over the library's.
      event.preventDefault()
      search.focus()
      search.select()
    } else if (rows.handleKey(event)) event.preventDefault()
  })

  const isMac = fileLibraryControl.platform === 'darwin'
  $('#file-library-reveal').textContent = t(isMac ? '在访达中显示' : '打开所在文件夹')
  subscriptionControl?.onAccountChange(changeAccount)
  subscriptionControl?.onExpired(forgetStatus)
  // Either event may mean that a status question which failed before can now be answered.
  for (const name of ['online', 'focus']) window.addEventListener(name, askAgain)
  askStatus()
}
