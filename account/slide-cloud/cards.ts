// What the card of a document says and offers about its cloud copy.
import type { SlideCloudLinkView, SlideCloudState } from '../../common/account-records.ts'
import { t } from '../../common/i18n.ts'
import { actionIcon, button, element, writeHidden, writeText } from '../../common/ui-actions.ts'

export interface CardDeck {
  deckId: string
  /** Absent for a document that is kept as a PDF file: it has no copies. */
  revision?: string | undefined
}

export interface CloudCards {
  clear(): void
  add(deck: CardDeck, meta: HTMLElement, menu: HTMLElement): void
  /** What the last list of cloud copies tells of the documents here. */
  show(links: readonly SlideCloudLinkView[]): void
  setBusy(isBusy: boolean): void
}

interface Card {
  revision: string
  label: HTMLElement
  upload: HTMLButtonElement
  fork: HTMLButtonElement
}

const labels: Record<SlideCloudState, string> = {
  same: '本机与云端一致',
  local: '本机有新修改',
  remote: '云端有新版本',
  conflict: '两端均有修改',
  missing: '云端副本不可用',
  'local-only': '',
}

/** The document may have been saved again since the list was read. */
function stateOf({ state, localRevision }: SlideCloudLinkView, revision: string): SlideCloudState {
  if (localRevision === revision) return state
  return state === 'remote' || state === 'conflict' ? 'conflict' : 'local'
}

export function createCloudCards(upload: (deckId: string, fork: boolean) => void): CloudCards {
  const cards = new Map<string, Card>()
  let links: readonly SlideCloudLinkView[] = []
  let isBusy = false

  function draw(deckId: string, { revision, label, upload, fork }: Card): void {
    const link = links.find(link => link.deckId === deckId)
    const state = link && stateOf(link, revision)
    const text = state ? labels[state] : ''
    writeText(label, t(text))
    writeHidden(label, !text)
    if (state) label.dataset.sync = state
    writeText(upload, t(link?.version ? '更新云端' : '上传到云端'))
    upload.disabled = fork.disabled = isBusy
  }

  function drawAll(): void {
    for (const [deckId, card] of cards) draw(deckId, card)
  }

  return {
    clear: () => cards.clear(),
    add({ deckId, revision }, meta, menu) {
      const label = element('small', 'presentation-sync')
      label.hidden = true
      meta.after(label)
      if (!revision) return
      const card = {
        revision,
        label,
        upload: actionIcon(
          button('', () => upload(deckId, false)),
          'upload',
        ),
        fork: actionIcon(
          button(t('另存一份云端文档'), () => upload(deckId, true)),
          'cloud',
        ),
      }
      menu.append(card.upload, card.fork)
      cards.set(deckId, card)
      draw(deckId, card)
    },
    show(given) {
      links = given
      drawAll()
    },
    setBusy(value) {
      isBusy = value
      drawAll()
    },
  }
}
