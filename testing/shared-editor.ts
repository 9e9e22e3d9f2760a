// One window with the slide editor for all tests of a file, and what many of them do there.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect } from 'vitest'
import { type EditorPageOptions, type EditorParts, openEditor } from './editor-page.ts'

declare const part: EditorParts

export let page: Page

/** Opens it before the first test. No test may leave an error in it. */
export function shareEditor(options: EditorPageOptions = {}): void {
  let errors: string[] = []
  beforeAll(async () => {
    const opened = await openEditor({ pages: [], ...options })
    page = opened.page
    errors = opened.errors
  })
  afterAll(() => expect(errors).toEqual([]))
}

/** Opens a stored document: `a1 a2 b1` are two pages in group a and one in group b. */
export const openStored = (
  titles: string,
  groups = [...new Set(titles.split(' ').map(([id]) => id!))],
): Promise<void> =>
  page.evaluate(
    ({ titles, groups }) => {
      const slides = titles.map(title => ({ ...part.newSlide(), title, groupId: title[0]!, flowPageId: title }))
      const document = { title: '活水的江河', deckId: 'deck', revision: 'first', slides }
      part.openDocument({ ...document, groups: groups.map(id => ({ id, name: id })) })
    },
    { titles: titles.split(' '), groups },
  )

/** The titles of all pages, in their order. */
export const order = (): Promise<string> =>
  page.evaluate(() => part.session.model!.slides.map(({ title }) => title).join(' '))

/** Presses the button of exactly this name. */
export const press = (name: string): Promise<void> => page.getByRole('button', { name, exact: true }).click()
