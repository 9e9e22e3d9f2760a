// The cloud copies of slide documents: their dialog, and what a document's card says and offers about its copy.
import { t } from '../common/i18n.ts'
import { $, actionIcon, button } from '../common/ui-actions.ts'
import { type CardDeck, createCloudCards } from './slide-cloud/cards.ts'
import { createConfirmation } from './slide-cloud/confirmation.ts'
import { createCloudDialog } from './slide-cloud/dialog.ts'
import { type CloudTransfers, createCloudTransfers, type LibrarySide } from './slide-cloud/transfers.ts'

export interface SlideCloudOptions extends LibrarySide {
  /** The row that takes the button for the dialog. */
  host: HTMLElement
}

export interface SlideCloud {
  /** Forgets the cards of before: a list may draw all of them anew. */
  beginCards(): void
  /** Adds the copy's state after the card's line of details, and its commands to the card's menu. */
  card(deck: CardDeck, meta: HTMLElement, menu: HTMLElement): void
}

/** Answers nothing where documents have no cloud copies. */
export function setupPresentationCloud(options: SlideCloudOptions): SlideCloud | undefined {
  const { slideCloudControl, subscriptionControl } = window
  if (!slideCloudControl?.call) return undefined

  const openButton = actionIcon(button(t('我的云端'), open), 'cloud', { adaptive: true })
  openButton.id = 'slide-cloud-open'
  openButton.ariaHasPopup = 'dialog'
  options.host.append(openButton)

  const cards = createCloudCards((deckId, fork) => void transfers.upload(deckId, fork))
  const dialog = createCloudDialog({
    opener: openButton,
    download: copy => void transfers.download(copy),
    remove: copy => void transfers.remove(copy),
  })
  const transfers: CloudTransfers = createCloudTransfers({
    ...options,
    dialog,
    cards,
    confirmation: createConfirmation(),
    openButton,
  })

  function open(): void {
    dialog.open()
    transfers.refresh()
  }

  for (const name of ['refresh', 'retry']) {
    $(`#slide-cloud-${name}`).addEventListener('click', () => void transfers.refresh())
  }
  $('#slide-cloud-sign-in').addEventListener('click', () => {
    dialog.close()
    $('#subscription-open').click()
  })
  subscriptionControl?.onAccountChange(transfers.changeAccount)
  subscriptionControl?.onExpired(transfers.changeAccount)

  return { beginCards: cards.clear, card: cards.add }
}
