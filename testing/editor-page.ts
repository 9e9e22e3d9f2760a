// A window of the console with the slide editor alone, open on a document: see `editor-part.ts`, whose exports are the
// page's global `part`.
import { existsSync, readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import type { Slide } from '../slides/types.ts'
import { openPart, type PartOptions, type PartPage } from './browser.ts'
import { consoleMarkup } from './console-page.ts'
import { pageStyles } from './page-styles.ts'

const root = resolve(import.meta.dirname, '..')

export type EditorParts = typeof import('./editor-part.ts')

export interface EditorPageOptions extends Pick<PartOptions, 'width' | 'height' | 'init' | 'handle'> {
  /** Fields of the pages to open with; none opens no document. Files can only be added in the page, with `part.edit`. */
  pages?: Partial<Slide>[]
  appearance?: 'light' | 'dark'
}

/** Answers for the program's own pictures, and whatever the test answers for. */
export async function openEditor({
  pages = [{ title: '人若渴了', body: '渴，是一份邀请' }],
  appearance = 'light',
  init = '',
  handle,
  ...options
}: EditorPageOptions = {}): Promise<PartPage> {
  const part = await openPart('testing/editor-part.ts', {
    html: consoleMarkup(),
    css: pageStyles,
    init: `${init}
      document.addEventListener('DOMContentLoaded', () => {
        document.documentElement.dataset.appearance = '${appearance}'
      })`,
    handle(request) {
      const { pathname } = new URL(request.url)
      const file = resolve(root, pathname.slice(1))
      if (pathname.startsWith('/assets/') && existsSync(file)) return new Response(readFileSync(file))
      return handle?.(request)
    },
    ...options,
  })
  if (pages.length) {
    const given = JSON.stringify(pages)
    await part.page.evaluate(given => (Reflect.get(window, 'part') as EditorParts).edit(JSON.parse(given)), given)
  }
  return part
}
