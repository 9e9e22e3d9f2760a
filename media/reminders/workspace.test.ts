// The reminders as the operator keeps them, in the real console page.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type { ProjectionStatus } from '../../common/projection-status.ts'
import type { PartPage } from '../../testing/browser.ts'
import type * as consoleEntry from '../../testing/console-entry.ts'
import { openConsole } from '../../testing/console-page.ts'
import { setClock, setTime } from '../../testing/page-clock.ts'
import type { ReminderState, ReminderTask } from '../records.ts'

declare const part: typeof consoleEntry

let opened: PartPage
let page: Page

/**
 * The order of these fields matters: the first test compares the keys of a saved task with the
 * keys of this one, in order. Overrides are spread last and replace values without moving a key.
 */
const task = (fields: Partial<ReminderTask>): ReminderTask => ({
  id: 'a',
  revision: 'r',
  title: '公交',
  text: '可以提前离开。',
  clock: '20:50',
  count: 2,
  durationSeconds: 30,
  intervalMinutes: 5,
  background: '#152b36',
  titleScale: 100,
  textScale: 100,
  enabled: false,
  completed: 0,
  dueAt: null,
  ...fields,
})

/** As another window would. */
const store = (...tasks: ReminderTask[]) =>
  page.evaluate(tasks => part.storage.write(access => access.put('reminders', 'state', { tasks, active: null })), tasks)
/**
 * Reads the record from storage rather than from the page's controls, so it shows what was really
 * written.
 */
const stored = () => page.evaluate(async () => (await part.storage.get('reminders', 'state')) as ReminderState)
/**
 * The buttons in the list carry no id, so for them the answer is their visible text, not their
 * aria-label.
 */
const focused = () => page.evaluate(() => document.activeElement?.id || document.activeElement?.textContent)
const status = () => page.locator('#reminder-status').innerText()
const item = (id: string) => page.locator(`[data-task-id="${id}"]`)

// All tests share this one page, and what one leaves open or stored is there for the next. Each
// therefore stores its own tasks first, and the errors of the whole run are checked once at the
// end.
beforeAll(async () => {
  opened = await openConsole()
  page = opened.page
})
afterAll(() => expect(opened.errors).toEqual([]))
beforeEach(async () => {
  // isVisible answers at once without waiting, so each of these steps is taken only where the test
  // before left something open. The editor has to go first, and with unsaved changes it asks
  // before it closes.
  if (await page.locator('#reminder-cancel').isVisible()) {
    await page.click('#reminder-cancel')
    const discard = page.locator('#reminder-discard-editing')
    if (await discard.isVisible()) await discard.click()
  }
  if (await page.locator('#reminder-close').isVisible()) await page.click('#reminder-close')
})

test('the first reminder is begun at once, left without a question, and written with its times', async () => {
  await store()
  await page.click('#reminder-open')
  await expect.poll(focused).toBe('reminder-title')
  // The time picker shows its value only now.
  await expect.poll(() => page.locator('#reminder-clock-picker').inputValue()).toBe('20:50')
  await page.keyboard.press('Escape')
  await page.getByText('还没有保存提醒，点击「新建提醒」添加。').waitFor()
  expect(await focused()).toBe('reminder-create')

  await page.click('#reminder-create')
  await page.fill('#reminder-title', ' 21 点公交 ')
  // An interval left empty gives no times to reckon with, so the line with them is hidden until a
  // number is back.
  await page.fill('#reminder-interval', '')
  expect(await page.locator('#reminder-times').isVisible()).toBe(false)
  await page.fill('#reminder-interval', '5')
  // The end agrees with two showings of 30 seconds and a pause of 5 minutes counted from the end
  // of the first: 20:50:00 to 20:50:30, then 20:55:30 to 20:56:00.
  expect(await page.locator('#reminder-times').innerText()).toMatch(/^首次 .* 20:50:00，预计 .* 20:56:00 全部结束。$/)
  for (let press = 0; press < 11; press += 1) await page.getByRole('button', { name: '放大提醒正文' }).click()
  await page.getByRole('button', { name: '纯白' }).click()
  await page.check('#reminder-enabled')
  await page.keyboard.press('Control+s')
  await expect.poll(status).toBe('已保存提醒。')

  const { tasks } = await stored()
  // The title was typed with a space at either end and is stored without them.
  expect(tasks).toMatchObject([
    { title: '21 点公交', background: '#ffffff', textScale: 200, enabled: true, completed: 0 },
  ])
  // The clock time was entered in the page but is read back here in the time zone of the test
  // process, so the two have to share one.
  expect(new Date(tasks[0]!.dueAt!).toTimeString()).toMatch(/^20:50:00/)
  expect(Object.keys(tasks[0]!)).toEqual(Object.keys(task({})))
  await page.click('#reminder-close')
  await expect.poll(() => page.locator('#reminder-open').getAttribute('title')).toMatch(/^下次提醒：.* · 21 点公交$/)
  expect(await page.locator('#reminder-open-status').getAttribute('aria-label')).toBe('1 项待执行')
})

test('what another window has changed is not written over, and nothing typed is lost', async () => {
  await store(task({}))
  await page.click('#reminder-open')
  await item('a').getByRole('button', { name: '编辑' }).click()
  // A text of spaces alone counts as empty, and the preview shows its placeholder.
  await page.fill('#reminder-text', ' ')
  expect(await page.locator('#reminder-preview-text').innerText()).toBe('提醒内容预览')
  await page.fill('#reminder-text', '请从侧门离开。')
  // The editor was opened on revision 'r'. Another revision in the store makes the save stop with
  // a message, while the typed text stays and the fields can be used again.
  await store(task({ revision: 'newer' }))
  await page.click('#reminder-save')
  await expect.poll(status).toBe('提醒已被更新，请重新打开编辑。')
  expect(await page.locator('#reminder-text').inputValue()).toBe('请从侧门离开。')
  expect(await page.locator('#reminder-title').isEnabled()).toBe(true)
  // The refused save has left the changes unsaved, so Escape asks first. The question stays open
  // here and is answered by the clean-up before the next test.
  await page.keyboard.press('Escape')
  await page.locator('#reminder-workspace').getByText('有尚未保存的修改，是否放弃？').waitFor()
})

test('a copy is a task of its own, and its name ends in no half character', async () => {
  // The note sign takes two UTF-16 units, at indexes 53 and 54. A cut between them would leave
  // half a character, so the expected name stops after the 53 before it. The due time lies about
  // 16 minutes ahead, so nothing begins to show meanwhile.
  await store(task({ title: `${'长'.repeat(53)}🎵${'长'.repeat(5)}`, enabled: true, dueAt: Date.now() + 1e6 }))
  await page.click('#reminder-open')
  await item('a').getByRole('button', { name: '复制' }).click()
  expect(await page.locator('#reminder-title').inputValue()).toBe(`${'长'.repeat(53)}（副本）`)
  // The original is switched on, its copy is not: it must not start reminding before the operator
  // has decided so.
  expect(await page.locator('#reminder-enabled').isChecked()).toBe(false)
  await page.click('#reminder-save')
  await expect.poll(async () => (await stored()).tasks.length).toBe(2)
})

test('one click ends what shows now, and all that was to follow', async () => {
  await store(
    task({ enabled: true, dueAt: Date.now() }),
    task({ id: 'b', title: '停车场', enabled: true, dueAt: Date.now() + 1e6 }),
  )
  const bar = page.locator('#reminder-console-status')
  // The seconds are rounded up from what is left of 30, and the page may be read a little late, so
  // anything from 20 to 30 is accepted.
  await expect.poll(() => bar.innerText()).toMatch(/^投影窗口未打开 · 第 1 次 · 剩余 (30|2\d) 秒 · 可以提前离开。/)
  expect(await page.locator('#reminder-open-status').getAttribute('aria-label')).toBe('提醒中，2 项提醒')
  await page.getByRole('button', { name: '停止当前提醒', exact: true }).click()
  await bar.waitFor({ state: 'hidden' })
  // The stopped task had a second showing to come. It is switched off altogether and the
  // broken-off showing is not counted, while the other task stays enabled.
  expect(await stored()).toMatchObject({ active: null, tasks: [{ enabled: false, completed: 0 }, { enabled: true }] })
})

test('a reminder that nobody sees is not called one on the screens', async () => {
  await store(task({ enabled: true, dueAt: Date.now() }))
  const bar = page.locator('#reminder-console-status')
  // Takes the words before the first separator together with the bar's colour, so that both have
  // to change at the same time.
  const look = () =>
    bar.evaluate(bar => [bar.textContent.trim().split(' · ')[0], getComputedStyle(bar).backgroundColor])
  const seen = ['大屏提醒中', 'rgb(246, 255, 237)']
  const unseen = ['投影窗口未打开', 'rgb(255, 241, 220)']
  await expect.poll(look).toEqual(unseen)
  await page.evaluate(() => part.openScreen())
  await expect.poll(look).toEqual(seen)
  // Fields that are not named keep their value from one call to the next, which is why the roles
  // are emptied again before the window is minimised.
  const setDesktop = (fields: Partial<ProjectionStatus>) =>
    page.evaluate(fields => {
      part.outputState.desktopState = { ...part.outputState.desktopState, ...fields }
    }, fields)
  // Speakers alone have a screen.
  await setDesktop({ roles: { 2: 'stage' } })
  await expect.poll(look).toEqual(unseen)
  await setDesktop({ roles: {} })
  await expect.poll(look).toEqual(seen)
  await setDesktop({ status: 'minimized', visible: [] })
  await expect.poll(look).toEqual(unseen)

  // PowerPoint's own show has it in a window above.
  await page.evaluate(async () => {
    // Stand in for the file dialog and the commands to PowerPoint, so the two buttons run through
    // the console's own code. The pause after each click lets its promises settle before the next
    // one.
    Object.assign(window.presentationControl, { pick: async () => '讲道.pptx', command: async () => 1 })
    for (const action of ['pick', 'start']) {
      document.querySelector<HTMLButtonElement>(`[data-native-action="${action}"]`)!.click()
      await new Promise(resolve => setTimeout(resolve))
    }
  })
  await expect.poll(look).toEqual(seen)
  await page.evaluate(() => part.endNativeShow())
  await expect.poll(look).toEqual(unseen)
})

test('the focus stays on the same action while the list is drawn anew', async () => {
  await store(task({}), task({ id: 'b', title: '停车场' }))
  await page.click('#reminder-open')
  // The accessible name is the same whether the task is on or off, so this locator still finds the
  // button after the toggle. Only the visible text and aria-pressed change.
  const toggle = item('b').getByRole('button', { name: '开启提醒 · 停车场' })
  await toggle.press('Enter')
  await expect.poll(() => toggle.getAttribute('aria-pressed')).toBe('true')
  await expect.poll(focused).toBe('关闭提醒')
  // Both tasks are stored switched off again, so the button of b now reads differently. That the
  // focus is on the new text shows it was carried over to a freshly drawn button.
  await store(task({ title: '新的名称' }), task({ id: 'b', title: '停车场' }))
  await page.getByText('新的名称').waitFor()
  expect(await focused()).toBe('开启提醒')

  // Escape after an earlier “delete” deletes nothing.
  const remove = item('b').getByRole('button', { name: '删除' })
  await remove.click()
  await page.keyboard.press('Escape')
  expect(await item('b').isVisible()).toBe(true)
  await remove.click()
  // The search is limited to the dialog because the buttons in the list bear the same name.
  await page.locator('#reminder-delete-dialog').getByRole('button', { name: '删除' }).click()
  await item('b').waitFor({ state: 'detached' })
  // With b gone there is no same action left to go to, and the focus falls back to the heading.
  await expect.poll(focused).toBe('reminder-heading')
})

test('the times in the editor move to the next day when the first one has passed', async () => {
  await store(task({}))
  await page.click('#reminder-open')
  await setClock(page)
  // A time without a zone is read as local time, the same kind of time that the editor shows.
  const at = (time: string) => setTime(page, new Date(`2026-04-05T${time}`).getTime())
  await at('20:49:00')
  await item('a').getByRole('button', { name: '编辑' }).click()
  const times = () => page.locator('#reminder-times').innerText()
  expect(await times()).toMatch(/^首次 4月5日 20:50:00/)
  // The due moment itself already counts as passed: at 20:50:00 sharp the first showing is the
  // next day's. Nothing is typed in between, so the editor has to notice by itself, which is why
  // the line is polled.
  await at('20:50:00')
  await expect.poll(times).toMatch(/^首次 4月6日 20:50:00/)
})
