// Leads to a verse by book and chapter, for whoever would rather point than type.

import { t } from '../../../common/i18n.ts'
import { $, actionIcon, button, element } from '../../../common/ui-actions.ts'
import { given } from '../given.ts'
import type { BookChoice } from '../options.ts'
import { joined } from '../section/row-parts.ts'

/**
 * Leads through three levels, book, chapter and verse, inside a details element. The chosen book
 * and chapter are the whole position: `go` sets them and draws again, and the directory answers
 * the choices of that level. Choosing a verse closes the picker and hands a typed reference to
 * `choose`. Nothing is drawn while it is closed, since opening it draws the current level.
 */
export interface ScripturePicker {
  /** Answers whether it was open. */
  close(options?: { focus?: boolean }): boolean
  /** Closed, and at the list of the books again. */
  reset(): void
}

type Testament = BookChoice['testament']

/** `choose` gets the reference of the verse, as it can be typed. */
export function createScripturePicker(choose: (reference: string) => void): ScripturePicker {
  const picker = $<HTMLDetailsElement>('#assistant-scripture-picker')
  const host = $('#assistant-scripture-choices')
  // Kept by `reset`, so the picker opens again at the testament that was looked at last.
  let pickedTestament: Testament = 'new'
  let pickedBook: string | undefined
  let pickedChapter: number | undefined

  // Without arguments it leads to the books, with a book to its chapters, with both to the verses.
  // A chapter that isn't given is cleared, so none is left over from another book.
  function go(book?: string, chapter?: number): void {
    pickedBook = book
    pickedChapter = chapter
    renderScripturePicker(true)
  }

  function testaments(): HTMLElement {
    const group = element('div', 'segmented')
    group.role = 'group'
    group.ariaLabel = t('选择新约或旧约')
    const names: [Testament, string][] = [
      ['old', t('旧约')],
      ['new', t('新约')],
    ]
    for (const [testament, name] of names) {
      const control = button(name, () => {
        pickedTestament = testament
        renderScripturePicker()
        // Drawing again has replaced the pressed button, so the focus goes to its successor. The
        // redraw is not asked to set the focus, which would land on the first book.
        host.querySelector<HTMLElement>('.segmented > [aria-pressed="true"]')?.focus()
      })
      control.ariaPressed = String(testament === pickedTestament)
      group.append(control)
    }
    return group
  }

  const back = (label: string, action: () => void) => actionIcon(button(label, action, 'text'), 'left')

  function renderScripturePicker(focus = false): void {
    const directory = given.scriptureDirectory(pickedBook, pickedChapter)
    const choices = element('div', 'choice-grid')
    choices.role = 'group'
    const add = (label: string, name: string, action: () => void) => {
      const control = button(label, action)
      control.ariaLabel = name
      choices.append(control)
    }

    if (directory.book === undefined) {
      choices.ariaLabel = t('选择书卷')
      for (const { value, label, name, testament } of directory.choices) {
        if (testament === pickedTestament) add(label, name, () => go(value))
      }
      host.replaceChildren(testaments(), choices)
    } else {
      const { book } = directory
      // Fixed for this drawing, so the buttons below act on the level they were drawn for.
      const chapter = pickedChapter
      const place = joined(book, chapter === undefined ? '' : t('{0} 章', [chapter]))
      const way = element('div', 'picker-way')
      way.append(back(t('选择书卷'), () => go()))
      if (chapter !== undefined) way.append(back(t('选择章号'), () => go(pickedBook)))
      way.append(element('strong', '', place))
      choices.ariaLabel = place
      for (const { value, label } of directory.choices) {
        add(label, label, () => {
          // Without a chapter the value is a chapter number and leads one level down. Otherwise it
          // is a verse: chapter 3 and value 16 give the book's name followed by "3:16".
          if (chapter === undefined) go(pickedBook, value)
          else {
            // Closed first, so that `choose` can then put the focus where it wants.
            picker.open = false
            choose(`${book} ${chapter}:${value}`)
          }
        })
      }
      host.replaceChildren(way, choices)
    }
    // Comes after the choices are in the document, as a detached button can't take the focus.
    if (focus) choices.querySelector('button')?.focus()
  }

  picker.addEventListener('toggle', () => {
    // The event also comes on closing, when nothing needs to be drawn.
    if (picker.open) renderScripturePicker()
  })

  return {
    close({ focus = false } = {}) {
      // Read before closing, as it is the answer. It also keeps a call on a closed picker from
      // pulling the focus to the summary.
      const wasOpen = picker.open
      picker.open = false
      if (wasOpen && focus) picker.querySelector('summary')?.focus()
      return wasOpen
    },
    reset() {
      picker.open = false
      pickedBook = pickedChapter = undefined
    },
  }
}
