// The countdown tasks as the operator keeps them, in the real console page.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type { CountdownFrame, CountdownTask } from '../../common/frames/media.ts'
import type { PartPage } from '../../testing/browser.ts'
import type * as consoleEntry from '../../testing/console-entry.ts'
import { openConsole } from '../../testing/console-page.ts'
import { countdownTask } from '../../testing/media.ts'
import { setClock, setTime } from '../../testing/page-clock.ts'

/**
 * Exists in the browser page alone: a function given to `page.evaluate` runs there, so it can name
 * `part` but none of this module's variables, which have to be handed over as arguments.
 */
declare const part: typeof consoleEntry

let opened: PartPage
let page: Page

// The tests share one page, so a search text, the clock or `outputState.sent` set by one of them
// is still there for the next. Tasks are replaced through `store`.
beforeAll(async () => {
  opened = await openConsole()
  page = opened.page
  await page.click('#mode-countdown')
})
afterAll(() => expect(opened.errors).toEqual([]))

/** As the widget in front of the list does. */
const choose = (id: string, value: string) => page.selectOption(id, value, { force: true })

/** As another window would; the console reads them anew. */
const store = (...tasks: Partial<CountdownTask>[]) =>
  page.evaluate(
    async tasks => {
      // The keys are those of the whole space, so `on-air` goes along with the tasks, and a
      // version kept by an earlier test can't be found later.
      const keys = await part.storage.keys('countdowns')
      await part.storage.write(access => {
        for (const key of keys) access.delete('countdowns', key)
        for (const task of tasks) access.put('countdowns', `task:${task.id}`, task)
      })
      const workspace = part.consoleState.countdownWorkspace!
      await workspace.refreshLibrary()
      // The first task given becomes the current one. With `updated` counting down from 100 the
      // list, newest first, keeps the order of the arguments: 100, 99, 98.
      workspace.select(tasks[0])
    },
    tasks.map((task, position) => ({ ...countdownTask, updated: 100 - position, ...task }) as CountdownTask<never>),
  )
const stored = (key: string) =>
  page.evaluate(async key => (await part.storage.get('countdowns', key)) as CountdownTask | undefined, key)
const focused = () => page.evaluate(() => document.activeElement?.id || document.activeElement?.textContent)
const status = () => page.locator('#countdown-editor-status').innerText()
const feedback = () => page.locator('#countdown-feedback').innerText()
const row = (title: string) => page.locator('#countdown-list li').filter({ hasText: title })
const current = () => page.locator('#countdown-list [aria-current] .imported-file-name').allInnerTexts()
const face = () => page.locator('#countdown-background-preview .countdown-digits').getAttribute('aria-label')

beforeEach(async () => {
  // The refused-file tests end with the editor open and text typed into it. Cancelling may then
  // ask whether to discard that, so the answer is given here too.
  if (!(await page.locator('#countdown-editor').isVisible())) return
  await page.click('#countdown-cancel')
  const discard = page.locator('#countdown-discard-editing')
  if (await discard.isVisible()) await discard.click()
})

test('the first countdown is made in a minute, and left without a question as long as nothing is in it', async () => {
  await store()
  await page.evaluate(() => part.consoleState.countdownWorkspace!.select(undefined))
  expect(await page.locator('#countdown-create').isVisible()).toBe(false)
  await page.click('#countdown-create-empty')
  expect(await focused()).toBe('countdown-editor-heading')
  // Nothing was entered, so Escape closes the editor without a question and the focus returns to
  // the button that opened it.
  await page.keyboard.press('Escape')
  await expect.poll(focused).toBe('countdown-create-empty')

  await page.click('#countdown-create-empty')
  await page.fill('#countdown-title', ' ')
  await page.keyboard.press('Control+s')
  expect([await status(), await focused()]).toEqual(['请输入任务名称和倒计时文字。', 'countdown-title'])
  await page.fill('#countdown-title', ' 会前 ')
  await page.click('#countdown-duration-shortcuts > [data-minutes="5"]')
  expect(await face()).toBe('05:00')
  await page.click('#countdown-preview-finished')
  expect(await page.locator('#countdown-background-preview').innerText()).toBe('活动开始')
  await page.keyboard.press('Control+s')
  await expect.poll(feedback).toBe('倒计时任务已保存。')
  expect(await current()).toEqual(['会前'])
  expect(await focused()).toContain('会前')
  const id = await page.evaluate(() => part.consoleState.countdownWorkspace!.current()!.id)
  // The title equals the fixture's, without the spaces typed around it, and the five minutes are
  // kept as 5 × 60 = 300 seconds. Revision and time are made anew on saving, so just their kinds
  // are compared.
  expect(await stored(`task:${id}`)).toEqual({
    ...countdownTask,
    id,
    revision: expect.any(String),
    updated: expect.any(Number),
    seconds: 300,
    reminder: '请将手机关机或调至静音，谢谢配合。',
  })
})

test('a countdown to a time of day keeps its length, also where that is empty', async () => {
  await setClock(page)
  // From 09:29:10 to 10:10 are 40 minutes and 50 seconds, and the hint drops the seconds; 09:10
  // has passed, so it means tomorrow, 23 hours and 40 minutes away. The text has no zone, so
  // `Date` reads it in that of the test process, which must be the page's as well.
  await setTime(page, new Date('2026-04-05T09:29:10').getTime())
  await store({})
  await page.click('#countdown-edit')
  // The length is emptied before the kind changes, and the saved task still has 600 seconds
  // instead of an empty length.
  await page.fill('#countdown-seconds', '')
  await choose('#countdown-kind', 'clock')
  await page.fill('#countdown-clock-hour', '24')
  expect(await page.locator('#countdown-time-hint').innerText()).toBe('请填写有效的时刻，例如 10 时 10 分。')
  expect(await face()).toBe('00:00')
  await page.fill('#countdown-clock-hour', '9')
  await page.locator('#countdown-clock-hour').blur()
  expect(await page.locator('#countdown-clock-hour').inputValue()).toBe('09')
  expect(await page.locator('#countdown-time-hint').innerText()).toBe('明天 09:10 开始，距现在 23 小时 40 分钟。')
  await page.fill('#countdown-clock-hour', '10')
  expect(await page.locator('#countdown-time-hint').innerText()).toBe('今天 10:10 开始，距现在 40 分钟。')
  await page.click('#countdown-save')
  await expect.poll(async () => (await stored('task:c'))?.clock).toBe('10:10')
  expect(await stored('task:c')).toMatchObject({ timing: 'clock', seconds: 600 })
})

/**
 * These bytes are text under a PNG name and type. They pass the check of the type and fail when
 * the picture is read, so the last case gets a step further than the GIF.
 */
const picture = { name: 'a.png', mimeType: 'image/png', buffer: Buffer.from('no picture') }
test.each([
  ['', undefined, '请选择背景文件。'],
  [
    'of another kind',
    { ...picture, mimeType: 'image/gif' },
    '背景需为不超过 100 MB 的 PNG、JPEG、WebP、MP4 或 WebM 文件。',
  ],
  ['that can’t be shown', picture, '无法读取背景，请换一个文件。'],
])('a background file %s is refused, and nothing typed is lost', async (_, file, message) => {
  await store({})
  await page.click('#countdown-edit')
  await page.fill('#countdown-text', '请安静')
  await choose('#countdown-background', 'file')
  expect(await page.locator('#countdown-preview-note').isVisible()).toBe(true)
  if (file) await page.setInputFiles('#countdown-background-file', file)
  await page.click('#countdown-save')
  await expect.poll(status).toBe(message)
  expect(await page.locator('#countdown-text').inputValue()).toBe('请安静')
  expect(await page.locator('#countdown-save').isEnabled()).toBe(true)
  // The revision is still the fixture's, so the refused save has written nothing.
  expect((await stored('task:c'))?.revision).toBe('r')
})

test('the version on the screens stays readable, and what another window has saved is not written over', async () => {
  await store({})
  await page.evaluate(task => {
    // Makes the stored task the one on the screens: it has the same id and the revision `r`, which
    // `isSameVersion` compares.
    part.outputState.sent = { ...task, kind: 'countdown', frameId: 'f' } as CountdownFrame & { frameId: string }
  }, countdownTask)
  // The first save replaces `r`, which is shown, so `writeTask` copies it to `on-air`. At the
  // second save the stored revision is a new one that the screens don't show, and the copy stays
  // `r`.
  for (const text of ['第一次', '第二次']) {
    await page.click('#countdown-edit')
    await page.fill('#countdown-text', text)
    await page.click('#countdown-save')
    await row(text).waitFor()
  }
  expect(await stored('on-air')).toMatchObject({ revision: 'r', text: countdownTask.text })

  await page.click('#countdown-edit')
  // Puts revision `r` back while the editor still holds the second save as its previous version.
  // `writeTask` finds the two revisions different and throws before it writes.
  await page.evaluate(task => part.storage.write(access => access.put('countdowns', 'task:c', task)), countdownTask)
  await page.fill('#countdown-text', '第三次')
  await page.click('#countdown-save')
  await expect.poll(status).toBe('任务已在别处更新，请关闭窗口后重新选择。')
  await page.keyboard.press('Escape')
  await page.locator('#countdown-discard-editing').click()
  await page.click('#countdown-delete')
  await page.locator('#countdown-delete-dialog').getByRole('button', { name: '删除' }).click()
  await expect.poll(feedback).toBe('任务已在别处更新，请关闭窗口后重新选择。')

  // The preview still has what it showed, and no row claims to be it.
  await page.evaluate(() => part.consoleState.countdownWorkspace!.refreshLibrary())
  // The stored task has the id of the selected one but another revision, and the id alone doesn't
  // mark its row as current.
  expect([await current(), await page.locator('#countdown-task-actions').isVisible()]).toEqual([[], false])
  expect(await page.evaluate(() => part.consoleState.countdownWorkspace!.current()?.text)).toBe('第二次')
})

test('a search finds words wherever they stand, and leads into the list', async () => {
  await store({ title: '晨祷', text: 'Good morning' }, { id: 'd', title: '主日', background: 'aurora' }, { id: 'e' })
  const count = () => page.locator('#countdown-list-count').innerText()
  // Full-width letters, a zero-width space, and words from two fields: `ＭＯＲＮ` is found in the
  // text, `晨` in the title. Both have to match, which leaves one task of three.
  await page.fill('#countdown-search', 'ＭＯＲＮ\u200b 晨')
  expect([await count(), await current()]).toEqual(['1 / 3 个任务', ['晨祷']])
  // This is the label of the background `aurora`, not part of a title or text. It finds 主日, and
  // the current task is filtered out, hence no current row.
  await page.fill('#countdown-search', '极光')
  expect([await count(), await current()]).toEqual(['1 / 3 个任务', []])
  await page.keyboard.press('ArrowDown')
  expect(await focused()).toContain('主日')
  await page.click('#countdown-locate')
  expect([await count(), await focused()]).toEqual(['3 个任务', expect.stringContaining('晨祷')])
  await page.keyboard.press('End')
  // End has reached the last row, and ArrowDown stays there: going round to the first would choose
  // 晨祷 instead of 会前.
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  expect([await current(), await focused()]).toEqual([['会前'], expect.stringContaining('会前')])
})

test('each row has its menu, and a task goes only when that is confirmed', async () => {
  await store({ title: '主日' }, { id: 'd', title: '晨祷' }, { id: 'e', title: '晚会' })
  const menu = page.getByRole('menu')
  const more = row('晨祷').locator('.countdown-task-more')
  await more.click()
  expect(await more.getAttribute('aria-expanded')).toBe('true')
  await more.click()
  expect([await menu.isVisible(), await more.getAttribute('aria-expanded')]).toEqual([false, 'false'])
  await row('主日').click({ button: 'right' })
  await menu.getByRole('menuitem', { name: '复制' }).click()
  expect(await page.locator('#countdown-title').inputValue()).toBe('主日（副本）')
  await page.click('#countdown-cancel')

  await more.press('Enter')
  await page.keyboard.press('End')
  await page.keyboard.press('Enter')
  await page.locator('#countdown-delete-dialog').getByRole('button', { name: '删除' }).click()
  await row('晨祷').waitFor({ state: 'detached' })
  // Deleting the task of another row leaves the current one as it was.
  expect(await current()).toEqual(['主日'])
  await page.click('#countdown-delete')
  await page.keyboard.press('Escape')
  expect(await row('主日').isVisible()).toBe(true)
})
