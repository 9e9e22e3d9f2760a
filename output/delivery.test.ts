import { afterAll, afterEach, expect, test } from 'vitest'
import { closeBrowser, openPart, type PartPage } from '../testing/browser.ts'
import { outputMarkup, outputStyles } from '../testing/output-markup.ts'
import type * as Part from '../testing/output-part.ts'

declare const part: typeof Part

let opened: PartPage | undefined

afterEach(async () => {
  expect(opened?.errors).toEqual([])
  await opened?.close()
  opened = undefined
})
afterAll(closeBrowser)

/** The console's output with two displays, as the start-up leaves it. */
async function openOutput() {
  opened = await openPart('testing/output-part.ts', { html: outputMarkup, css: outputStyles })
  await opened.page.evaluate(() => {
    part.host.displays = [
      { id: 1, name: '会堂', connected: true },
      { id: 2, name: '讲台', connected: true },
    ]
    part.readOutputState()
    part.wirePreviewControls()
    part.listenToOutputs()
    part.followScreens()
    part.startOutputTimers()
  })
  return opened.page
}

test('smoke', async () => {
  const page = await openOutput()
  const result = await page.evaluate(async () => {
    const r = await part.operations.sendFrame({ kind: 'quick-page', title: 'a', text: 'b' })
    return [r, part.shell.sceneActive, part.host.asked]
  })
  console.log(JSON.stringify(result))
})
