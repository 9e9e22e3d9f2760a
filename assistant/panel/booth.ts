// The assistant's buttons in the slide booth.

import { sameDocument, sameRevision } from '../../common/deck-records.ts'
import type { DeckDetails } from '../../common/frames/presentation.ts'
import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import { drawNow } from '../../common/signals.ts'
import { $, setFeedbackState, writeHidden, writeText, writeTitle } from '../../common/ui-actions.ts'
import { controlsBusy, feedback, guarded, ownerId } from '../busy.ts'
import { closeDialog } from '../dialog.ts'
import { given } from '../given.ts'
import { switchTab } from '../list/choice.ts'
import { isPageOf, queuedPages } from '../list/cues.ts'
import {
  activateDocument,
  addDocumentToFlow,
  documentAddedMessage,
  isPlayed,
  isPlayOrderOf,
} from '../list/documents.ts'
import { usesFlow } from '../list/in-use.ts'
import { hasFlowUpdate } from '../list/outdated.ts'
import { flowTarget, holdsScreens, showsContent } from '../list/position.ts'
import { focusRow } from '../row-focus.ts'
import { state } from '../state.ts'
import { showFlowUpdates } from './flow-updates.ts'
import { drawnInPlace } from './kept-focus.ts'
import { nextStep } from './next-step.ts'
import { revealFlowItem } from './panel.ts'
import { clickNext } from './steps.ts'

const addButton = $<HTMLButtonElement>('#booth-flow-add')
const updateButton = $<HTMLButtonElement>('#booth-flow-update')
const switchButton = $<HTMLButtonElement>('#booth-document-switch')
const nextButton = $<HTMLButtonElement>('#booth-play-next')
const nextLabel = $('#booth-play-next > span')

/** A step that doesn't go on from page to page of the open document says what it brings. */
function drawNextButton(deck: DeckDetails | undefined): void {
  // With no target, or when the next page belongs to the open document that is on the screens, the
  // label is the bare word for a step. If a hymn follows the last page instead, the label adds its
  // name. The hint is written in both cases.
  const frame = given.screens.live()
  const target = flowTarget(1)
  const isShown = frame?.kind === 'presentation' && sameDocument(frame, deck)
  const goesOn = !target || (isShown && isPageOf(target, deck?.deckId))
  const texts = nextStep(target, state)
  const kind = goesOn || texts.isWithin ? t('下一步') : t('下一项')
  writeText(nextLabel, goesOn ? kind : `${kind} · ${texts.target}`)
  writeTitle(nextButton, texts.hint)
  // Hiding is for states in which the button has no meaning, such as before anything has been
  // played. A state that may pass, such as a busy control or a lost screen, only disables it.
  writeHidden(nextButton, state.isLegacy || !isPlayed(deck) || !showsContent() || state.lastPlayed === undefined)
  nextButton.disabled = controlsBusy() || state.retryOutput?.queued === true || given.lostScreens() !== '' || !target
}

function updateBoothFlowButton(): void {
  const isBusy = controlsBusy()
  const deck = given.getPresentation()
  const { isLegacy, requestedDocument, owner, isOpenedByBooth } = state
  const hasFlow = usesFlow()
  const isStale = deck !== undefined && hasFlowUpdate(deck)
  const isCurrent = isPlayOrderOf(deck)
  // The open revision is the one that was requested, but the play order doesn't come from it yet.
  const isPending = !isLegacy && deck !== undefined && sameRevision(deck, requestedDocument) && !isCurrent
  // The pages of this document that the list already holds. With 8 of 10 queued the document can
  // still be added; with all 10 the button disappears.
  const queued = deck ? queuedPages(state.items, deck) : new Set<number>()

  writeHidden(updateButton, !isStale)
  updateButton.disabled = isBusy

  const canAdd = deck?.deckId && !deck.quickUse && !isStale && queued.size < deck.pages
  writeHidden(addButton, !((isLegacy || hasFlow) && canAdd))
  addButton.disabled = state.addingDocument || isBusy

  // When the list can play the current page, or offers an update for the document, there is no
  // need to switch. Without a document the set is empty, so the fallback page matches nothing.
  const isPlayable = hasFlow && (isStale || queued.has(deck?.page ?? 0))
  writeHidden(switchButton, !isPending || !(holdsScreens() || hasFlow || isOpenedByBooth) || isPlayable)
  // The same document can be the owner without its present revision being the play order; then it
  // is an update and not a switch.
  const switchText = sameDocument(owner, deck) ? t('更新播放顺序') : t('切换播放文档')
  writeText(switchButton, switchText)
  writeTitle(switchButton, switchText)
  switchButton.disabled = isBusy

  drawNextButton(deck)
}

async function addDocument(): Promise<void> {
  const deck = given.getPresentation()
  // The flag is set before the first await, so a second click during the adding returns here.
  if (state.addingDocument || !deck || controlsBusy()) return
  state.addingDocument = true
  try {
    const cues = await addDocumentToFlow(deck, ownerId())
    given.openWorkbench()
    switchTab('queue')
    // The list is opened and its tab switched before the row is revealed and focused. When no cue
    // was added, focusRow gets undefined.
    focusRow(cues[0] && revealFlowItem(cues[0].id))
    feedback(documentAddedMessage(deck, cues))
  } catch (error) {
    // The adding takes time. If the booth has been closed or shows another revision by now, the
    // message would stand beside the wrong document, so it is dropped.
    const isShown = !$('#presentation-booth').hidden && sameRevision(deck, given.getPresentation())
    if (isShown) setFeedbackState($('#booth-feedback'), interfaceErrorMessage(error), 'error')
  }
  // Reached after success and failure alike, because the catch doesn't throw the error on; without
  // it the button would stay disabled.
  state.addingDocument = false
}

/** A refused page may have asked for what the operator does now. */
function clearRefusal(): void {
  setFeedbackState($('#booth-feedback'), '')
  $('#booth-send-retry').hidden = true
}

/** The button that led here is gone, and the page can be sent. */
function focusSending(): void {
  drawNow()
  $('#booth-send').focus({ preventScroll: true })
}

export function setupBooth(): void {
  addButton.addEventListener('click', () => void addDocument())
  updateButton.addEventListener('click', () => {
    // Handed on to run after the update is applied. The dialog closes before the focus goes to a
    // button outside it.
    const afterApply = () => {
      closeDialog()
      clearRefusal()
      focusSending()
    }
    const deckId = given.getPresentation()?.deckId
    void guarded(() => showFlowUpdates(undefined, { deckId, afterApply }))
  })
  switchButton.addEventListener('click', () => {
    clearRefusal()
    void guarded(async () => {
      // The focus moves only when the document was really activated; otherwise it stays where the
      // operator left it.
      if (await activateDocument(state.requestedDocument, { explicit: true })) focusSending()
    })
  })
  nextButton.addEventListener('click', clickNext)
  drawnInPlace(updateBoothFlowButton)
}
