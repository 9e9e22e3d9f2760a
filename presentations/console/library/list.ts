// The list of documents as the operator sees it: the cards that fit the search, and what an empty list says.

import type { PresentationCloud } from '../../../account/presentation-cloud.ts'
import type { DeckDetails } from '../../../common/frames/presentation.ts'
import { t } from '../../../common/i18n.ts'
import { drawn } from '../../../common/signals.ts'
import { $, element, replaceRows } from '../../../common/ui-actions.ts'
import { normalizeText } from '../../../scripture/scripture.ts'
import type { Selection } from '../selection.ts'
import { type CardCommands, createCard } from './card.ts'
import { createCovers } from './covers.ts'
import type { Decks } from './decks.ts'

/** Fills whole lines in each number of columns that the style sheet allows. */
const groupSize = 60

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
  commands(): CardCommands
  cloud(): PresentationCloud | undefined
  deckOnAir(): string | undefined
}

/** Every dialog styles the page behind it anew: groups out of sight need not wait for that, nor each of their cards. */
function groupCards(cards: readonly HTMLElement[]): HTMLElement[] {
  return Array.from({ length: Math.ceil(cards.length / groupSize) }, (_, index) => {
    const group = element('div', 'cards')
    const members = cards.slice(index * groupSize, (index + 1) * groupSize)
    group.role = 'none'
    group.style.setProperty('--cards', String(members.length))
    group.append(...members)
    return group
  })
}

export function createDeckList({ decks, selection, commands, cloud, deckOnAir }: ListOptions): DeckList {
  const files = $('#presentation-files')
  const search = $<HTMLInputElement>('#presentation-search')
  const clear = $('#presentation-search-clear')
  const covers = createCovers()
  let hasFailed = false

  const matches = (title: string) => normalizeText(title).includes(normalizeText(search.value))

  function renderEmptiness(matching: number): void {
    const listed = decks.all().length
    $('#presentation-list-empty').hidden = matching > 0 && !hasFailed
    const text = listed ? '没有匹配的文件，请更换关键词或清除搜索。' : '还没有演示文档'
    $('#presentation-empty').textContent = t(hasFailed ? '无法读取演示文档列表，请重试。' : text)
    $('#presentation-list-retry').hidden = !hasFailed
    $('#presentation-empty-clear').hidden = hasFailed || matching > 0 || !search.value
    $('#presentation-empty-import').hidden = hasFailed || listed > 0
  }

  /** Marks the selected document; the cards stay, and with them the focus and an open menu. */
  function markSelected(): void {
    const selected = decks.find(selection.current()?.deckId)
    for (const card of files.querySelectorAll<HTMLElement>('[data-deck].card')) {
      const isSelected = card.dataset.deck === selected?.deckId
      const pick = card.querySelector('.imported-file-pick')!
      if (isSelected) {
        card.dataset.state = 'chosen'
        pick.ariaCurrent = 'true'
      } else {
        delete card.dataset.state
        pick.removeAttribute('aria-current')
      }
    }
    $('#presentation-document-actions').hidden = !selected
    $('#presentation-selected-title').textContent = selected?.title ?? ''
  }

  function updateDeleteAvailability(): void {
    const held = deckOnAir()
    for (const command of files.querySelectorAll<HTMLButtonElement>('.presentation-delete')) {
      const isHeld = command.dataset.deck === held
      if (command.disabled !== isHeld) command.disabled = isHeld
    }
  }

  function renderFiles(): void {
    const listed = decks.all()
    if (!listed.length) search.value = ''
    const matching = listed
      .filter(({ title }) => matches(title))
      .sort((one, other) => Number(one.example ?? false) - Number(other.example ?? false))
    $('#presentation-search-tools').hidden = !listed.length
    clear.hidden = !search.value
    const count = search.value ? `${matching.length} / ${listed.length}` : listed.length
    $('#presentation-file-count').textContent = t('{0} 份', [count])

    covers.keep(listed)
    const copies = cloud()
    copies?.beginCards()
    const cardCommands = commands()
    const cards = matching.map(deck =>
      createCard(deck, { cover: covers.of(deck), commands: cardCommands, cloud: copies }),
    )
    replaceRows(files, groupCards(cards))
    renderEmptiness(matching.length)
    markSelected()
    updateDeleteAvailability()
  }

  function setSearch(text: string): void {
    search.value = text
    renderFiles()
  }

  search.addEventListener('input', renderFiles)
  search.addEventListener('keydown', event => {
    if (event.key !== 'Escape' || event.isComposing || !search.value) return
    event.preventDefault()
    setSearch('')
  })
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
  drawn(updateDeleteAvailability)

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
