// A text while it is written: its text area, its caret and selection, its keys and its end.

import { t } from '../../common/i18n.ts'
import { whenChanged } from '../../common/signals.ts'
import { $, element } from '../../common/ui-actions.ts'
import { syncEmptyPlaceholders } from '../canvas/overlays.ts'
import { drawing, refreshPreview } from '../canvas/preview.ts'
import { historyStep } from '../canvas-meant.ts'
import { session } from '../given.ts'
import type { CanvasText, ScreenPoint, TextRange } from '../types.ts'
import { type CaretStep, caretAfterKey } from './caret-keys.ts'
import { createMarks, placeInText } from './marks.ts'
import { selectByPointer } from './pointer.ts'
import { finishCanvasText } from './writing.ts'

/** While these are used, the text stays open with its caret and selection. */
const tools = '.slide-floating-tools, .slide-layer-menu, #slide-format-fields, .kit-popups'

const edgeGapPx = 12

export interface OpenText {
  focus(): void
  /** Places caret and selection anew. */
  follow(): void
  /** What has been written so far can't be taken back by Escape any more. */
  accept(): void
}

/**
 * The value comes from `read`, so the area starts with the text exactly as its owner holds it.
 */
function createInput({ label, maxLength, read }: CanvasText): HTMLTextAreaElement {
  const input = element('textarea', 'slide-canvas-text-editor')
  input.ariaLabel = label
  input.spellcheck = false
  if (maxLength !== undefined) input.maxLength = maxLength
  input.value = read()
  return input
}

/** What both texts end with is left out: the caret comes to where they differ. */
function endOfChange(before: string, after: string): number {
  // From 'abc' to 'abXc' only the 'c' is shared at the end, so the caret comes to 4 - 1 = 3,
  // behind the new letter. The shorter length is the limit: from 'aa' to 'a' gives 0.
  let same = 0
  while (same < Math.min(before.length, after.length) && before.at(-1 - same) === after.at(-1 - same)) same += 1
  return after.length - same
}

/** In a page that is shown larger than its place. */
function revealCaret(input: HTMLTextAreaElement): void {
  const well = $('.slide-canvas-well')
  const caret = input.getBoundingClientRect()
  const room = well.getBoundingClientRect()
  // Negative scrolls back, positive on, 0 leaves the page where it is. A caret at 5 in a room that
  // begins at 0 gives 5 - 12 - 0 = -7.
  const missing = (start: number, end: number, from: number, to: number) =>
    Math.min(0, start - edgeGapPx - from) || Math.max(0, end + edgeGapPx - to)
  well.scrollBy(
    missing(caret.left, caret.right, room.left, room.right),
    missing(caret.top, caret.bottom, room.top, room.bottom),
  )
}

/** `signal` ends the writing. */
export function openText(text: CanvasText, place: ScreenPoint | TextRange | undefined, signal: AbortSignal): OpenText {
  const canvas = $<HTMLCanvasElement>('#slide-editor-preview')
  const slide = session.slide()!
  // The session may have gone to another slide, or be busy, while listeners of this text still
  // fire. Whatever reads or changes the text asks this first.
  const isHere = () => session.slide() === slide && !session.busy
  const input = createInput(text)
  const marks = createMarks(canvas, input, slide)
  let look = text.look()
  let composed: TextRange | undefined
  // The range that `text.selected` was last told, so that the same one isn't reported twice.
  let remembered: TextRange | undefined
  let step: CaretStep = {}
  // Escape goes back to this value, and `putBack` restores what the text's owner kept with it.
  // Both must be renewed together, as `accept` does.
  let start = input.value
  let putBack = text.keep()

  const focus = () => input.focus({ preventScroll: true })
  // The text area tells only the two ends of its selection. The direction decides which of them is
  // the caret.
  const caretOf = () => (input.selectionDirection === 'backward' ? input.selectionStart : input.selectionEnd)

  function showMarks(): void {
    const { selectionStart, selectionEnd } = input
    // A line's end is meant only until the caret goes elsewhere.
    if (step.caret !== caretOf()) step = {}
    const meansEnd = step.meansEnd === true
    marks.show(look, { start: selectionStart, end: selectionEnd, caret: caretOf(), meansEnd, composed })
  }

  function follow(): void {
    if (!isHere()) return
    look = text.look()
    showMarks()
  }

  function select(from: number, to: number, next: CaretStep = {}): void {
    // The browser wants the smaller end first, so a selection made towards the start is marked as
    // 'backward'. Otherwise `caretOf` would answer the wrong end.
    input.setSelectionRange(Math.min(from, to), Math.max(from, to), to < from ? 'backward' : 'forward')
    // Storing the caret ties the step to this place: once the caret stands elsewhere, `showMarks`
    // drops it.
    step = { ...next, caret: to }
    showMarks()
  }

  const isRemembered = () => remembered?.start === input.selectionStart && remembered.end === input.selectionEnd

  function remember(): void {
    if (!isHere() || isRemembered()) return
    remembered = { start: input.selectionStart, end: input.selectionEnd }
    text.selected(remembered)
  }

  /** A title joins lines, and a list takes away the markers that somebody had typed. */
  function readBack(): void {
    const { value, selectionStart, selectionEnd } = input
    const written = text.read()
    if (written === value) return
    input.value = written
    // Setting the value moves the caret, so the selection is put back. Ends beyond a text that has
    // become shorter are cut to its length by the browser.
    input.setSelectionRange(selectionStart, selectionEnd)
  }

  function write(): void {
    if (!isHere()) return
    // The order matters: the owner may change what it is given, so the area is corrected before
    // the marks are laid over the new lines and the selection is reported.
    text.write(input.value)
    readBack()
    follow()
    remember()
  }

  function accept(): void {
    readBack()
    // Forgetting the range makes `remember` report it again, even if it hasn't moved.
    remembered = undefined
    remember()
    start = input.value
    putBack = text.keep()
  }

  const unfollow = whenChanged(() => drawing.shown, follow)
  // Runs once, when the writing ends for whatever reason. The last selection is reported while the
  // text area is still in the page, and the text hears of its end only if its slide is still the
  // current one.
  signal.addEventListener('abort', () => {
    unfollow()
    remember()
    marks.frame.remove()
    if (isHere()) text.ended()
    session.typingEnded()
  })
  function leave(): void {
    // Moving the focus can already end the writing through the focusin listener below. The second
    // call then finds nothing to end.
    canvas.focus({ preventScroll: true })
    finishCanvasText()
  }

  function takeBack(): void {
    if (!isHere() || input.value === start) return
    // The key may have been a slip, so the words stay a step of their own.
    session.typingEnded()
    session.captureCheckpoint()
    putBack()
    input.value = start
    // A second checkpoint, so that taking back is a step apart from what follows.
    session.captureCheckpoint()
    session.report(t('已取消刚才输入的文字，按 Ctrl / ⌘ + Z 可以找回。'))
  }

  function travel(delta: 1 | -1): void {
    const { value: before, selectionStart, selectionEnd } = input
    session.travelHistory(delta)
    text.openAgain(after => {
      // Text that the step didn't touch keeps its selection; otherwise the caret goes to the end
      // of the change.
      if (after === before) return { start: selectionStart, end: selectionEnd }
      const caret = endOfChange(before, after)
      return { start: caret, end: caret }
    })
  }

  // Answers whether the key was dealt with, and only then does the listener keep it from the
  // browser. A plain Enter, a letter or a sideways arrow gives false and does its usual work in
  // the text area.
  function press(event: KeyboardEvent): boolean {
    const { key, ctrlKey, metaKey, altKey, shiftKey } = event
    const isCommand = ctrlKey || metaKey
    const delta = historyStep(event)
    if (delta) travel(delta)
    else if (key === 'Escape') {
      takeBack()
      leave()
    } else if (key === 'Enter' && isCommand) leave()
    else if (key === 'F10' && shiftKey) openMenu(marks.frame.querySelector('.slide-canvas-caret')!)
    else {
      const next = isCommand || altKey ? undefined : caretAfterKey(key, look.lines, caretOf(), step)
      if (!next) return false
      // With Shift the end opposite the caret stays. With 2 to 5 selected forwards, a step to 9
      // gives 2 to 9.
      const anchor = caretOf() === input.selectionStart ? input.selectionEnd : input.selectionStart
      select(shiftKey ? anchor : next.caret, next.caret, next)
    }
    return true
  }

  function openMenu(place: Element | MouseEvent): void {
    if (!isHere()) return
    if (place instanceof MouseEvent) text.openMenu(input, place)
    else {
      const { left, bottom } = place.getBoundingClientRect()
      text.openMenu(input, { clientX: left, clientY: bottom })
    }
  }

  input.addEventListener('input', write)
  input.addEventListener('blur', remember)
  input.addEventListener('keydown', event => {
    // While an input method composes, Enter, Escape and the arrows belong to its list of words.
    if (event.defaultPrevented || event.isComposing || !press(event)) return
    event.preventDefault()
    event.stopPropagation()
  })
  for (const type of ['compositionstart', 'compositionupdate', 'compositionend'] as const) {
    input.addEventListener(type, ({ data }) => {
      // The start is held from the first event on, as the caret moves with the proposed letters.
      // Begun at 4, 'ni' is marked from 4 to 6.
      const start = type === 'compositionstart' ? input.selectionStart : (composed?.start ?? input.selectionStart)
      composed = type === 'compositionend' ? undefined : { start, end: start + data.length }
      if (type === 'compositionend') showMarks()
    })
  }
  document.addEventListener(
    'selectionchange',
    () => {
      if (document.activeElement !== input) return
      revealCaret(input)
      // A letter moves the caret, too, and all have followed it by then.
      if (isRemembered()) return
      showMarks()
      remember()
    },
    { signal },
  )
  marks.surface.addEventListener('contextmenu', event => {
    event.preventDefault()
    event.stopPropagation()
    openMenu(event)
  })
  selectByPointer(marks.surface, input, {
    placeOf: point => placeInText(canvas, slide, look, point),
    select: (from, to, meansEnd) => select(from, to, { meansEnd }),
    signal,
  })

  // Listens in the capture phase, so a press ends the writing even where a handler further down
  // stops the event.
  const endElsewhere = ({ target }: Event) => {
    if (target instanceof Element && !marks.frame.contains(target) && !target.closest(tools)) finishCanvasText()
  }
  document.addEventListener('focusin', endElsewhere, { capture: true, signal })
  document.addEventListener('pointerdown', endElsewhere, { capture: true, signal })

  // The frame has to be in the page first: an element outside of it can't take the focus.
  canvas.parentElement!.append(marks.frame)
  focus()
  // Only a point of the screen has clientX. A range is selected as given, and without either it is
  // the whole text.
  if (place && 'clientX' in place) {
    const { offset, meansEnd } = placeInText(canvas, slide, look, place)
    select(offset, offset, { meansEnd })
  } else select(place?.start ?? 0, place?.end ?? input.value.length)
  remember()
  syncEmptyPlaceholders(slide)
  // What was cut off at the edge of its box can be read while somebody writes there.
  refreshPreview()
  return { focus, follow, accept }
}
