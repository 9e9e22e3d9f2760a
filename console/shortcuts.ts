// What the console itself does at its keys.

import { $, answerKey, type KeyPress, stepKeys } from '../common/ui-actions.ts'
import { outputState } from '../output/state.ts'
import { hiddenText, stageViewport } from '../stage/stage.ts'
import { push } from './push.ts'
import { consoleState } from './state.ts'

const scrollStep = 0.16
const drawer = '#monitor-drawer-content'

function lookUpScripture({ target }: KeyPress): undefined {
  const search = $<HTMLInputElement>('#search')
  const inAssistant =
    consoleState.mode === 'presentation' ||
    outputState.sceneActive ||
    search.disabled ||
    target.closest('#live-assistant') !== null ||
    // Behind an open drawer nobody could read what the search box finds.
    $('#console-content').inert
  if (inAssistant && document.querySelector(drawer)) {
    consoleState.liveAssistant.openScripture()
    return
  }
  search.focus()
  search.select()
}

function stepPresentation(direction: 1 | -1): void {
  const { presentation, liveAssistant } = consoleState
  const current = presentation.current()
  if (!current) return
  // A custom show has an order of its own, which the assistant's cues don't know.
  if (!current.showPages && liveAssistant.advanceDocument(current, direction)) return
  presentation.step(direction)
}

/** The drawer and the list of page ranges have a use of their own for these keys. */
const isInList = (target: Element) =>
  consoleState.mode === 'presentation' && target.closest(`${drawer}, #booth-groups`) !== null

/** Answers whether the key was for the previewed text. */
function scrollPreviewText(target: Element, direction: 1 | -1): boolean {
  if (document.activeElement?.classList.contains('pane-scroll')) return false
  const stage = $('#preview')
  const text = stageViewport(stage)
  const { above, below } = hiddenText(stage)
  if (!text || above + below <= 1) return false
  if (text.contains(target) || target.closest('#hymn-reading, #hymn-results')) return false
  text.scrollBy({ top: direction * scrollStep * text.clientHeight })
  return true
}

let sparedNumber: HTMLInputElement | undefined

function freeNumber(): void {
  if (sparedNumber) sparedNumber.readOnly = false
  sparedNumber = undefined
}

/** Whoever scrolls on over a number that was just typed doesn't mean to change it. The field keeps the focus. */
function spareNumber({ target }: Event): void {
  freeNumber()
  if (!(target instanceof HTMLInputElement) || target.type !== 'number' || target.readOnly) return
  sparedNumber = target
  target.readOnly = true
  setTimeout(freeNumber)
}

export function setupShortcuts(): void {
  // Ignores key repeat: an Enter held too long would run through the lines and pages on the screens.
  window.addEventListener(
    'keydown',
    event => {
      if (event.repeat && event.key === 'Enter' && event.target instanceof HTMLButtonElement) event.preventDefault()
    },
    true,
  )
  window.addEventListener('wheel', spareNumber, { capture: true, passive: true })
  // The wheel of a touchpad runs on while one types.
  window.addEventListener('keydown', freeNumber, true)
  answerKey('search', lookUpScripture)
  answerKey('step', ({ key }) => void consoleState.liveAssistant.moveStep(stepKeys[key]!))
  answerKey('push', ({ target }) => {
    if (target.closest(drawer)) consoleState.liveAssistant.projectScripturePreview()
    else push()
  })
  answerKey('page', ({ event, target, key }) => {
    if (consoleState.mode !== 'presentation' || isInList(target) || !consoleState.presentation.current())
      return 'leave it'
    if (!event.repeat) stepPresentation(stepKeys[key]!)
  })
  answerKey('scroll', ({ target, key }) => {
    if (isInList(target) || !scrollPreviewText(target, key === 'ArrowUp' ? -1 : 1)) return 'leave it'
  })
}
