// The panel in the real console page; the test answers in place of the host.
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import type { PartPage } from '../testing/browser.ts'
import type * as consoleEntry from '../testing/console-entry.ts'
import { openConsole } from '../testing/console-page.ts'

declare const part: typeof consoleEntry
declare const orders: unknown[][]
declare const answer: (value: unknown) => void
declare const refuse: (message: string) => void

let opened: PartPage
let page: Page

beforeAll(async () => {
  opened = await openConsole({
    preferences: { 'hanxing-console-mode-v1': '"presentation"' },
    init: `
      window.orders = []
      const ask = (...order) => new Promise((resolve, reject) => {
        orders.push(order)
        window.answer = resolve
        window.refuse = text => reject(new Error("Error invoking remote method 'presentation:control': Error: " + text))
      })
      window.presentationControl = { native: true, pick: () => ask('pick'), command: ask }`,
  })
  page = opened.page
  page.setDefaultTimeout(10_000)
})

const panel = () => page.locator('#native-presentation')
const enabled = () => panel().locator('button:enabled').allTextContents()
const texts = () => panel().locator('#native-name, #native-feedback').allTextContents()
const ask = (name: string) => panel().getByRole('button', { name }).click()
const lastOrder = () => page.evaluate(() => orders.at(-1))
const reply = (value: unknown) => page.evaluate(value => answer(value), value)
const running = ['选择文件', '开始放映', '结束放映', '上一页', '下一页', '跳页']
const chosen = ['选择文件', '开始放映']

test('the panel leads through a show, and each command has its turn', async () => {
  await expect.poll(enabled).toEqual(['选择文件'])
  await ask('选择文件')
  expect(await enabled()).toEqual([])
  await reply('讲道.pptx')
  await expect.poll(enabled).toEqual(chosen)
  expect(await texts()).toEqual(['讲道.pptx', ''])

  const field = panel().getByLabel('页码')
  await field.fill('3')
  await ask('开始放映')
  expect(await lastOrder()).toEqual(['start', 3])
  await reply(3)
  await expect.poll(enabled).toEqual(running)
  expect(await texts()).toEqual(['讲道.pptx', '原生放映 · 第 3 页'])

  const next = panel().getByRole('button', { name: '下一页' })
  await next.press('Enter')
  await reply(4)
  await expect.poll(() => next.evaluate(button => button === document.activeElement)).toBe(true)
  expect(await field.inputValue()).toBe('4')

  // An empty page stops a jump before anything is sent, and nothing else.
  await field.fill('')
  await field.press('Enter')
  expect(await lastOrder()).toEqual(['next', 3])
  await ask('上一页')
  expect(await lastOrder()).toEqual(['previous', 1])
  await reply(3)
  await expect.poll(enabled).toEqual(running)

  await ask('选择文件')
  await reply(null)
  await expect.poll(enabled).toEqual(running)
  await ask('下一页')
  await page.evaluate(() => refuse('请先选择 PowerPoint 文件。'))
  await expect.poll(texts).toEqual(['讲道.pptx', '请先选择 PowerPoint 文件。'])
  expect(await enabled()).toEqual(running)

  const stop = panel().getByRole('button', { name: '结束放映' })
  await stop.press('Enter')
  await reply(0)
  await expect.poll(enabled).toEqual(chosen)
  expect(await texts()).toEqual(['讲道.pptx', ''])
  await expect.poll(() => page.evaluate(() => document.activeElement?.textContent)).toBe('开始放映')
})

test('the output windows end the show, also while a command is on its way', async () => {
  await ask('开始放映')
  await reply(2)
  await expect.poll(enabled).toEqual(running)
  await ask('下一页')
  await page.evaluate(() => part.endNativeShow())
  expect(await enabled()).toEqual([])
  await reply(3)
  await expect.poll(enabled).toEqual(chosen)
  expect(await texts()).toEqual(['讲道.pptx', ''])
})

test('the end of the projection ends the show too', async () => {
  await ask('开始放映')
  await reply(2)
  await expect.poll(enabled).toEqual(running)
  await page.evaluate(() => {
    document.querySelector<HTMLElement>('#end-scene')!.click()
    document.querySelector<HTMLDialogElement>('#end-scene-dialog')!.close('end')
  })
  await expect.poll(enabled).toEqual(chosen)
  expect(await texts()).toEqual(['讲道.pptx', ''])
})
