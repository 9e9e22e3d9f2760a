// Chooses the document that the list is to play, while the screens keep what they show.

import { getLanguage, t } from '../../common/i18n.ts'
import { drawNow } from '../../common/signals.ts'
import { $, actionIcon, button, element, holdBusyDialog } from '../../common/ui-actions.ts'
import { readDetails, recentDocumentIds } from '../../presentations/pages.ts'
import { guarded, isWorking } from '../busy.ts'
import { openDialog } from '../dialog.ts'
import { given } from '../given.ts'
import { chooseDocument, listLocalDocuments } from '../list/documents.ts'
import { state } from '../state.ts'
import { type Catalog, createCatalog } from './document-catalog.ts'
import { createDocumentList } from './document-list.ts'

async function readCatalog(): Promise<Catalog> {
  return createCatalog(await listLocalDocuments(), {
    language: getLanguage(),
    currentId: state.owner.deckId,
    history: [...recentDocumentIds(), ...given.projectedDocuments()],
  })
}

export async function showDocumentSources(): Promise<void> {
  // The library reads while the page behind the dialog is styled anew.
  const reading = readCatalog()
  const dialog = openDialog(t('打开已有文档'), { documentPicker: true })
  const note = $('#assistant-dialog > .assistant-dialog-feedback')
  const close = $<HTMLButtonElement>('#assistant-dialog > header > button')
  const body = element('div', 'dialog-body')
  const status = element('p', 'empty-text')
  // Begins a new reading each time, as awaiting the failed promise again would only fail again.
  const retry = button(t('重试'), () => void load(readCatalog()))
  const documents = createDocumentList({
    choose: (deckId, row) => void choose(deckId, row),
    report(text) {
      status.textContent = text
    },
  })
  let isSwitching = false

  // Asked again after each wait. An open dialog isn't enough, because its content may have been
  // replaced and `body` taken out of the page.
  const isShown = () => dialog.open && body.isConnected

  // Catches a failed reading itself, so callers need not. On success `documents.show` replaces the
  // waiting text through `report`, with nothing if there are rows.
  async function load(reading: Promise<Catalog>): Promise<void> {
    retry.hidden = true
    status.textContent = t('正在读取已保存的文档…')
    try {
      const catalog = await reading
      if (isShown()) documents.show(catalog)
    } catch {
      status.textContent = t('无法读取文档，请重试。')
      retry.hidden = false
    }
  }

  function setSwitching(isRunning: boolean): void {
    isSwitching = close.disabled = isRunning
    documents.rest(isRunning)
    const text = t('正在切换…')
    if (isRunning) note.textContent = text
    else if (note.textContent === text) note.textContent = ''
  }

  async function choose(deckId: string, row: HTMLElement): Promise<void> {
    // Rows at rest still pass on their clicks, so a second choice is turned away here.
    if (!isShown() || isWorking() || isSwitching) return
    // Tells the outcomes apart after `guarded`, which shows an error and lets the code go on. It
    // stays false if the document is gone or the list wasn't changed, and is true even if
    // `selectPresentation` fails afterwards.
    let isPlayed = false
    setSwitching(true)
    await guarded(async () => {
      // It may have changed or gone since it was listed.
      const deck = await readDetails(deckId)
      if (!isShown()) return
      if (!deck || deck.quickUse) throw new Error(t('找不到这版幻灯片，请重新选择文档。'))
      isPlayed = await chooseDocument(deck)
      // The list has changed by now, whatever becomes of the workspace.
      if (isPlayed) await given.selectPresentation(deck)
    })
    // Comes before the focus is moved and before the dialog closes, so that the controls are
    // usable again on either way out.
    setSwitching(false)
    if (!isShown()) return
    if (!isPlayed) {
      // The dialog stays open for another choice, beginning at the row that was pressed.
      row.focus()
      return
    }
    dialog.close()
    // Its button can be used again from the next drawing on.
    drawNow()
    $('#assistant-playback-source').focus({ preventScroll: true })
  }

  const listeners = new AbortController()
  // `isBusy` is asked at the time of the event, so it follows `isSwitching`. The signal ends these
  // listeners when the dialog closes, and the next opening brings its own.
  holdBusyDialog(dialog, { isBusy: () => isSwitching, signal: listeners.signal })
  dialog.addEventListener('close', () => listeners.abort(), { once: true })
  status.role = 'status'
  const hint = element('p', '', t('选中的文档会载入待播清单，当前大屏画面会保留。'))
  body.append(hint, documents.searchField, documents.list, status, actionIcon(retry, 'reset'))
  dialog.append(body)
  await load(reading)
}
