// The field for a page's body: only plain text gets in, selected letters get a look of their own, and it has its own
// steps back.

import { t } from '../../common/i18n.ts'
import { $, plainLineEnds } from '../../common/ui-actions.ts'
import { formatTextRange, runsInSelection } from '../../slides/slide-text.ts'
import type { PageTextRun } from '../../slides/types.ts'
import type { RichBody } from '../types.ts'
import { bodyFragment, readBodyRuns } from './body-runs.ts'
import { type Offsets, readSelection, writeSelection } from './selection-offsets.ts'

/**
 * The `value` is defined by setupRichBody, which lets an editable element be read and written like
 * an input.
 */
export type RichBodyField = HTMLElement & { value: string }

const historyLimit = 100
const flags = ['bold', 'italic', 'underline'] as const
type Flag = (typeof flags)[number]
type Action = Flag | 'clear' | 'color' | 'font'

const isFlag = (action: string): action is Flag => (flags as readonly string[]).includes(action)
const isSelected = (offsets: Offsets | undefined): offsets is Offsets => !!offsets && offsets.end > offsets.start
const textOf = (runs: readonly PageTextRun[]) => runs.map(({ text }) => text).join('')
/**
 * Compares the JSON, so the order of keys counts. That suits record, where both sides were read by
 * readBodyRuns.
 */
const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/**
 * Colour and font are taken off each piece first and put back only if they aren't empty, so
 * clearing drops them. Clearing also writes the three flags as false instead of removing them,
 * which lets a piece be plain within a bold text.
 */
function changeOf(action: Action, value: string | boolean) {
  return ({ color, font, ...piece }: PageTextRun): PageTextRun => {
    if (action === 'clear') return { ...piece, bold: false, italic: false, underline: false }
    return { ...piece, ...(color && { color }), ...(font && { font }), [action]: value }
  }
}

export function setupRichBody(
  editor: HTMLElement,
  toolbar: HTMLElement,
  status: HTMLElement,
  selectionChanged: () => void,
): RichBody {
  /** What was selected last, while the focus is elsewhere, for instance in a format field. */
  let savedSelection: Offsets | undefined
  // The entry at historyIndex is what the editor shows; those after it are the steps that can be
  // redone.
  let history: PageTextRun[][] = []
  let historyIndex = -1
  let restoring = false
  /** Tells one colour that is being looked for from the next change. */
  let lastStyling = ''
  let styling = ''
  const buttons = [...toolbar.querySelectorAll<HTMLButtonElement>('[data-rich]')]
  const buttonOf = (action: string) => buttons.find(({ dataset }) => dataset.rich === action)!

  const isDisabled = () => editor.ariaDisabled === 'true'
  const hasFocus = () => document.activeElement === editor
  // The elements are the only store of the text; runs are read from them anew each time.
  const runs = () => readBodyRuns(editor)
  // Reaches the listener below, which tidies and records, as well as the page's own listener,
  // which stores the text. Both have run by the time this returns.
  const notify = () => editor.dispatchEvent(new InputEvent('input', { bubbles: true }))
  const selectedRuns = () => (isSelected(savedSelection) ? runsInSelection(runs(), savedSelection) : [])

  /** A line end at the very end takes no room by itself, and the caret would stand before it. */
  function keepLastLine(): void {
    const last = [...editor.querySelectorAll('span')].at(-1)
    if (textOf(runs()).endsWith('\n') && !(last ?? editor).querySelector('br'))
      (last ?? editor).append(document.createElement('br'))
  }

  /** The browser leaves empty elements behind, and the hint shows only where there is nothing. */
  function tidy(): void {
    if (textOf(runs())) keepLastLine()
    else editor.replaceChildren()
  }

  function show(next: readonly PageTextRun[]): void {
    editor.replaceChildren(bodyFragment(next))
    tidy()
  }

  function updateToolbar(): void {
    // Elsewhere the browser may move the selection here by itself, for instance when the text is replaced.
    if (hasFocus()) savedSelection = readSelection(editor) ?? savedSelection
    const pieces = selectedRuns()
    for (const flag of flags) {
      // The length is checked because `every` holds for an empty list, which would show all three
      // buttons as pressed.
      buttonOf(flag).ariaPressed = String(pieces.length > 0 && pieces.every(piece => piece[flag] === true))
    }
    buttonOf('undo').disabled = historyIndex <= 0
    buttonOf('redo').disabled = historyIndex >= history.length - 1
    selectionChanged()
  }

  function record(): void {
    const state = runs()
    const isSameStyling = styling !== '' && styling === lastStyling
    // Updated even if nothing else is recorded, so that any ordinary input ends a series of colour
    // choices.
    lastStyling = styling
    if (isSame(state, history[historyIndex])) return
    // A further choice of the same kind for the same letters replaces the current step. From A, B
    // at index 1, a new state C gives A, B, C, but A, C within such a series. Either way the steps
    // that could be redone are cut off, and past the limit the oldest ones go.
    const before = history.slice(0, isSameStyling ? historyIndex : historyIndex + 1)
    history = [...before, state].slice(-historyLimit)
    historyIndex = history.length - 1
  }

  function travel(delta: 1 | -1): void {
    const target = history[historyIndex + delta]
    if (isDisabled() || !target) return
    historyIndex += delta
    restoring = true
    // Without this, a colour chosen right after a step back could replace the restored state
    // instead of following it.
    lastStyling = ''
    try {
      show(target)
      const end = textOf(target).length
      savedSelection = writeSelection(editor, { start: end, end })
      // The page has to store the restored text as well. The `restoring` flag keeps this event
      // from being recorded as a new step.
      notify()
    } finally {
      restoring = false
    }
    updateToolbar()
  }

  /** Answers whether letters were selected. */
  function apply(action: Action, value?: string): boolean {
    if (isDisabled()) return false
    // The live selection counts only while the editor has the focus; otherwise the last one known
    // is used, as when a colour is picked in a format field.
    const offsets = (hasFocus() && readSelection(editor)) || savedSelection
    if (!isSelected(offsets)) {
      status.textContent = t('请先选中正文中的文字，再设置格式。')
      editor.focus({ preventScroll: true })
      return false
    }
    const before = runs()
    // A flag is turned off only if every selected piece has it. Letters that are partly bold all
    // become bold first, and a second use makes them plain.
    const next = isFlag(action)
      ? !runsInSelection(before, offsets).every(piece => piece[action] === true)
      : (value ?? '')
    // Without a value the request came from the toolbar or a shortcut, so the focus goes to the
    // editor even if it was elsewhere.
    const keepsFocus = hasFocus() || value === undefined
    show(formatTextRange(before, offsets.start, offsets.end, changeOf(action, next)))
    // Formatting changes no characters, so the offsets still fit although the elements were
    // replaced.
    savedSelection = offsets
    // A format field that is being used keeps the focus.
    if (keepsFocus) writeSelection(editor, offsets)
    // Set only for the length of the event, which is when record reads it. Fonts or colours tried
    // in turn on the same letters share a key and make one step; a flag has no key, so each use is
    // a step of its own.
    styling = value === undefined ? '' : JSON.stringify([action, offsets])
    notify()
    styling = ''
    status.textContent = t('已应用选中文字格式。')
    return true
  }

  function insertText(text: string): void {
    if (isDisabled()) return
    const end = textOf(runs()).length
    // With no selection known at all, the text goes to the end.
    const offsets = (hasFocus() && readSelection(editor)) || savedSelection || { start: end, end }
    // Into the letters themselves, so that the new ones look like those before them.
    writeSelection(editor, offsets)
    const selection = getSelection()!
    selection.deleteFromDocument()
    const range = selection.getRangeAt(0)
    const added = document.createTextNode(plainLineEnds(text))
    range.insertNode(added)
    selection.collapse(added, added.length)
    notify()
  }

  function act(action: string): void {
    if (action === 'undo') travel(-1)
    else if (action === 'redo') travel(1)
    else apply(action as Action)
  }

  // Both kinds of line break become a plain "\n", so the browser doesn't build blocks of its own.
  // Its undo is replaced too, since the editor swaps whole elements and keeps its own steps.
  const requests: Readonly<Record<string, () => void>> = {
    insertParagraph: () => insertText('\n'),
    insertLineBreak: () => insertText('\n'),
    historyUndo: () => travel(-1),
    historyRedo: () => travel(1),
  }
  editor.addEventListener('beforeinput', event => {
    const request = requests[event.inputType]
    // During composition the input method is left to do its work.
    if (!request || event.isComposing) return
    event.preventDefault()
    request()
  })
  editor.addEventListener('paste', event => {
    event.preventDefault()
    // With words selected here the browser sends every paste of the page to them.
    if (!hasFocus()) return
    const text = event.clipboardData?.getData('text/plain')
    if (text) insertText(text)
  })
  editor.addEventListener('drop', event => {
    event.preventDefault()
    status.textContent = t('请粘贴文字，或通过下方的图片上传按钮插入图片。')
  })
  editor.addEventListener('keydown', event => {
    const { key, ctrlKey, metaKey, altKey, shiftKey, isComposing } = event
    if (!(ctrlKey || metaKey) || altKey || isComposing) return
    const actions: Readonly<Record<string, string>> = {
      b: 'bold',
      i: 'italic',
      u: 'underline',
      z: shiftKey ? 'redo' : 'undo',
      y: 'redo',
    }
    const action = actions[key.toLowerCase()]
    if (!action) return
    event.preventDefault()
    event.stopPropagation()
    act(action)
  })
  editor.addEventListener('input', event => {
    const isComposing = event instanceof InputEvent && event.isComposing
    // Unfinished composition is neither tidied nor recorded; compositionend does both.
    if (!isComposing && !restoring) {
      tidy()
      record()
    }
    updateToolbar()
  })
  // What an input method has written is one step.
  editor.addEventListener('compositionend', () => {
    tidy()
    record()
    updateToolbar()
  })
  document.addEventListener('selectionchange', () => {
    if (editor.checkVisibility()) updateToolbar()
  })
  // Keeps a press on the toolbar from taking the focus, and with it the selection, away from the
  // editor.
  toolbar.addEventListener('mousedown', event => event.preventDefault())
  toolbar.addEventListener('click', ({ target }) => {
    const action = target instanceof Element && target.closest<HTMLElement>('[data-rich]')?.dataset.rich
    if (action) act(action)
  })

  Object.defineProperty(editor, 'value', {
    get: () => textOf(runs()),
    // Shows the text without any letter styles and sends no event, so whoever assigns it must
    // dispatch `input` for the page to store it.
    set: (text: string) => show(text ? [{ text }] : []),
  })

  return {
    // Starts over with the given runs as the only step. They are read back from the editor, so
    // that later states are compared in the same form. No input event is sent, so the page isn't
    // written.
    load(next) {
      show(next)
      savedSelection = undefined
      history = [runs()]
      historyIndex = 0
      status.textContent = ''
      updateToolbar()
    },
    selectedRuns,
    // Checks the selection first, so that a format field gets false without apply's message or its
    // move of the focus.
    styleSelection: (property, value) => isSelected(savedSelection) && apply(property, value),
  }
}

/** The field of the editor's page. */
export let richBody: RichBody

/**
 * Has to run before anything reads richBody, which is undefined until then.
 */
export function setupPageBody(selectionChanged: () => void): void {
  const status = $('#slide-inspector-text-status')
  richBody = setupRichBody($('#slide-body'), $('#slide-rich-inline'), status, selectionChanged)
}
