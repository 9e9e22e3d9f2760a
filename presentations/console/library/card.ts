// One document of the library as a card: its first page, what it is, and what can be done with it. Until the card comes
// near the view it has the name alone.

import type { SlideCloud } from '../../../account/slide-cloud.ts'
import type { DeckDetails } from '../../../common/frames/presentation.ts'
import { t } from '../../../common/i18n.ts'
import {
  actionIcon,
  anchorCommandPopover,
  button,
  element,
  iconButton,
  type LongRow,
  writeName,
} from '../../../common/ui-actions.ts'

/**
 * The commands receive only the id, so a card need not know whether its document is the selected
 * one.
 */
export interface CardCommands {
  open(deckId: string): void
  edit(deckId: string): void
  copy(deckId: string): void
  export(deckId: string): void
  remove(deckId: string): void
}

export interface CardOptions {
  /**
   * A function, so that the picture is asked for only when the card is completed.
   */
  cover(): HTMLCanvasElement
  commands: CardCommands
  cloud: SlideCloud | undefined
}

/** The file ending that a document kept as PDF still has in its title. */
const fileEnding = ({ revision, title }: DeckDetails) => (revision ? undefined : /\.(pptx?|pdf)$/i.exec(title)?.[1])

/**
 * `诗篇.PDF` has the ending `PDF`, so four characters go, the dot included, and `诗篇` remains. A
 * document with a revision keeps its title whole, even if it ends in `.pdf`.
 */
function nameOf(deck: DeckDetails): string {
  const ending = fileEnding(deck)
  return ending ? deck.title.slice(0, -ending.length - 1) : deck.title
}

function detailsOf(deck: DeckDetails): string {
  const ending = fileEnding(deck)
  if (ending) return t('{0} · {1} 页', [ending.toUpperCase(), deck.pages])
  if (!deck.revision) return t('{0} 页', [deck.pages])
  // The order decides: an example that was also imported is still called an example.
  const kind = deck.example ? '示例' : deck.imported ? '可编辑导入' : '自制'
  return t('{0} · {1} 页', [t(kind), deck.pages])
}

function moreButton(title: string): HTMLButtonElement {
  const more = iconButton(t('更多'), 'more')
  // The title is part of the label because the buttons of all cards would otherwise sound alike.
  more.ariaLabel = `${t('更多')} · ${title}`
  return more
}

/** `addCopies` puts the commands for the cloud copy after those for the document here. */
function commandMenu(
  { deckId, title }: DeckDetails,
  commands: CardCommands,
  addCopies: (menu: HTMLElement) => void,
): HTMLElement {
  const menu = element('div', 'presentation-card-menu')
  menu.id = `presentation-actions-${deckId}`
  const remove = actionIcon(
    button(t('删除文档'), () => commands.remove(deckId), 'danger presentation-delete'),
    'trash',
  )
  remove.ariaLabel = remove.title = t('删除 {0}', [title])
  remove.dataset.deck = deckId
  menu.append(
    actionIcon(
      button(t('复制文档'), () => commands.copy(deckId)),
      'copy',
    ),
    actionIcon(
      button(t('导出文档包'), () => commands.export(deckId)),
      'download',
    ),
  )
  addCopies(menu)
  menu.append(element('hr'), remove)
  // Ahead of the command itself, which may lead the focus elsewhere.
  menu.addEventListener(
    'click',
    ({ target }) => {
      // The press may land on the icon inside a button, hence `closest`. A disabled command, or
      // the space between commands, leaves the menu open.
      if (target instanceof Element && target.closest('button:enabled')) menu.hidePopover()
    },
    { capture: true },
  )
  return menu
}

/**
 * Works in two stages: the name with its open button is there at once, and `complete` adds the
 * rest. The caller has to run `complete` once per card, as a second run would add everything
 * again.
 */
export function createCard(deck: DeckDetails, { cover, commands, cloud }: CardOptions): LongRow {
  const { deckId, title } = deck
  const card = element('li', 'card')
  card.dataset.deck = deckId
  card.toggleAttribute('data-example', deck.example === true)

  const pick = button('', () => commands.open(deckId), 'imported-file-pick')
  pick.id = `presentation-open-${deckId}`
  // The full title with its file ending stays here and in the labels; only the visible name is
  // shortened.
  pick.title = title
  pick.ariaLabel = t('打开 {0}', [title])
  const caption = element('span', 'card-caption')
  const name = element('strong', 'imported-file-name')
  writeName(name, nameOf(deck))
  caption.append(name)
  pick.append(caption)
  card.append(pick)

  function complete(): void {
    // The canvas is the same one for as long as the revision lasts, so placing it here takes it
    // out of an older card.
    pick.prepend(cover())
    caption.append(element('span', '', t('打开')))

    const actions = element('div', 'card-actions')
    const meta = element('small', '', detailsOf(deck))
    meta.id = `presentation-meta-${deckId}`
    pick.setAttribute('aria-describedby', meta.id)
    const edit = button(t('编辑'), () => commands.edit(deckId), 'text')
    edit.id = `presentation-edit-${deckId}`
    edit.ariaLabel = t('编辑 {0}', [title])
    const more = moreButton(title)
    more.id = `presentation-more-${deckId}`
    actions.append(meta, edit, more)
    const menu = commandMenu(deck, commands, menu => cloud?.card(deck, meta, menu))
    anchorCommandPopover(more, menu, { align: 'end', menu: true, takesFocus: true })
    card.append(actions, menu)
    card.addEventListener('contextmenu', event => {
      // Inside the open menu the browser's own context menu is left alone.
      if (menu.contains(event.target as Node)) return
      event.preventDefault()
      // With the button as source, the menu belongs to it just as if it had been pressed.
      menu.showPopover({ source: more })
    })
  }

  return { element: card, complete }
}
