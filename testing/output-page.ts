// Opens the console's side of live output by itself, with two displays and on a clock that the test moves.
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeEach, expect } from 'vitest'
import type { LiveState } from '../common/frames/live-state.ts'
import { closeBrowser, openPart, type PartPage } from './browser.ts'
import type * as Part from './output-part.ts'

declare const part: typeof Part

const fragment = (name: string) => readFileSync(resolve(import.meta.dirname, '../pages/index', name), 'utf8')

const markup = `
<p id="search-feedback" hidden></p><span id="selection-count"></span><small id="console-version"></small>
<button id="projection-settings-button" hidden>投屏设置</button>
${fragment('output-status.html')}
<section id="console-projection">${fragment('preview.html')}</section>
${fragment('output-dialogs.html')}`

/** The stage has its size from the style sheets, which the test goes without. */
const styles = `.small-screen > .stage { width: 640px; height: 360px; container-type: size; }
.stage-scroll-viewport { height: 200px; overflow: auto; }`

/** As the start-up leaves it. */
export async function openOutput(stored?: LiveState): Promise<PartPage> {
  const opened = await openPart('testing/output-part.ts', { html: markup, css: styles })
  opened.page.setDefaultTimeout(10_000)
  await opened.page.clock.install()
  await opened.page.evaluate(stored => {
    if (stored) localStorage.setItem('hanxing-live-v1', JSON.stringify(stored))
    part.host.displays = [
      { id: 1, name: '会堂', connected: true },
      { id: 2, name: '讲台', connected: true },
    ]
    part.readOutputState()
    part.wirePreviewControls()
    part.listenToOutputs()
    part.followScreens()
    part.startOutputTimers()
    part.startOperatorMonitor()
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
  afterAll(closeBrowser)
}

/** Messages between windows travel in real time, so the clock moves in steps. */
export async function passTime(page: Page, milliseconds: number): Promise<void> {
  const step = milliseconds > 1000 ? 500 : 100
  for (let passed = 0; passed < milliseconds; passed += step) await page.clock.runFor(step)
}

export const storedLive = (page: Page) =>
  page.evaluate(() => JSON.parse(localStorage.getItem('hanxing-live-v1') ?? 'null'))
