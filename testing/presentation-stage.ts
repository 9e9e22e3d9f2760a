// A stage in the real browser on which a test shows pages of a stored document.
import type { Page } from 'playwright-core'
import type { PresentationFrame } from '../common/frames/presentation.ts'
import { isAssetReference, type LibraryHandle } from '../common/storage-types.ts'
import type { PresentationRenderOptions } from '../presentations/pages.ts'
import { openPart } from './browser.ts'
import { createTestLibrary } from './library.ts'
import { pageStyles } from './page-styles.ts'
import type * as Part from './presentation-part.ts'

declare const part: typeof Part

/** Options that a test can hand over; of the callbacks the page's global `calls` notes each call. */
export interface StageOptions extends Pick<PresentationRenderOptions, 'preview' | 'onAir' | 'localPlayback'> {
  listens?: boolean
}

export interface TestStage {
  page: Page
  library: LibraryHandle
  errors: string[]
  /** Draws the state; answers what the renderer does. */
  render(state: PresentationFrame | undefined, options?: StageOptions): Promise<boolean>
  /** The same, without waiting for it. */
  begin(state: PresentationFrame | undefined, options?: StageOptions): Promise<void>
  /** Library requests of this kind, as `presentation-page`, or for this file wait until the answer is called. */
  hold(request: string | Blob): () => void
  /** Files that nothing shows any more are read again. */
  forgetFiles(): Promise<void>
  /** Kinds of the requests since the last look, and ids of files. */
  requests(): string[]
  calls(): Promise<unknown[]>
  close(): Promise<void>
}

function draw([state, { listens, ...options }]: readonly [PresentationFrame | undefined, StageOptions]) {
  const { calls } = window as unknown as { calls: unknown[] }
  const note =
    (name: string) =>
    ({ page, step }: PresentationFrame, detail?: unknown) =>
      void calls.push([name, page, step ?? 1, detail])
  const names = ['navigate', 'activateTrigger', 'activateMedia', 'command'] as const
  const callbacks = listens ? Object.fromEntries(names.map(name => [name, note(name)])) : {}
  return part.renderPresentation(document.querySelector<HTMLElement>('#stage')!, state, { ...options, ...callbacks })
}

export async function openStage(store: (library: LibraryHandle) => void): Promise<TestStage> {
  const { library, remove } = createTestLibrary()
  store(library)
  let seen: string[] = []
  const gates = new Map<string, Promise<void>>()
  const opened = await openPart('testing/presentation-part.ts', {
    init: 'window.calls = []',
    html: '<div id="stage" class="stage" style="width: 800px; height: 450px"></div>',
    isPainted: true,
    css: pageStyles,
    async handle(request) {
      const { pathname, searchParams } = new URL(request.url)
      if (!pathname.startsWith('/storage')) return undefined
      const kind = searchParams.get('id') ?? (await request.clone().json()).action
      seen.push(kind)
      await gates.get(kind)
      return library.handle(request)
    },
  })
  const { page, errors } = opened
  return {
    page,
    library,
    errors,
    render: (state, options = {}) => page.evaluate(draw, [state, options] as const),
    begin: (state, options = {}) => page.evaluate(`void (${draw})(${JSON.stringify([state, options])})`),
    hold(request) {
      const kind = isAssetReference(request) ? request.$asset : String(request)
      const { promise, resolve } = Promise.withResolvers<void>()
      gates.set(kind, promise)
      return () => {
        gates.delete(kind)
        resolve()
      }
    },
    async forgetFiles() {
      const session = await page.context().newCDPSession(page)
      await session.send('HeapProfiler.collectGarbage')
      await session.detach()
    },
    requests() {
      const kinds = seen
      seen = []
      return kinds
    },
    calls: () => page.evaluate(() => (window as unknown as { calls: unknown[] }).calls.splice(0)),
    async close() {
      await opened.close()
      remove()
    },
  }
}
