// The list of the document picker, with the field that searches it and the keys that lead through it.

import { t } from '../../common/i18n.ts'
import { button, element, iconButton, renderIcon, searchBox } from '../../common/ui-actions.ts'
import { normalize } from '../list/cues.ts'
import { type Catalog, type CatalogEntry, findDocuments } from './document-catalog.ts'
import { joined, titleLine } from './row-parts.ts'

/**
 * Counts rows taken from `pending` only. The current document and the recent ones are shown
 * besides them, so the first view can hold more than 30.
 */
const batchSize = 30

interface DocumentListOptions {
  choose(deckId: string, row: HTMLElement): void
  /** Says why no document is listed, or nothing. */
  report(text: string): void
}

export interface DocumentList {
  readonly searchField: HTMLElement
  readonly list: HTMLElement
  show(catalog: Catalog): void
  /** Nothing can be chosen or searched for while a choice is carried out. */
  rest(isResting: boolean): void
}

export function createDocumentList({ choose, report }: DocumentListOptions): DocumentList {
  const { box: searchField, field: search } = searchBox(t('搜索文档'))
  const clear = iconButton(t('清除搜索'), 'close', clearSearch)
  const list = element('ul', 'rows')
  const more = element('li')
  const moreButton = button(t('显示更多'), showNext, 'text')
  let catalog: Catalog | undefined
  // In the order shown, without headings and without the button for more, so that the next index
  // is the next row for the arrow keys. `filter` starts it anew and `makeRow` appends to it, so
  // rows have to be made in the order in which they are inserted.
  let rows: HTMLButtonElement[] = []
  let pending: readonly CatalogEntry[] = []
  let isAtRest = false

  function makeRow({ deck }: CatalogEntry): HTMLElement {
    // Compared by identity: a copy of the deck with the same id would not be marked as the current
    // one.
    const isCurrent = deck === catalog?.current?.deck
    const item = element('li')
    const row = button('', () => choose(deck.deckId, row), 'row')
    const [icon, words, indicator] = [element('span'), element('span', 'row-text'), element('span')]
    renderIcon(icon, 'slides')
    renderIcon(indicator, isCurrent ? 'check' : 'right')
    const details = element('small')
    details.textContent = joined(t('{0} 页', [deck.pages]), isCurrent ? t('当前来源') : undefined)
    words.append(titleLine(deck.title), details)
    if (isCurrent) row.ariaCurrent = 'true'
    row.append(icon, words, indicator)
    item.append(row)
    rows.push(row)
    return item
  }

  function showMore(): void {
    const batch = pending.slice(0, batchSize)
    pending = pending.slice(batchSize)
    // `more` stays the last item, and everything is inserted before it. That is why `filter` keeps
    // it when it empties the list.
    more.before(...batch.map(makeRow))
    more.hidden = !pending.length
  }

  // The number of rows before the batch is the index of the first new one: with 30 shown,
  // `rows[30]` is the 31st. The focus goes there because the pressed button is hidden once nothing
  // is pending.
  function showNext(): void {
    const shown = rows.length
    showMore()
    rows[shown]?.focus()
  }

  function showGroups({ current, recent, others }: Catalog): void {
    const heading = (label: string) => element('li', 'picker-heading', label)
    if (current) more.before(makeRow(current))
    if (recent.length) more.before(heading(t('最近使用')), ...recent.map(makeRow))
    // Without a current or recent document no row exists yet, and the heading would have nothing
    // to set the others apart from.
    if (others.length && rows.length) more.before(heading(t('其他文档')))
    // Only handed over here: `filter` calls `showMore` next, which draws the first batch of them.
    pending = others
  }

  function filter(): void {
    if (!catalog) return
    const { entries } = catalog
    const text = normalize(search.value)
    rows = []
    list.replaceChildren(more)
    if (text) pending = findDocuments(entries, text)
    else showGroups(catalog)
    showMore()
    list.hidden = !rows.length
    // Goes by the raw text, not the normalized one, so that whatever stands in the field can be
    // cleared.
    clear.hidden = !search.value
    const emptyText = entries.length ? t('没有匹配的文档。') : t('还没有演示文档')
    report(rows.length ? '' : emptyText)
  }

  function searchAgain(): void {
    filter()
    list.scrollTop = 0
  }

  function clearSearch(): void {
    search.value = ''
    searchAgain()
    search.focus()
  }

  // Answers whether the key was used. Escape in an empty field is not, and so reaches the dialog.
  // Enter chooses a single match, but with several it only leads to the first.
  function searchKey({ key }: KeyboardEvent): boolean {
    if (key === 'Escape' && search.value) clearSearch()
    else if (key === 'ArrowDown') rows[0]?.focus()
    else if (key !== 'Enter') return false
    else if (rows.length === 1) rows[0]?.click()
    else rows[0]?.focus()
    return true
  }

  function listKey({ key, target }: KeyboardEvent): boolean {
    const found = rows.indexOf(target as HTMLButtonElement)
    // The button for more stands behind the last one.
    const index = found < 0 ? rows.length : found
    const targets: Partial<Record<string, HTMLElement | undefined>> = {
      ArrowUp: index > 0 ? rows[index - 1] : search,
      ArrowDown: rows[index + 1],
      Home: rows[0],
      End: rows.at(-1),
    }
    // A key may have no row to go to, such as ArrowDown on the last one. The focus then stays, but
    // the key still counts as used, so the list doesn't scroll.
    targets[key]?.focus()
    return Object.hasOwn(targets, key)
  }

  function answerKeys(part: HTMLElement, answer: (event: KeyboardEvent) => boolean): void {
    part.addEventListener('keydown', event => {
      // While an input method is composing, Enter and the arrows belong to its suggestions.
      if (event.isComposing || isAtRest || !answer(event)) return
      event.preventDefault()
      event.stopPropagation()
    })
  }

  search.addEventListener('input', searchAgain)
  searchField.append(clear)
  list.ariaLabel = t('已保存的文档')
  more.append(moreButton)
  clear.hidden = searchField.hidden = list.hidden = true
  answerKeys(search, searchKey)
  answerKeys(list, listKey)

  return {
    searchField,
    list,
    show(found) {
      catalog = found
      searchField.hidden = !found.entries.length
      filter()
      search.focus({ preventScroll: true })
    },
    rest(isResting) {
      isAtRest = isResting
      // Rows are only marked as disabled, which lets the chosen one keep the focus. Their clicks
      // still arrive, so `choose` itself has to refuse them.
      for (const control of [search, clear, moreButton]) control.disabled = isResting
      list.ariaBusy = String(isResting)
      for (const row of rows) row.ariaDisabled = isResting ? 'true' : null
    },
  }
}
