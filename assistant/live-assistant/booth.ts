// The assistant's buttons in the slide booth.

import { sameRevision } from '../../common/deck-records.ts'
import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import { $, setFeedbackState, writeHidden, writeText, writeTitle } from '../../common/ui-actions.ts'
import type { Assistant } from './assistant.ts'
import { queuedPages } from './cues.ts'
import type { Draw } from './operations.ts'
import { focusRow } from './row-focus.ts'

/** Answers what redraws them. */
export function createBoothButtons({ options, state, operations }: Assistant): Draw {
  const addButton = $<HTMLButtonElement>('#booth-flow-add')
  const updateButton = $<HTMLButtonElement>('#booth-flow-update')
  const switchButton = $<HTMLButtonElement>('#booth-document-switch')
  const nextButton = $<HTMLButtonElement>('#booth-play-next')
  // True from the click until the document is added or has failed; it disables the button and
  // turns away a second click.
  let isAdding = false

  // Works out from the state and the booth's document which of the four buttons are shown. Without
  // a document, add, update and switch stay hidden.
  const updateBoothFlowButton: Draw = ({ next, isBusy }) => {
    const deck = options.getPresentation()
    const { isLegacy, usingSavedFlow, requestedDocument, owner } = state
    const isOnAir = options.hasLiveOutput()
    const isStale = deck !== undefined && operations.hasFlowUpdate(deck)
    const isCurrent = operations.sameDocument(deck)
    // The document was asked for in this very revision, but the list doesn't stand for it yet.
    const isPending = !isLegacy && deck !== undefined && sameRevision(deck, requestedDocument) && !isCurrent
    const queued = deck ? queuedPages(state.items, deck) : new Set<number>()

    writeHidden(updateButton, !isStale)
    updateButton.disabled = isBusy

    // Offered while pages are missing from the list: with 4 of 10 queued it shows, with all 10 it
    // is hidden. A stale document gets the update button instead.
    const canAdd = deck?.deckId && !deck.quickUse && !isStale && queued.size < deck.pages
    writeHidden(addButton, !((isLegacy || usingSavedFlow) && canAdd))
    addButton.disabled = isAdding || isBusy

    // A saved flow that holds this page, or an older version of the document, can go on without a
    // switch. Without a document the set is empty, so page 0 is never found.
    const isPlayable = usingSavedFlow && (isStale || queued.has(deck?.page ?? 0))
    writeHidden(switchButton, !isPending || !(isOnAir || usingSavedFlow) || isPlayable)
    // If the list already belongs to this deck, only its order is renewed; otherwise another
    // document takes over.
    const switchText = owner.deckId === deck?.deckId ? t('更新播放顺序') : t('切换播放文档')
    writeText(switchButton, switchText)
    writeTitle(switchButton, switchText)
    switchButton.disabled = isBusy

    const isPlayed = isCurrent || (usingSavedFlow && operations.queuedDocument(deck))
    writeHidden(nextButton, isLegacy || !isPlayed || !isOnAir || state.lastPlayed === undefined)
    // Even when shown, it can't be pressed if the list has nothing further to play or an output
    // waits in the queue for its retry.
    nextButton.disabled = isBusy || state.retryOutput?.queued === true || !next
  }

  async function addDocument(): Promise<void> {
    const deck = options.getPresentation()
    if (isAdding || !deck || operations.controlsBusy()) return
    isAdding = true
    operations.render()
    try {
      // The owner is read at the click, before anything is awaited.
      const cues = await operations.addDocumentToFlow(deck, operations.ownerId())
      options.openWorkbench()
      operations.switchTab('queue')
      focusRow(cues[0] && operations.revealFlowItem(cues[0].id))
      operations.feedback(operations.documentAddedMessage(deck, cues))
    } catch (error) {
      // The booth may have been closed or have moved to another document meanwhile; the message is
      // shown only beside the document that it is about.
      const isShown = !$('#presentation-booth').hidden && sameRevision(deck, options.getPresentation())
      if (isShown) setFeedbackState($('#booth-feedback'), interfaceErrorMessage(error), 'error')
    }
    // Reached after a failure too, since the catch doesn't rethrow; otherwise the button would
    // stay disabled.
    isAdding = false
    operations.render()
  }

  /** A refused page may have asked for what the operator does now. */
  function clearRefusal(): void {
    setFeedbackState($('#booth-feedback'), '')
    $('#booth-send-retry').hidden = true
  }

  addButton.addEventListener('click', () => void addDocument())
  updateButton.addEventListener('click', () => {
    const afterApply = () => {
      // Closed before the focus is set, because closing a dialog hands the focus back to where it
      // was before.
      $<HTMLDialogElement>('#assistant-dialog').close()
      clearRefusal()
      // The button that led here is gone, and the new page can be sent.
      $('#booth-send').focus()
    }
    const deckId = options.getPresentation()?.deckId
    void operations.guarded(() => operations.showFlowUpdates(null, { deckId, afterApply }))
  })
  switchButton.addEventListener('click', () => {
    clearRefusal()
    // The requested document is read at the click, so it is the newest request and not the one
    // last drawn.
    void operations.guarded(() => operations.activateDocument(state.requestedDocument, { explicit: true }))
  })
  nextButton.addEventListener('click', () => void operations.moveFlow(1))

  return updateBoothFlowButton
}
