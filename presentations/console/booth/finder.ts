// Finds a page of the open document by its number or by words of its title.

import { t } from '../../../common/i18n.ts'
import { $, writeHidden } from '../../../common/ui-actions.ts'
import { findPage } from './outline.ts'

/**
 * Turns what is typed into a page number through `findPage` and hands it to `found`, or says in
 * the status line why there is none. Typing and emptying both take back the last message.
 */
interface FinderOptions {
  titles(): readonly string[]
  /** 0 without a document. */
  pages(): number
  found(page: number): void
}

/** Answers how to empty it. */
export function setupFinder({ titles, pages, found }: FinderOptions): () => void {
  const field = $<HTMLInputElement>('#booth-page-query')
  const clear = $('#booth-clear-query')
  const status = $('#booth-page-find-status')

  function say(text: string): void {
    status.textContent = text
    // The message and the invalid mark go together; null removes the attribute.
    field.ariaInvalid = text ? 'true' : null
  }

  function empty(): void {
    field.value = ''
    writeHidden(clear, true)
    say('')
  }

  field.addEventListener('input', () => {
    writeHidden(clear, !field.value)
    say('')
  })
  clear.addEventListener('click', () => {
    empty()
    field.focus()
  })
  $('#booth-page-finder').addEventListener('submit', event => {
    event.preventDefault()
    if (!pages()) return
    // Comes before the search, so that a failed one leaves the cursor in the field while a hit can
    // move the focus on.
    field.focus()
    if (!field.value.trim()) return say(t('请输入页码或标题。'))
    const page = findPage(field.value, titles(), pages())
    if (page) found(page)
    else say(t('找不到页面。可输入 1–{0} 的页码或标题。', [pages()]))
  })
  return empty
}
