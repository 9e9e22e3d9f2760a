// The open document and its steps. Every tool reads it at each event and changes it in place; the steps and drafts
// are made here.

import { t } from '../common/i18n.ts'
import { followed } from '../common/signals.ts'
import { $, focusFirst, isFocusLost } from '../common/ui-actions.ts'
import { copyRecord } from '../slides/slide-geometry.ts'
import type { PresentationDocument } from '../slides/types.ts'
import { forgetBatches } from './backgrounds/last-batches.ts'
import { invalidateStyleThumbnail } from './canvas/thumbnails.ts'
import { finishCanvasText } from './canvas-text/writing.ts'
import { currentCard } from './pages/list-items.ts'
import { renderPage } from './pages/render-page.ts'
import { createDraftQueue } from './session/draft-queue.ts'
import { createDeckFields, returnOutline } from './session/fields.ts'
import { watchHeldPointer } from './session/held-pointer.ts'
import { type Checkpoint, createHistory, sameSignature } from './session/history.ts'
import { writeSpeaker } from './session/speaker.ts'
import { createStates } from './session/states.ts'
import type { EditorDraft, EditorSession, Signature } from './types.ts'

export {
  emptyOutline,
  forgetSuggestion,
  hasOpenOutline,
  readOutline,
  suggestOutline,
  writeOutline,
} from './session/fields.ts'
export { sameSignature } from './session/history.ts'

const tickMs = 400
/** What is typed is one step until somebody pauses or ends the line, or has typed for so long. */
const pauseMs = 1000
const longestStepMs = 5000

const painted = (then: () => void) => requestAnimationFrame(() => setTimeout(then))

export function createEditorSession(): EditorSession {
  const panel = $('#slide-editor')
  const controls = $<HTMLFieldSetElement>('#slide-editor-fields')
  const body = $('#slide-body')
  const draftState = $('#slide-draft-state')
  const status = $('#slide-editor-status')
  const contentStatus = $('#slide-rich-status')
  const undoButton = $<HTMLButtonElement>('#slide-edit-undo')
  const redoButton = $<HTMLButtonElement>('#slide-edit-redo')
  const { snapshot, draftOf, restoredPages, touched } = createStates()
  const history = createHistory()
  const fields = createDeckFields()
  const work = followed({ isBusy: false })
  let isRecovering = false
  let typedAt = -Infinity
  /** When the first letter since the last step was typed. */
  let typedSince = Infinity
  /** An input method is putting a word together. */
  let isComposing = false

  /** The editor hears keys wherever the focus is in it. */
  function focus(control?: Element | null): void {
    focusFirst(control, $('#slide-editor-preview'), currentCard(), panel)
  }

  function rememberFocus(): () => void {
    const before = document.activeElement
    return () => {
      if (!panel.hidden && isFocusLost()) focus(before)
    }
  }

  function showDraftState(text: string, isFailed = false): void {
    draftState.textContent = text
    draftState.toggleAttribute('data-failed', isFailed)
  }

  /** The state whose draft is stored or on its way, until the next input. */
  let drafted: Signature | undefined

  const drafts = createDraftQueue(({ key }, isStored) => {
    if (!session.model || (isStored && key !== session.recoveryKey)) return
    showDraftState(isStored ? t('草稿已自动保存') : t('草稿保存失败，请手动保存'), !isStored)
  })

  function syncHistoryButtons(): void {
    undoButton.disabled = !history.at(-1)
    redoButton.disabled = !history.at(1)
  }

  function setBusy(value: boolean): void {
    controls.disabled = value
    body.contentEditable = String(!value)
    body.ariaDisabled = String(value)
    work.isBusy = value
  }

  function scheduleDraft(signature: Signature, draft?: EditorDraft): void {
    if (sameSignature(signature, drafted)) return
    drafted = signature
    if (sameSignature(signature, session.initialSnapshot)) drafts.cancel()
    else drafts.schedule(draft ?? draftOf(signature))
  }

  /** Records a step even while a pointer is held down. */
  function record(isHalfWord = false): void {
    if (!session.model || work.isBusy || isRecovering) return
    typedSince = Infinity
    const signature = snapshot()
    if (session.quickSubmission && !sameSignature(signature, session.quickSubmission)) {
      $('#slide-quick-success').hidden = true
    }
    const current = history.current()
    if (sameSignature(signature, current?.signature)) {
      // The operator has gone elsewhere since: undo leads to where the next change is made.
      Object.assign(current!.draft, { page: session.index + 1, groupId: session.selectedGroup })
      current!.isHalfWord &&= isHalfWord
      return
    }
    const draft = draftOf(signature)
    history.add({ signature, draft, isHalfWord })
    syncHistoryButtons()
    scheduleDraft(signature, draft)
  }

  /** A word that an input method is putting together stays whole, however long the step is by then. */
  function endsStep(): boolean {
    const now = performance.now()
    return now - typedAt >= pauseMs || (!isComposing && now - typedSince >= longestStepMs)
  }

  function tick(): void {
    if (!isShown() || !session.isReady()) return
    if (endsStep()) {
      session.captureCheckpoint()
      return
    }
    // Somebody who types without a pause has no step yet, but a draft and a way back all the same.
    const signature = snapshot()
    scheduleDraft(signature)
    undoButton.disabled = !history.at(-1) && sameSignature(signature, history.current()?.signature)
  }

  const isHeld = watchHeldPointer({ pressed: () => isShown() && record(), released: () => isShown() && record() })
  const isShown = () => !panel.hidden

  function restore({ signature, draft }: Checkpoint): void {
    const { slides: _, ...document } = draft.model
    const model: PresentationDocument = { ...copyRecord(document), slides: restoredPages(signature) }
    session.model = model
    session.index = Math.min(draft.page, model.slides.length) - 1
    const group = session.slide()?.groupId ?? ''
    session.selectedGroup = draft.groupId || group
    const isGrouped = (model.groups?.length ?? 0) > 0
    session.viewingGroupPages = isGrouped && (session.viewingGroupPages || group !== session.selectedGroup)
    fields.write({ ...draft, chapter: draft.chapter || (model.chapter ?? '') })
    returnOutline(draft.outline)
    session.removedPages = []
    forgetBatches()
    renderPage({ isRestored: true })
  }

  const session: EditorSession = {
    model: undefined,
    index: 0,
    selectedGroup: '',
    viewingGroupPages: false,
    get busy() {
      return work.isBusy
    },
    quickMode: false,
    quickOpener: undefined,
    quickFlow: undefined,
    initialSnapshot: undefined,
    quickSubmission: undefined,
    recoveryKey: '',
    removedPages: [],
    copiedStyle: undefined,
    selectedBaseField: undefined,
    selectedLetters: undefined,
    formatTarget: 'bodyStyle',
    deckFields: fields,
    drafts,
    slide: () => session.model?.slides[session.index],
    isReady: () => session.model !== undefined && !work.isBusy,
    change(action) {
      if (!session.isReady()) return false
      finishCanvasText()
      record()
      session.report('')
      const giveBack = rememberFocus()
      action()
      giveBack()
      record()
      return true
    },
    touched(slide = session.slide()) {
      if (slide) touched(slide)
    },
    async whileBusy(run) {
      finishCanvasText()
      record()
      const giveBack = rememberFocus()
      setBusy(true)
      try {
        return await run()
      } finally {
        setBusy(false)
        giveBack()
        record()
      }
    },
    captureCheckpoint() {
      if (!isHeld()) record(isComposing)
    },
    travelHistory(delta) {
      if (!session.isReady()) return
      finishCanvasText()
      record()
      const target = history.at(delta)
      if (!target) return
      session.report('')
      isRecovering = true
      try {
        const giveBack = rememberFocus()
        restore(target)
        history.move(delta)
        target.signature = snapshot()
        syncHistoryButtons()
        giveBack()
        // The next key on a card is meant for the page that is marked.
        if (document.activeElement?.matches('.slide-thumbnail-card')) currentCard()?.focus()
      } finally {
        isRecovering = false
      }
      drafts.cancel()
      drafted = undefined
      painted(() => {
        if (session.model && history.current() === target) drafts.write(session.editorState())
      })
    },
    startHistory() {
      drafts.cancel()
      drafted = undefined
      history.clear()
      syncHistoryButtons()
      showDraftState('')
    },
    snapshot,
    editorState: () => draftOf(snapshot()),
    typingEnded() {
      typedAt = -Infinity
    },
    syncSpeaker() {
      const { model } = session
      if (!model) return
      for (const slide of writeSpeaker(model, fields.read())) invalidateStyleThumbnail(slide)
    },
    report(message, place = status) {
      // Both stand below the canvas, where the newest message takes the place of the one before.
      if (place === status || place === contentStatus) status.textContent = contentStatus.textContent = ''
      place.textContent = message
    },
    focus,
  }

  undoButton.addEventListener('click', () => session.travelHistory(-1))
  redoButton.addEventListener('click', () => session.travelHistory(1))
  panel.addEventListener('input', event => {
    isComposing = event instanceof InputEvent && event.isComposing
    if (event instanceof InputEvent) {
      typedAt = performance.now()
      typedSince = Math.min(typedSince, typedAt)
    }
    drafted = undefined
    showDraftState(t('正在编辑…'))
  })
  panel.addEventListener('compositionend', () => {
    isComposing = false
  })
  // Before the next letter is written, since the clock may not have ticked in a short pause or between two words.
  panel.addEventListener(
    'beforeinput',
    ({ inputType }) => {
      if (isComposing) return
      const endsLine = inputType === 'insertLineBreak' || inputType === 'insertParagraph'
      if (endsLine || endsStep() || history.current()?.isHalfWord) session.captureCheckpoint()
    },
    { capture: true },
  )
  panel.addEventListener('focusout', session.typingEnded)
  // Many buttons disable themselves: the last page has no next one.
  panel.addEventListener('click', () => {
    if (!panel.hidden && !work.isBusy && isFocusLost()) focus()
  })
  setInterval(tick, tickMs)
  return session
}
