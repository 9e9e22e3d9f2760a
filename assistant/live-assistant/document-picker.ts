// Chooses the document that the list is to play, while the screens keep what they show.

import { deckDetailsKey } from '../../common/deck-records.ts'
import { getLanguage, t } from '../../common/i18n.ts'
import { storage } from '../../common/storage.ts'
import {
  $,
  actionIcon,
  button,
  element,
  holdBusyDialog,
  iconButton,
  renderIcon,
  writeHidden,
} from '../../common/ui-actions.ts'
import { readDeckDetails } from '../../presentations/presentations.ts'
import type { Assistant } from './assistant.ts'
import { normalize } from './cues.ts'
import { type Catalog, type CatalogEntry, createCatalog, findDocuments } from './document-catalog.ts'
import type { PickerOperations } from './operations.ts'
import { joined, titleLine } from './row-parts.ts'

/**
 * Shows a dialog in which the operator finds a saved document, by search or in grouped lists, and
 * loads the one chosen. The dialog body is built once per opening; then `load` reads the catalog,
 * `filter` redraws the list from it and `showMore` adds rows in batches. `rows` holds the buttons
 * drawn so far in their order on screen and `pending` the entries still to draw, and the key
 * handling relies on that order. A choice goes through `choose` to `playFrom`, with `isSwitching`
 * holding the controls until it ends.
 */
const batchSize = 30

export function createDocumentPicker({ options, state, operations }: Assistant): PickerOperations {
  async function readCatalog(): Promise<Catalog> {
    return createCatalog(await operations.listLocalDocuments(), {
      language: getLanguage(),
      currentId: state.owner.deckId,
      history: [...operations.recentDocumentIds(), ...options.projectedDocuments()],
    })
  }

  /** Answers whether the document is played from now. */
  async function playFrom(deckId: string, isShown: () => boolean): Promise<boolean> {
    // It may have changed or gone since it was listed.
    const deck = readDeckDetails(await storage.get('presentations', deckDetailsKey(deckId), { files: false }))
    // The dialog may have been closed or filled anew during the read; stopping here leaves the
    // list and the presentation untouched.
    if (!isShown()) return false
    if (!deck || deck.quickUse) throw new Error(t('找不到这版幻灯片，请重新选择文档。'))
    // The presentation is selected only after the list has accepted the document, so a refusal
    // changes nothing there.
    if (!(await operations.chooseDocument(deck))) return false
    await options.selectPresentation(deck)
    return true
  }

  async function showDocumentSources(): Promise<void> {
    const dialog = operations.openDialog(t('打开已有文档'), { documentPicker: true })
    // These look up the parts that `openDialog` has just made. It replaces everything in the
    // dialog, so an earlier lookup would hold elements that are gone.
    const note = $('#assistant-dialog > .assistant-dialog-feedback')
    const close = $<HTMLButtonElement>('#assistant-dialog > header > button')
    const body = element('div', 'dialog-body')
    const searchBox = element('div', 'search-box')
    const search = element('input')
    const clear = iconButton(t('清除搜索'), 'close', clearSearch)
    const list = element('ul', 'rows')
    const more = element('li')
    const moreButton = button(t('显示更多'), showNext, 'text')
    const status = element('p', 'empty-text')
    const retry = actionIcon(
      button(t('重试'), () => void load()),
      'reset',
    )
    const listeners = new AbortController()
    let catalog: Catalog | undefined
    let rows: HTMLButtonElement[] = []
    let pending: readonly CatalogEntry[] = []
    let isSwitching = false

    // The dialog element is shared, so being open is not enough: once another opener has filled
    // it, this body is no longer connected.
    const isShown = () => dialog.open && body.isConnected

    function makeRow({ deck }: CatalogEntry): HTMLElement {
      const isCurrent = deck === catalog?.current?.deck
      const item = element('li')
      const row = button('', () => void choose(deck.deckId, row), 'row')
      const [icon, words, indicator] = [element('span'), element('span', 'row-text'), element('span')]
      renderIcon(icon, 'slides')
      renderIcon(indicator, isCurrent ? 'check' : 'right')
      const details = joined(t('{0} 页', [deck.pages]), isCurrent ? t('当前来源') : undefined)
      words.append(titleLine(deck.title), element('small', '', details))
      if (isCurrent) row.ariaCurrent = 'true'
      row.append(icon, words, indicator)
      item.append(row)
      // The order of calls is the order of `rows`, so rows must be made in the order in which they
      // are shown.
      rows.push(row)
      return item
    }

    function showMore(): void {
      // With 70 entries pending, successive calls draw 30, 30 and 10, and the last one hides the
      // button for more.
      const batch = pending.slice(0, batchSize)
      pending = pending.slice(batchSize)
      more.before(...batch.map(makeRow))
      more.hidden = !pending.length
    }

    function showNext(): void {
      if (isSwitching) return
      // The old count is the index of the first new row: after 30 rows the focus goes to
      // `rows[30]`. The pressed button may just have been hidden, so the focus can't stay on it.
      const shown = rows.length
      showMore()
      rows[shown]?.focus()
    }

    function filter(): void {
      if (!catalog) return
      const { entries, current, recent, others } = catalog
      const text = normalize(search.value)
      const heading = (label: string) => element('li', 'picker-heading', label)
      rows = []
      // Empties the list but keeps the item with the button, since new rows and headings are
      // inserted before it.
      list.replaceChildren(more)
      if (!text) {
        if (current) more.before(makeRow(current))
        if (recent.length) more.before(heading(t('最近使用')), ...recent.map(makeRow))
        // The heading only separates these from the rows above; without any, the list goes without
        // it.
        if (others.length && rows.length) more.before(heading(t('其他文档')))
      }
      // A search covers all entries. Without one, the current and recent documents are drawn
      // already and only the others wait.
      pending = text ? findDocuments(entries, text) : others
      showMore()
      list.scrollTop = 0
      list.hidden = !rows.length
      clear.hidden = !search.value
      const emptyText = entries.length ? t('没有匹配的文档。') : t('还没有演示文档')
      status.textContent = rows.length ? '' : emptyText
    }

    function clearSearch(): void {
      search.value = ''
      filter()
      search.focus()
    }

    async function load(): Promise<void> {
      retry.hidden = true
      status.textContent = t('正在读取已保存的文档…')
      try {
        const found = await readCatalog()
        // A late answer for a dialog that has been left must not redraw anything or take the
        // focus.
        if (!isShown()) return
        catalog = found
        writeHidden(searchBox, !found.entries.length)
        filter()
        if (found.entries.length) search.focus({ preventScroll: true })
      } catch {
        status.textContent = t('无法读取文档，请重试。')
        retry.hidden = false
      }
    }

    function setSwitching(isRunning: boolean): void {
      isSwitching = isRunning
      for (const control of [close, search, clear, moreButton]) control.disabled = isRunning
      list.ariaBusy = String(isRunning)
      // Rows are only marked as disabled, so the chosen one keeps the focus; `choose` itself turns
      // further presses away.
      for (const row of rows) row.ariaDisabled = isRunning ? 'true' : null
      const text = t('正在切换…')
      // At the end the line is cleared only if it still shows this text, so a message written
      // meanwhile stays readable.
      if (isRunning) note.textContent = text
      else if (note.textContent === text) note.textContent = ''
    }

    async function choose(deckId: string, row: HTMLButtonElement): Promise<void> {
      if (!isShown() || operations.controlsBusy() || isSwitching) return
      // Stays false unless `playFrom` answers true, so a refusal leaves the dialog open with the
      // focus back on the row.
      let isPlayed = false
      setSwitching(true)
      await operations.guarded(async () => {
        isPlayed = await playFrom(deckId, isShown)
      })
      setSwitching(false)
      if (!isShown()) return
      if (!isPlayed) {
        row.focus()
        return
      }
      dialog.close()
      // Its button can be used again from the next redraw on.
      operations.renderNow()
      // The dialog's close listener runs after this and leaves the focus here, as it acts only
      // when the focus is on the body or inside the dialog.
      $('#assistant-playback-source').focus({ preventScroll: true })
    }

    // Escape is taken only while there is text to clear, else it is left to the dialog. Enter
    // presses a single hit at once, but with several it only moves to the first.
    function searchKey(event: KeyboardEvent): boolean {
      if (event.key === 'Escape' && search.value) clearSearch()
      else if (event.key === 'ArrowDown') rows[0]?.focus()
      else if (event.key !== 'Enter') return false
      else if (rows.length === 1) rows[0]?.click()
      else rows[0]?.focus()
      return true
    }

    function listKey({ key, target }: KeyboardEvent): boolean {
      const found = rows.indexOf(target as HTMLButtonElement)
      // The button for more stands behind the last one.
      const index = found < 0 ? rows.length : found
      // With 30 rows the button for more counts as index 30, so ArrowUp leads to `rows[29]`. From
      // the first row ArrowUp returns to the search.
      const targets: Partial<Record<string, HTMLElement | undefined>> = {
        ArrowUp: index > 0 ? rows[index - 1] : search,
        ArrowDown: rows[index + 1],
        Home: rows[0],
        End: rows.at(-1),
      }
      targets[key]?.focus()
      // A listed key counts as answered even without a target, so ArrowDown on the last row
      // doesn't scroll the list.
      return Object.hasOwn(targets, key)
    }

    function answerKeys(part: HTMLElement, answer: (event: KeyboardEvent) => boolean): void {
      part.addEventListener('keydown', event => {
        if (event.isComposing || isSwitching || !answer(event)) return
        event.preventDefault()
        event.stopPropagation()
      })
    }

    const icon = element('span')
    icon.dataset.icon = 'search'
    renderIcon(icon, 'search')
    search.type = 'search'
    search.autocomplete = 'off'
    search.placeholder = search.ariaLabel = t('搜索文档')
    search.addEventListener('input', filter)
    clear.hidden = searchBox.hidden = list.hidden = true
    searchBox.append(icon, search, clear)
    list.ariaLabel = t('已保存的文档')
    status.role = 'status'
    more.append(moreButton)
    answerKeys(search, searchKey)
    answerKeys(list, listKey)
    // The dialog element outlives this filling, so what is attached to it here is tied to a signal
    // that ends on close.
    holdBusyDialog(dialog, { isBusy: () => isSwitching, signal: listeners.signal })
    dialog.addEventListener('close', () => listeners.abort(), { once: true })
    body.append(element('p', '', t('选中的文档会载入待播清单，当前大屏画面会保留。')), searchBox, list, status, retry)
    // Must come before `load`, because `isShown` asks whether the body is connected and the
    // catalog would be dropped otherwise.
    dialog.append(body)
    await load()
  }

  return { showDocumentSources }
}
