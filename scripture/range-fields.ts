// The fields above a chapter: chapter, first and last verse, each with its list of numbers, and the steps
// that move the end by one verse.

import type { Book, Verse } from '../common/frames/scripture.ts'
import { languageTraits, t } from '../common/i18n.ts'
import { drawNow } from '../common/signals.ts'
import { $, anchorCommandPopover, button, element, moveInGrid, namedGroup } from '../common/ui-actions.ts'
import { choose, openBook } from './panel.ts'
import { panelState, type ReadingField } from './panel-state.ts'
import { bookById, verseLabel } from './scripture.ts'

interface NumberOption {
  /** Chapter, or position in the edition's verse list. */
  value: number
  number: string
  label: string
}

interface Field {
  id: ReadingField
  label: string
  options(): readonly NumberOption[]
  chosen(): number
  choose(value: number): void
}

/**
 * Keyed by the book object itself, so a list is built once per book and can be collected together
 * with it.
 */
const chapterOptions = new WeakMap<Book, NumberOption[]>()
const verseOptions = new WeakMap<Verse[], NumberOption[]>()

function chaptersOf(book: Book): NumberOption[] {
  let options = chapterOptions.get(book)
  if (!options) {
    options = [...book.chapters.keys()].map(chapter => ({
      value: chapter,
      number: String(chapter),
      label: t('{0} 章', [chapter]),
    }))
    chapterOptions.set(book, options)
  }
  return options
}

/**
 * The value is the verse's index in the whole edition, not its number in the chapter. A row that
 * carries verses 20 and 21 is a single option, shown as 20–21.
 */
function versesOf(verses: Verse[]): NumberOption[] {
  let options = verseOptions.get(verses)
  if (!options) {
    options = verses.map(verse => {
      const number = verseLabel(verse)
      return { value: verse.index, number, label: t('{0} 节', [number]) }
    })
    verseOptions.set(verses, options)
  }
  return options
}

const currentBook = () => bookById.get(panelState.currentBook)!
const chapterVerses = (chapter: number) => currentBook().chapters.get(chapter) ?? []

/** The verses of the end's own chapter, which is named where another one is on view. */
function endOptions(): readonly NumberOption[] {
  // The end may lie in another chapter than the one on view. With 3:36–4:2 selected and chapter 3
  // shown, the options are the verses of chapter 4, written 4:1, 4:2 and so on, so that they can't
  // be taken for verses of chapter 3.
  const { chapter } = panelState.selection!.end
  const options = versesOf(chapterVerses(chapter))
  if (chapter === panelState.chapter) return options
  return options.map(({ value, number }) => {
    const place = `${chapter}:${number}`
    return { value, number: place, label: place }
  })
}

const fields: readonly Field[] = [
  {
    id: 'chapter-select',
    label: '章节',
    options: () => chaptersOf(currentBook()),
    chosen: () => panelState.chapter,
    choose: chapter => openBook(currentBook(), chapter, 'start-select'),
  },
  {
    id: 'start-select',
    label: '起始节',
    options: () => versesOf(chapterVerses(panelState.chapter)),
    chosen: () => panelState.selection!.start.index,
    choose(index) {
      // The option's value is used directly as a position in the flat verse list, so `verse.index`
      // must equal the verse's place in `panelState.verses`.
      const start = panelState.verses[index]!
      const { end } = panelState.selection!
      // A start beyond the end would turn the range round, so the end follows it. With 5 to 8
      // selected, start 6 gives 6 to 8, but start 10 gives 10 to 10.
      choose(start, end.index < index ? start : end, { scroll: true })
    },
  },
  {
    id: 'end-select',
    label: '结束节',
    options: endOptions,
    chosen: () => panelState.selection!.end.index,
    choose(index) {
      const end = panelState.verses[index]!
      const { start } = panelState.selection!
      // Mirror of the start field: with 5 to 8 selected, end 3 gives 3 to 3, while end 6 gives 5
      // to 6.
      choose(index < start.index ? end : start, end)
    },
  },
]

interface NumberPicker {
  element: HTMLElement
  refresh(): void
  open(): void
}

/** A button with the chosen number; pressed, it shows all of them. */
function createPicker(field: Field): NumberPicker {
  const label = t(field.label)
  const trigger = button('', () => {}, 'pick')
  trigger.id = field.id
  const panel = namedGroup('number-picker', t('选择{0}', [label]))
  const place = element('div', 'field')
  place.append(element('span', '', label), trigger, panel)
  // Over the chapter rather than over the preview.
  anchorCommandPopover(trigger, panel, { align: field.id === 'chapter-select' ? 'start' : 'end' })
  // Read afresh for each key press, because the buttons are replaced whenever the list opens.
  const numbers = () => [...panel.querySelectorAll('button')]

  function optionButton({ value, number, label }: NumberOption): HTMLButtonElement {
    const option = button(number, () => {
      // Hiding fires `beforetoggle` at once, which clears this field as the active one. Were it
      // still active after the choice, the next `refresh` would ask for its list again.
      panel.hidePopover()
      field.choose(value)
      drawNow()
      // A chapter opens the list of its verses.
      $(`#${panelState.activeReadingField ?? field.id}`).focus({ preventScroll: true })
    })
    option.title = option.ariaLabel = label
    option.ariaPressed = String(value === field.chosen())
    return option
  }

  // This event comes before the panel shows, so the numbers and the pressed mark are built from
  // the current selection at each opening. On closing, the active field is cleared only if it is
  // still this one; otherwise a list that has been asked for meanwhile would lose its request.
  panel.addEventListener('beforetoggle', ({ newState }) => {
    if (newState === 'open') {
      panelState.activeReadingField = field.id
      panel.replaceChildren(...field.options().map(optionButton))
    } else if (panelState.activeReadingField === field.id) {
      panelState.activeReadingField = undefined
    }
  })
  // Scrolling waits for `toggle`, which comes after the panel is shown: a hidden panel has no
  // layout to scroll in.
  panel.addEventListener('toggle', ({ newState }) => {
    if (newState === 'open') panel.querySelector('[aria-pressed="true"]')?.scrollIntoView({ block: 'nearest' })
  })
  panel.addEventListener('keydown', event => {
    // Keys other than Escape move between the numbers. Escape is handled here in full and stopped,
    // so that handlers on outer elements don't act on the same key press, and focus returns to the
    // button.
    if (event.key !== 'Escape') return moveInGrid(event, numbers())
    event.preventDefault()
    event.stopPropagation()
    panel.hidePopover()
    trigger.focus({ preventScroll: true })
  })
  trigger.addEventListener('keydown', event => {
    // With the list open, the down arrow leads from the button to the chosen number. With the list
    // closed, the key is left to others.
    if (event.key !== 'ArrowDown' || !panel.matches(':popover-open')) return
    event.preventDefault()
    event.stopPropagation()
    panel.querySelector<HTMLElement>('[aria-pressed="true"]')?.focus()
  })

  return {
    element: place,
    refresh() {
      // When the chosen value is not among the options, the button shows an empty text instead of
      // failing.
      const chosen = field.options().find(({ value }) => value === field.chosen())
      // Chinese says 3 章; elsewhere the word above the number is enough.
      trigger.textContent = (languageTraits().readsChinese ? chosen?.label : chosen?.number) ?? ''
      trigger.ariaLabel = t('{0}，{1}', [label, chosen?.label ?? ''])
    },
    open() {
      // `refresh` may call this again while the field stays active. Leaving early keeps the focus
      // on the number that the user has reached in the open list.
      if (panel.matches(':popover-open')) return
      trigger.focus({ preventScroll: true })
      panel.showPopover({ source: trigger })
    },
  }
}

/**
 * The end moves along the flat list, so it may pass into the next chapter, but not into another
 * book or before the start. With start and end both at index 5, a step of -1 gives nothing. Past
 * either end of the list there is no verse, which also gives nothing.
 */
function endAfter(step: 1 | -1): Verse | undefined {
  const { start, end } = panelState.selection!
  const next = panelState.verses[end.index + step]
  return next && next.id === start.id && next.index >= start.index ? next : undefined
}

function stepButton(step: 1 | -1, caption: string, label: string): HTMLButtonElement {
  const move = button(caption, () => {
    // Worked out at the press rather than when the button is built, since the selection changes in
    // between.
    const end = endAfter(step)
    if (end) choose(panelState.selection!.start, end)
    drawNow()
    // The step just made may have been the last one possible. A disabled button can't keep the
    // keyboard focus, so it goes to the end field.
    if (move.disabled) $('#end-select').focus({ preventScroll: true })
  })
  move.ariaLabel = move.title = label
  return move
}

export interface ReadingFields {
  elements: HTMLElement[]
  /** Shows the selection, and the numbers that the panel's state asks for. */
  refresh(): void
}

export function createReadingFields(): ReadingFields {
  const pickers = new Map(fields.map(field => [field.id, createPicker(field)]))
  const back = stepButton(-1, '−1', t('结束节减一'))
  const forward = stepButton(1, '+1', t('结束节加一'))
  const steps = namedGroup('joined divided', t('微调结束节'), back, forward)
  return {
    elements: [...[...pickers.values()].map(picker => picker.element), steps],
    refresh() {
      for (const picker of pickers.values()) picker.refresh()
      // The buttons use the same test as the step itself, so one is enabled exactly when pressing
      // it would move the end.
      back.disabled = !endAfter(-1)
      forward.disabled = !endAfter(1)
      // Comes last, so that a list opens on fields that already show the current selection. The
      // active field is how other code asks for a list: it sets the id, and the next refresh opens
      // it.
      if (panelState.activeReadingField) pickers.get(panelState.activeReadingField)?.open()
    },
  }
}
