// One window with the slide editor for all tests of a file, and what many of them do there.
import type { Page } from 'playwright-core'
import { afterEach, beforeAll, beforeEach, expect } from 'vitest'
import type { PresentationDocument, Slide } from '../slides/types.ts'
import type { PartPage } from './browser.ts'
import { type EditorPageOptions, type EditorParts, openEditor } from './editor-page.ts'

declare const part: EditorParts

export let page: Page

/**
 * Opens it before the first test, and anew after one that has failed. Each test finds the window as it was, but for the
 * document of the one before, and none may leave an error in it.
 */
export function shareEditor(options: EditorPageOptions = {}): void {
  let opened: PartPage
  let size: ReturnType<Page['viewportSize']>
  async function open(): Promise<void> {
    opened = await openEditor({ pages: [], ...options })
    page = opened.page
    size = page.viewportSize()
  }
  beforeAll(open)
  beforeEach(async () => {
    if (page.isClosed()) await open()
    await page.unrouteAll()
    if (page.viewportSize()!.width !== size!.width || page.viewportSize()!.height !== size!.height) {
      await page.setViewportSize(size!)
    }
    await page.evaluate(() => part.tidy())
  })
  afterEach(async ({ task }) => {
    if (task.result?.state === 'fail') await opened.close()
    expect(opened.errors).toEqual([])
  })
}

/** For tests that begin without a document. */
export const closeEditor = (): Promise<void> => page.evaluate(() => part.closeEditor())

/** Opens pages with these fields in a new document. */
export const openPages = (pages: Partial<Slide>[], document: Partial<PresentationDocument> = {}): Promise<void> =>
  page.evaluate(([pages, document]) => part.edit(pages, document), [pages as object[], document as object] as const)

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
