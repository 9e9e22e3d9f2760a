/*
 * Drives a running program through its console page and one output window, and checks what
 * presentation frames do on both. The setup stores two documents, sends the first and keeps the
 * window that shows it. The tests then send frames from inside the console page, press keys or
 * buttons on either page, and poll the canvas label or the sent frame until the effect arrives.
 * Both pages are shared and the tests run in order, so what one leaves on the screens or open in
 * the console is where the next begins.
 */
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { deckDetailsKey } from '../common/deck-records.ts'
import type { PresentationFrame } from '../common/frames/presentation.ts'
import type * as presentations from '../presentations/pages.ts'
import type { Slide } from '../slides/types.ts'
import { type ConsoleParts, openExposed } from '../testing/console-parts.ts'
import { makePages, storeDocument, storeFile, storeInProgram } from '../testing/documents.ts'
import { makePptx, shape } from '../testing/pptx.ts'
import { type Program, startProgram } from '../testing/program.ts'

declare const parts: ConsoleParts
declare const part: typeof presentations

let program: Program
let operator: Page
let screen: Page
let slides: PresentationFrame
/**
 * Serves both as the stored details record and as the frame that is sent. It has 2 pages, so page
 * 9 is out of range in the check further down.
 */
const scan: PresentationFrame = { kind: 'presentation', deckId: 'scan', title: 'fax.pdf', page: 1, pages: 2 }

const lines: Partial<Slide> = { body: '第一行\n第二行', reveal: true }
/** An answer that appears when somebody presses the question. */
const question: Partial<Slide> = {
  overlays: ['问题', '答案'].map((text, index) => {
    // The id repeats the text, so the animation can name its target and its trigger by it. The
    // boxes span 100 to 600 and 900 to 1400, so a press on the question can't hit the answer.
    return { id: text, kind: 'shape', text, x: 100 + index * 800, y: 600, width: 500, height: 200 }
  }),
  animations: [
    {
      id: 'a',
      target: '答案',
      triggerObject: '问题',
      phase: 'enter',
      effect: 'appear',
      trigger: 'click',
      direction: 'r',
      duration: 0,
      delay: 0,
    },
  ],
}

beforeAll(async () => {
  program = await startProgram({
    exposed: true,
    prepare: folders =>
      storeInProgram(folders, library => {
        // Pages count from 1: page 1 is plain, page 2 has the two lines and page 3 the question.
        // The frame is assigned while the folders are prepared, so no test may read it before the
        // setup has run.
        slides = storeDocument(library, {
          slides: makePages(3, page => [{}, lines, question][page - 1]!),
        })
        const bytes = readFileSync(resolve(import.meta.dirname, '../testing/scans/fax.pdf'))
        library.commit([
          { space: 'presentations', key: 'scan', type: 'put', value: storeFile(library, bytes, 'application/pdf') },
          { space: 'presentations', key: deckDetailsKey('scan'), type: 'put', value: scan },
        ])
      }),
  })
  operator = await openExposed(program)
  expect(await send(slides)).toBe('confirmed')
  screen = (await program.outputs(1))[0]!
})
afterAll(() => program.close())

/**
 * Runs inside the console page. A delivery that falls short gives back its message, so a failed
 * expectation shows the reason.
 */
const send = (state: PresentationFrame) =>
  operator.evaluate(async state => {
    const { confirmed, expected, message } = await parts.screens.send(state)
    return confirmed === expected ? 'confirmed' : message
  }, state)

/**
 * The label tells what the window has drawn, `live` what the console sent last; the two may differ
 * for a moment, which is why most tests poll.
 */
const shown = () => screen.locator('#output canvas').first().getAttribute('aria-label')
const live = () => operator.evaluate(() => parts.outputState.sent as PresentationFrame)

test('a click on a screen shows the next line, and then the next page', async () => {
  expect(await send({ ...slides, page: 2 })).toBe('confirmed')
  expect(await shown()).toBe('活水的江河 · 第 2 页')
  await screen.click('#output canvas')
  await expect.poll(live).toMatchObject({ page: 2, step: 2 })
  // A window that does not show the live frame yet can't drive it.
  await expect.poll(() => operator.evaluate(() => parts.outputState.projectorReceipts.size)).toBe(1)
  // The click stands inside the poll: one that comes too early has no effect and must be made
  // again.
  await expect
    .poll(async () => {
      await screen.click('#output canvas')
      return (await live()).page
    })
    .toBe(3)
  await expect.poll(shown).toBe('活水的江河 · 第 3 页')
})

test('a clicker’s key that is held is one step', async () => {
  expect(await send(slides)).toBe('confirmed')
  await screen.keyboard.down('PageDown')
  await expect.poll(shown).toBe('活水的江河 · 第 2 页')
  // Only then another step could follow.
  await expect.poll(() => operator.evaluate(() => parts.outputState.projectorReceipts.size)).toBe(1)
  // The system repeats the key.
  await screen.keyboard.down('PageDown')
  // Page 2 has a second line, so a repeat that counted would have moved on within that page, and
  // one step back would not reach page 1.
  await screen.keyboard.up('PageDown')
  await screen.keyboard.press('PageUp')
  await expect.poll(live).toMatchObject({ page: 1 })
})

test('what a press on a screen brings up stands in the preview, too', async () => {
  const page = { ...slides, page: 3 }
  expect(await send(page)).toBe('confirmed')
  // The console has to have the same page selected, or its preview would have nothing to take the
  // press over to.
  await operator.evaluate(page => parts.consoleState.presentation.select(page), page)
  await screen.getByRole('button', { name: '问题' }).click()
  await expect
    .poll(() => operator.evaluate(() => parts.consoleState.presentation.current()?.activeAnimationTriggers))
    .toEqual(['问题'])
})

test('a document that is kept as a PDF is drawn and checked', async () => {
  expect(await send(scan)).toBe('confirmed')
  // Reads the red value of each pixel, every fourth byte. An empty canvas would give a share of 1
  // and a white page 0, while the expected 0.5 allows less than 0.05 either way.
  const darkShare = await screen.evaluate(() => {
    const canvas = document.querySelector<HTMLCanvasElement>('#output canvas')!
    const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height)
    const dark = data.filter((value, index) => index % 4 === 0 && value < 128).length
    return { dark: dark / (data.length / 4), longerSide: Math.max(canvas.width, canvas.height) }
  })
  expect(darkShare).toEqual({ dark: expect.closeTo(0.5, 1), longerSide: 1920 })
  // Passed as text, so that the browser resolves the path and not the test's own module loader.
  await operator.evaluate("import('/presentations.js').then(part => { window.part = part })")
  const check = (page: number) =>
    operator.evaluate(
      page =>
        part.checkPresentation('scan', page, new AbortController().signal).then(
          () => 'fine',
          ({ message }: Error) => message,
        ),
      page,
    )
  expect([await check(1), await check(9)]).toEqual(['fine', '该页已移除，请重新选择。'])
})

test('a file of another program is on the screen once its play order is chosen', async () => {
  await operator.click('#mode-presentation')
  // With an empty type, only the name and the contents tell what the file is.
  const buffer = Buffer.from(await makePptx({ slides: [shape('own', { text: '活水' })] }))
  const file = { name: '主日.pptx', mimeType: '', buffer }
  await operator.setInputFiles('[data-upload-for="presentation-file"] input', file)
  const booth = operator.locator('#presentation-booth')
  await booth.getByText(file.name).waitFor()
  // Another document is on the screens, whose order would be left without a question.
  await booth.locator('#booth-document-switch:enabled').click()
  await booth.locator('#booth-document-switch').waitFor({ state: 'hidden' })
  await booth.locator('button:has-text("上屏第 1 页"):enabled').click()
  await expect.poll(shown).toBe('主日.pptx · 第 1 页')
})

describe('quick use', () => {
  beforeAll(async () => {
    await operator.click('#mode-presentation')
    // The booth is open only if an earlier test left a document in it; `isVisible` answers at once
    // and doesn't wait.
    if (await operator.isVisible('#booth-exit')) await operator.click('#booth-exit')
    await operator.click('#presentation-quick-use')
  })

  test('a page with lines is on the screens at once, and whole', async () => {
    await operator.fill('#slide-title', '欢迎')
    await operator.fill('#slide-body', '一\n二\n三')
    await operator.dispatchEvent('#slide-reveal', 'click')
    await operator.click('#slide-quick-project')
    await operator.getByText('当前页已上屏。').waitFor()
    // Three lines make step 3 the last one, so nothing is held back.
    expect(await live()).toMatchObject({ quickUse: true, title: '欢迎', step: 3 })
  })

  test('a page is the next item of the service, and the way back leads to the workbench', async () => {
    await operator.click('#slide-quick-next')
    await operator.getByText('当前页已设为下一项。').waitFor()
    await operator.click('#slide-quick-return')
    const workbench = operator.locator('#live-assistant')
    await workbench.getByText('欢迎').first().waitFor()
    expect(await workbench.evaluate(assistant => assistant.contains(document.activeElement))).toBe(true)
  })
})

test('the buttons of the documents stand in their places before the editor is there, and a press waits for it', async () => {
  // Holds the editor's script back until the places are measured and the button is pressed.
  const arrival = Promise.withResolvers<void>()
  await operator.route('**/slide-editor.js', async route => {
    await arrival.promise
    await route.continue()
  })
  await operator.reload()
  await operator.click('#booth-exit')
  const places = () =>
    operator
      .locator(':is(.presentation-primary-actions, #presentation-document-actions) > button')
      .evaluateAll(buttons => buttons.map(button => button.getBoundingClientRect().left))
  const early = await places()
  await operator.click('#presentation-create')
  arrival.resolve()
  // This button can be pressed only once the editor has opened, which shows that the early press
  // was kept.
  await operator.click('#slide-templates-back')
  expect(await places()).toEqual(early)
})
