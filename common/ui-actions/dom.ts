// The small page helpers that every part of the console uses.

import { keepAction } from './focus.ts'

/** The first element of the console page that matches; a missing one is a fault of the markup. */
export function $<T extends HTMLElement = HTMLElement>(selector: string): T {
  const found = document.querySelector<T>(selector)
  if (!found) throw new Error(`Missing element ${selector}`)
  return found
}

export function element<K extends keyof HTMLElementTagNameMap>(
  tag: K,
  className?: string,
  content?: string,
): HTMLElementTagNameMap[K] {
  const made = document.createElement(tag)
  if (className) made.className = className
  if (content !== undefined) made.textContent = content
  return made
}

export function button(label: string, action: (event: MouseEvent) => void, className?: string): HTMLButtonElement {
  const made = element('button', className, label)
  made.type = 'button'
  made.addEventListener('click', action)
  return made
}

/**
 * For a press that changes something: the second half of a double click counts for nothing, wherever it lands, and
 * whoever goes on clicking goes on. A key is no click.
 */
export const oncePerDoubleClick =
  (action: () => unknown) =>
  ({ detail }: MouseEvent): void => {
    if (detail !== 2) action()
  }

/** Controls that belong together, under a name for those who don't see them side by side. */
export function namedGroup(className: string, name: string, ...content: readonly Node[]): HTMLElement {
  const made = element('div', className)
  made.role = 'group'
  made.ariaLabel = name
  made.append(...content)
  return made
}

/** Makes this the only content of a stage: a text that stood there goes, and its background with it. */
export function fillStage(stage: HTMLElement, ...content: Node[]): void {
  stage.replaceChildren(...content)
  stage.classList.remove('is-black')
  delete stage.dataset.pattern
}

/** Draws a list anew under the reader's eyes: it stays scrolled as it was, and the focus stays on the same action. */
export function replaceRows(list: HTMLElement, rows: readonly HTMLElement[]): void {
  // Asking for the scroll position lays out the page.
  if (!rows.length && !list.hasChildNodes()) {
    list.hidden = true
    return
  }
  const { scrollTop } = list
  keepAction(list, () => {
    list.replaceChildren(...rows)
    list.hidden = !rows.length
    if (scrollTop) list.scrollTop = scrollTop
  })
}

const successMs = 6000
let endOfSuccess: ReturnType<typeof setTimeout> | undefined

/** The console's general message line, under the search box. It covers what is there, so a success goes by itself. */
export function setFeedback(message = '', state: FeedbackState = ''): void {
  clearTimeout(endOfSuccess)
  if (state === 'success') endOfSuccess = setTimeout(setFeedback, successMs)
  const line = $('#search-feedback')
  line.textContent = message
  line.hidden = !message
}

export type FeedbackState = '' | 'working' | 'success' | 'error'

/** Writes a status line together with the state that colours it. */
export function setFeedbackState(line: HTMLElement, text: string, state: FeedbackState = ''): void {
  line.dataset.feedback = state
  line.textContent = text
}

/** A status line that takes room only while it has something to say. */
export function showFeedback(line: HTMLElement, message = '', state: FeedbackState = 'error'): void {
  setFeedbackState(line, message, message ? state : '')
  line.hidden = !message
}
