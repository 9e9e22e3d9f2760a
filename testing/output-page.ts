// Opens the console's side of live output by itself, with two displays and on a clock that the test moves.
import type { Page } from 'playwright-core'
import { afterEach, beforeEach, expect } from 'vitest'
import type { LiveState } from '../common/frames/live-state.ts'
import { openPart, type PartPage } from './browser.ts'
import { consoleMarkup } from './console-page.ts'
import type * as Part from './output-part.ts'
import { setClock } from './page-clock.ts'

declare const part: typeof Part

/** The stage has its size from the style sheets, which the test goes without. */
const styles = `.small-screen > .stage { width: 640px; height: 360px; container-type: size; }
.stage-scroll-viewport { box-sizing: border-box; height: 200px; overflow: auto; }`

/** As the start-up leaves it. */
export async function openOutput(stored?: LiveState): Promise<PartPage> {
  const opened = await openPart('testing/output-part.ts', { html: consoleMarkup(), css: styles })
  opened.page.setDefaultTimeout(10_000)
  await setClock(opened.page)
  await opened.page.evaluate(stored => {
    if (stored) localStorage.setItem('hanxing-live-v1', JSON.stringify(stored))
    part.host.displays = [
      { id: 1, name: '会堂', connected: true },
      { id: 2, name: '讲台', connected: true },
    ]
    part.startOutput()
    // Some of the output's controls lie in it.
    document.querySelector<HTMLDetailsElement>('#console-settings')!.open = true
  }, stored)
  return opened
}

/** Opens it anew for every test of the file, and holds each to a page without errors. */
export function eachOutput(opened: (page: Page) => unknown): void {
  let part: PartPage
  beforeEach(async () => {
    part = await openOutput()
    await opened(part.page)
  })
  afterEach(async () => {
    expect(part.errors).toEqual([])
    await part.close()
  })
}

/** Without the number of its write. */
export const storedLive = (page: Page) =>
  page.evaluate(() => {
    const live = JSON.parse(localStorage.getItem('hanxing-live-v1') ?? 'null')
    if (live) delete live.write
    return live
  })
