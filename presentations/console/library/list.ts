// The list of documents as the operator sees it: the cards that fit the search, and what an empty list says.

import type { SlideCloud } from '../../../account/slide-cloud.ts'
import type { DeckDetails } from '../../../common/frames/presentation.ts'
import { t } from '../../../common/i18n.ts'
import { drawn } from '../../../common/signals.ts'
import { $, createLongList, type LongRow, setupSearchKeys, writeName } from '../../../common/ui-actions.ts'
import { normalizeText } from '../../../scripture/scripture.ts'
import type { Selection } from '../selection.ts'
import { type CardCommands, createCard } from './card.ts'
import { createCovers } from './covers.ts'
import type { Decks } from './decks.ts'

/** Fills whole lines in each number of columns that the style sheet allows. */
const groupSize = 60

/** What a card shows of its document. */
const seenFields = ['title', 'pages', 'revision', 'example', 'imported'] as const

export interface DeckList {
  renderFiles(): void
  /** The last reading of the library has failed. */
  hasFailed(): boolean
  setFailed(failed: boolean): void
  /** Empties a search that would hide the document; answers whether there was one. */
  reveal(deck: DeckDetails): boolean
  /** The selected document's card, else the given control. */
  focus(otherwise: HTMLElement): void
}

interface ListOptions {
  decks: Decks
  selection: Selection
  commands: CardCommands
  cloud: SlideCloud | undefined
  liveDeck(): string | undefined
}

export function createDeckList({ decks, selection, commands, cloud, liveDeck }: ListOptions): DeckList {
  const files = $('#presentation-files')
  const search = $<HTMLInputElement>('#presentation-search')
  const clear = $('#presentation-search-clear')
  const covers = createCovers()
  /** Each stays as long as its document is listed and looks the same. */
  const cards = new Map<string, LongRow & { deck: DeckDetails }>()
  // Every dialog styles the page behind it anew: groups out of sight need not wait for that, nor each of their cards.
  const longList = createLongList(files, { groupSize, groupClass: 'cards' })
  let marked: HTMLElement | undefined
  let hasFailed = false

  const matches = (title: string, query = normalizeText(search.value)) => normalizeText(title).includes(query)

  function renderEmptiness(matching: number): void {
    const listed = decks.all().length
    $('#presentation-list-empty').hidden = matching > 0 && !hasFailed
    const text = listed ? '没有匹配的文件，请更换关键词或清除搜索。' : '还没有演示文档'
    $('#presentation-empty').textContent = t(hasFailed ? '无法读取演示文档列表，请重试。' : text)
    $('#presentation-list-retry').hidden = !hasFailed
    $('#presentation-empty-clear').hidden = hasFailed || matching > 0 || !search.value
    $('#presentation-empty-import').hidden = hasFailed || listed > 0
  }

  function mark(card: HTMLElement | undefined, isChosen: boolean): void {
    const pick = card?.querySelector('.imported-file-pick')
    if (!card || !pick) return
    if (isChosen) card.dataset.state = 'chosen'
    else delete card.dataset.state
    pick.ariaCurrent = isChosen ? 'true' : null
  }

  /** Marks the selected document; the cards stay, and with them the focus and an open menu. */
  function markSelected(): void {
    const selected = decks.find(selection.current()?.deckId)
    const card = selected && cards.get(selected.deckId)?.element
    if (marked !== card) mark(marked, false)
    mark(card, true)
    marked = card
    $('#presentation-document-actions').hidden = !selected
    writeName($('#presentation-selected-title'), selected?.title ?? '')
  }

  function updateDeleteAvailability(place: HTMLElement): void {
    const held = liveDeck()
    for (const command of place.querySelectorAll<HTMLButtonElement>('.presentation-delete')) {
      const isHeld = command.dataset.deck === held
      if (command.disabled !== isHeld) command.disabled = isHeld
    }
  }

  function cardOf(deck: DeckDetails): LongRow {
    const { deckId } = deck
    const former = cards.get(deckId)
    if (former && seenFields.every(field => former.deck[field] === deck[field])) return former
    const { element, complete } = createCard(deck, { cover: () => covers.of(deck), commands, cloud })
    const card = {
      deck,
      element,
      complete() {
        complete()
        updateDeleteAvailability(element)
      },
    }
    cards.set(deckId, card)
    return card
  }

  function renderFiles(): void {
    const listed = decks.all()
    if (!listed.length) search.value = ''
    const query = normalizeText(search.value)
    const matching = listed.filter(({ title }) => matches(title, query))
    $('#presentation-search-tools').hidden = !listed.length
    clear.hidden = !search.value
    const count = search.value ? `${matching.length} / ${listed.length}` : listed.length
    $('#presentation-file-count').textContent = t('{0} 份', [count])

    covers.keep(listed)
    const ids = new Set(listed.map(({ deckId }) => deckId))
    for (const deckId of cards.keys()) if (!ids.has(deckId)) cards.delete(deckId)
    longList.show(matching.map(cardOf))
    files.hidden = !matching.length
    renderEmptiness(matching.length)
    markSelected()
  }

  function setSearch(text: string): void {
    search.value = text
    renderFiles()
  }

  search.addEventListener('input', renderFiles)
  setupSearchKeys(search)
  clear.addEventListener('click', () => {
    setSearch('')
    search.focus()
  })
  $('#presentation-empty-clear').addEventListener('click', () => clear.click())
  $('#presentation-empty-import').addEventListener('click', () => $('#presentation-file').click())
  const retry = $<HTMLButtonElement>('#presentation-list-retry')
  retry.addEventListener('click', async () => {
    retry.disabled = true
    await decks.open()
    retry.disabled = false
  })
  selection.follow(({ isOtherDocument }) => {
    if (isOtherDocument) markSelected()
  })
  drawn(() => updateDeleteAvailability(files))

  return {
    renderFiles,
    hasFailed: () => hasFailed,
    setFailed(failed) {
      hasFailed = failed
      renderFiles()
    },
    reveal(deck) {
      if (matches(deck.title)) return false
      setSearch('')
      return true
    },
    focus(otherwise) {
      const card = files.querySelector<HTMLElement>('[aria-current]')
      const place = card ?? otherwise
      place.focus()
    },
  }
}
