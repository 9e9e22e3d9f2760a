// Leads to a verse by its book, chapter and number, for whoever would rather point than type.

import { t } from '../i18n.ts'
import { button, element, namedGroup } from './dom.ts'
import { actionIcon } from './icon-marks.ts'

export type Testament = 'old' | 'new'

interface VerseChoice<Value> {
  value: Value
  label: string
  /** In full, where the label is short. */
  name?: string
}

/** The books; with the id of a book its chapters, and with a chapter of it the verses. */
export type VerseDirectory = (
  book?: string,
  chapter?: number,
) =>
  | { book?: undefined; choices: readonly (VerseChoice<string> & { testament: Testament })[] }
  | { book: string; choices: readonly VerseChoice<number>[] }

interface PickedVerse {
  id: string
  /** The book's name. */
  book: string
  chapter: number
  verse: number
  /** As the edition counts it, which may have joined it with others. */
  label: string
}

export interface VersePicker {
  /** Closed, and at the list of the books again. */
  reset(): void
}

export const testaments = (): readonly (readonly [id: Testament, name: string])[] => [
  ['old', t('旧约')],
  ['new', t('新约')],
]

/** Fills the host whenever the element that holds it is opened. */
export function createVersePicker(
  picker: HTMLDetailsElement,
  host: HTMLElement,
  directory: VerseDirectory,
  choose: (picked: PickedVerse) => void,
): VersePicker {
  let testament: Testament = 'new'
  let id: string | undefined
  let chapter: number | undefined
  host.classList.add('verse-picker')

  function go(nextBook?: string, nextChapter?: number): void {
    id = nextBook
    chapter = nextChapter
    draw()
    host.querySelector<HTMLElement>('.choice-grid > button')?.focus()
  }

  function choiceButton({ label, name = label }: VerseChoice<unknown>, action: () => void): HTMLButtonElement {
    const made = button(label, action)
    made.ariaLabel = name
    if (name !== label) made.title = name
    return made
  }

  function testamentSwitch(): HTMLElement {
    const buttons = testaments().map(([each, name]) => {
      const made = button(name, () => {
        testament = each
        draw()
        host.querySelector<HTMLElement>('.segmented > [aria-pressed="true"]')?.focus()
      })
      made.ariaPressed = String(each === testament)
      return made
    })
    return namedGroup('segmented', t('选择新约或旧约'), ...buttons)
  }

  /** The place that was reached, and the steps back from it. */
  function way(place: string): HTMLElement {
    const back = (label: string, action: () => void) => actionIcon(button(label, action, 'text'), 'left')
    const made = element('div', 'picker-way')
    made.append(back(t('选择书卷'), () => go()))
    if (chapter !== undefined) made.append(back(t('选择章号'), () => go(id)))
    made.append(element('strong', '', place))
    return made
  }

  function draw(): void {
    const { book, choices } = directory(id, chapter)
    if (book === undefined) {
      const books = choices.filter(each => each.testament === testament)
      const buttons = books.map(each => choiceButton(each, () => go(each.value)))
      host.replaceChildren(testamentSwitch(), namedGroup('choice-grid', t('选择书卷'), ...buttons))
      return
    }
    const reached = chapter
    const place = reached === undefined ? book : `${book} · ${t('{0} 章', [reached])}`
    const buttons = choices.map(each =>
      choiceButton(each, () => {
        if (reached === undefined) return go(id, each.value)
        picker.open = false
        choose({ id: id!, book, chapter: reached, verse: each.value, label: each.label })
      }),
    )
    host.replaceChildren(way(place), namedGroup('choice-grid', place, ...buttons))
  }

  picker.addEventListener('toggle', () => {
    if (picker.open) draw()
  })
  return {
    reset() {
      picker.open = false
      id = chapter = undefined
    },
  }
}
