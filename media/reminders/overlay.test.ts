/*
 * Runs the full-screen reminder in a browser page whose clock the tests move themselves. Each test
 * starts with two stored reminders that are both due, the first already on the screen, and with a
 * log of the overlay's changes between hidden and shown. One test lets the second reminder follow
 * the first, the other keeps the library from answering.
 */
import type { Page } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import { openPart } from '../../testing/browser.ts'
import type * as Part from '../../testing/media-part.ts'
import { passTime, setClock } from '../../testing/page-clock.ts'

declare const part: typeof Part
declare const covers: boolean[]

let page: Page

beforeEach(async () => {
  const opened = await openPart('testing/media-part.ts')
  page = opened.page
  await setClock(page, 60_000)
  await page.evaluate(async () => {
    const look = { background: '#152b36', titleScale: 100, textScale: 100, intervalMinutes: 0, durationSeconds: 5 }
    const due = { ...look, title: '', clock: '20:50', revision: 'r', count: 1, enabled: true, completed: 0 }
    const tasks = [
      { ...due, id: 'a', text: '请从侧门离开。', dueAt: 1 },
      { ...due, id: 'b', text: '请及时取车。', dueAt: 2 },
    ]
    await part.storage.write(access => access.put('reminders', 'state', { tasks, active: null }))
    part.startReminderDisplay()
    const overlay = document.querySelector<HTMLElement>('.reminder-overlay')!
    Object.assign(window, { covers: [] })
    // Observing begins before the first tick has its answer, so the log starts with the first
    // showing: [true]. A gap between the reminders would add false and then true.
    new MutationObserver(() => covers.push(!overlay.hidden)).observe(overlay, { attributeFilter: ['hidden'] })
  })
  await page.getByText('请从侧门离开。').waitFor()
  return async () => {
    expect(opened.errors).toEqual([])
    await opened.close()
  }
})

test('the picture beneath does not flash up between two reminders', async () => {
  await passTime(page, 5000)
  // While one step is taken others are left out: the clock's last one, too.
  const step = () => page.evaluate(() => void window.dispatchEvent(new Event('focus')))
  await expect.poll(() => step().then(() => page.locator('.reminder-overlay').innerText())).toMatch('请及时取车。')
  expect(await page.evaluate(() => covers)).toEqual([true])
})

test('a reminder ends in time while the library is busy', async () => {
  await page.evaluate(() => {
    // No request settles from here on, so hiding is left to the timers: 5000 ms of showing, then
    // patienceMs of 600.
    window.fetch = () => new Promise(() => {})
  })
  await passTime(page, 5600)
  await page.locator('.reminder-overlay').waitFor({ state: 'hidden' })
})
