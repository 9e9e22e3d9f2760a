// The console's global keyboard shortcuts and the dialog that lists them.

import { $, isConsoleCovered, stepKeys } from '../common/ui-actions.ts'
import { outputState } from '../output/state.ts'
import { hiddenText, stageViewport } from '../stage/stage.ts'
import { push } from './push.ts'
import { shell } from './shell-state.ts'

/** A check box has no use for the arrows, and keeps the focus after a click. */
const fields = 'input:not([type="checkbox"]), select, textarea, [role="combobox"]'
const scrollStep = 0.16

interface KeyPress {
  event: KeyboardEvent
  target: Element
  /** Control and Command are the same modifier. */
  command: boolean
  fromField: boolean
}

function readKeyPress(event: KeyboardEvent): KeyPress {
  const target = event.target instanceof Element ? event.target : document.body
  const editable = target instanceof HTMLElement && target.isContentEditable
  return {
    event,
    target,
    command: event.ctrlKey || event.metaKey,
    fromField: editable || target.closest(fields) !== null,
  }
}

function lookUpScripture(target: Element): void {
  const search = $<HTMLInputElement>('#search')
  const inAssistant =
    shell.mode === 'presentation' ||
    outputState.sceneActive ||
    search.disabled ||
    target.closest('#live-assistant') !== null ||
    // Behind an open drawer nobody could read what the search box finds.
    $('#console-content').inert
  if (inAssistant && document.querySelector('#monitor-drawer-content')) {
    shell.liveAssistant?.openScripture()
    return
  }
  search.focus()
  search.select()
}

function stepPresentation(direction: 1 | -1): void {
  const { presentation, liveAssistant } = shell
  const current = presentation?.current()
  if (!current) return
  // A custom show has an order of its own, which the assistant's cues don't know.
  if (!current.showPages && liveAssistant?.advanceDocument(current, direction)) return
  presentation?.step(direction)
}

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

function handleShortcut({ event, target, command, fromField }: KeyPress): void {
  const { key, altKey, shiftKey, repeat } = event
  if (command && key.toLowerCase() === 'k') {
    event.preventDefault()
    if (!repeat) lookUpScripture(target)
    return
  }
  if (altKey && shiftKey && !command && (key === 'ArrowLeft' || key === 'ArrowRight')) {
    if (fromField) return
    event.preventDefault()
    if (!repeat) shell.liveAssistant?.moveStep(key === 'ArrowLeft' ? -1 : 1)
    return
  }
  if (altKey && key === 'Enter') {
    event.preventDefault()
    if (repeat) return
    if (target.closest('#monitor-drawer-content')) shell.liveAssistant?.projectScripturePreview()
    else push()
    return
  }
  if (command || altKey) return
  if (shell.mode === 'presentation') {
    if (target.closest('#monitor-drawer-content, #booth-groups')) return
    const direction = stepKeys[key]
    if (direction) {
      if (fromField || !shell.presentation?.current()) return
      event.preventDefault()
      stepPresentation(direction)
      return
    }
  }
  if ((key === 'ArrowUp' || key === 'ArrowDown') && !fromField) {
    if (scrollPreviewText(target, key === 'ArrowUp' ? -1 : 1)) event.preventDefault()
  }
}

/** Names the keys as this platform's keyboards do. */
function labelKeys(): void {
  const { userAgentData } = navigator as Navigator & { userAgentData?: { platform: string } }
  const platform = (userAgentData?.platform || navigator.platform).toLowerCase()
  const hint = $('#search-key')
  if (platform.startsWith('win')) hint.textContent = 'Windows Ctrl + K'
  if (platform.startsWith('mac')) {
    hint.textContent = 'Mac ⌘ K'
    $('#keyboard-shortcuts-step-modifier').textContent = 'Option'
    $('#keyboard-shortcuts-black-modifier').textContent = 'Option'
    $('#keyboard-shortcuts-search-modifier').textContent = '⌘'
  }
  $('#search-form').style.setProperty('--search-key-length', String(hint.textContent.length))
}

/** `isComposing` tells of an input method at work in the search box, which the key event may not report. */
export function setupShortcuts(isComposing: () => boolean): void {
  // Held a moment too long, Enter would run through the lines and pages on the screens.
  window.addEventListener(
    'keydown',
    event => {
      if (event.repeat && event.key === 'Enter' && event.target instanceof HTMLButtonElement) event.preventDefault()
    },
    true,
  )
  window.addEventListener('keydown', event => {
    if (event.isComposing || isComposing() || isConsoleCovered()) return
    const press = readKeyPress(event)
    if (!press.target.closest('dialog[open]')) handleShortcut(press)
  })
}

export function setupShortcutHelp(): void {
  labelKeys()
  const dialog = $<HTMLDialogElement>('#keyboard-shortcuts-dialog')
  const opener = $('#keyboard-shortcuts-open')
  opener.addEventListener('click', () => {
    dialog.showModal()
    $('#keyboard-shortcuts-title').focus()
  })
  dialog.addEventListener('close', () => opener.focus())
}
