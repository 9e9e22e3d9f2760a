// A window of the console on a given library, with its document library alone: see `document-library-part.ts`.
import { existsSync, readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import type { Page } from 'playwright-core'
import type { LibraryHandle } from '../common/storage-types.ts'
import { openPart } from './browser.ts'
import { consoleMarkup } from './console-page.ts'
import { pageStyles } from './page-styles.ts'
import { servePdfRenderer } from './pdf-renderer.ts'

const root = resolve(import.meta.dirname, '..')

/** The list is loaded. Closing fails when the page had an error. */
export async function openDocumentLibrary(library: LibraryHandle): Promise<{ page: Page; close(): Promise<void> }> {
  const { page, errors, close } = await openPart('testing/document-library-part.ts', {
    html: consoleMarkup(),
    css: pageStyles,
    handle(request) {
      const { pathname } = new URL(request.url)
      if (pathname.startsWith('/storage')) return library.handle(request)
      const file = resolve(root, pathname.slice(1))
      if (pathname.startsWith('/assets/') && existsSync(file)) return new Response(readFileSync(file))
      return servePdfRenderer(request)
    },
  })
  return {
    page,
    async close() {
      await close()
      if (errors.length) throw new Error(errors.join('\n'))
    },
  }
}
