/*
 * Runs the support page in a browser, on an account client and a service that start() opens for
 * each test, and checks what a user would see. What the page asks through window.supportControl
 * goes to askHost, from there to the client and the service, and the answer comes back as a plain
 * object. Tests fill the service directly, hold or spoil answers by route, and then poll the page
 * until the effect shows. start() comes first, then the tickets a test needs, then show(), which
 * sets the page up and thereby lets it ask.
 */
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import type { AccountClient, AccountError } from '../desktop/account/account-client.ts'
import { openSignedIn } from '../testing/account-client.ts'
import type { ServiceOptions } from '../testing/account-service.ts'
import { openPart } from '../testing/browser.ts'
import { consoleMarkup } from '../testing/console-page.ts'
import { pageStyles } from '../testing/page-styles.ts'
import type * as support from './support.ts'

/**
 * Both names exist in the browser page alone, so they may be used only inside functions given to
 * page.evaluate.
 */
declare const part: typeof support
declare const host: { changeAccount(): void; openedAccount: boolean }

/**
 * setupSupport returns at once without supportControl, so this has to be in place before it runs.
 * The empty changeAccount is replaced by the callback that the page registers, and a test calls it
 * to announce another account.
 */
const hostScript = `
  window.host = { changeAccount() {}, openedAccount: false }
  window.subscriptionControl = { onAccountChange(callback) { host.changeAccount = callback } }
  window.supportControl = { call: (action, data) => askHost(action, data) }`

/**
 * A failure is returned as a value with its status and message instead of being thrown, so the
 * page gets both fields.
 */
async function askHost(client: AccountClient, action: string, data?: { id?: string }) {
  try {
    if (action === 'download') {
      await client.supportDownload(data?.id)
      // The page learns only that the file was saved; its bytes stay on this side.
      return { ok: true, value: { saved: true } }
    }
    if (action !== 'image') return { ok: true, value: await client.support(action, data) }
    // With true as the second argument the bytes are used here: they become a data URL that an img
    // element can show.
    const { mime, bytes } = await client.supportDownload(data?.id, true)
    return { ok: true, value: `data:${mime};base64,${Buffer.from(bytes).toString('base64')}` }
  } catch (error) {
    // An error that carries no status is reported with 0.
    const { status = 0, message } = error as AccountError
    return { ok: false, status, message }
  }
}

/** The page alone, on the host's account client and a service of its own. */
async function start(options?: ServiceOptions) {
  const opened = await openSignedIn(options)
  const { page, errors, close } = await openPart('account/support.ts', {
    html: consoleMarkup(),
    css: pageStyles,
    init: hostScript,
  })
  // Errors collected during the whole test make it fail, even when each of its own steps passed.
  onTestFinished(async () => {
    expect(errors).toEqual([])
    await close()
  })
  // The init script names askHost only inside a function, so exposing it after the page has opened
  // is early enough. It must be there before show(), because the page asks for its badge without a
  // click.
  await page.exposeFunction('askHost', (action: string, data?: object) => askHost(opened.client, action, data))
  const show = () =>
    page.evaluate(() => {
      part.setupSupport(() => {
        host.openedAccount = true
      })
    })
  return { ...opened, page, show, account: opened.service.accounts[0]! }
}

const badge = (page: Page) => page.locator('#support-open-count')
const status = (page: Page) => page.textContent('#support-status')
/**
 * The title matches as a part of the row's text, so 'Ticket 1' also finds 'Ticket 12'.
 */
const row = (page: Page, title: string) => page.locator('#support-rows > button', { hasText: title })
/**
 * The page asks for the badge again when its window gets the focus; this saves the tests from
 * waiting for the next regular question.
 */
const look = (page: Page) => page.evaluate(() => window.dispatchEvent(new Event('focus')))
const focused = (page: Page) => page.evaluate(() => document.activeElement?.textContent)
const field = (page: Page) => page.locator('.support-field')
const pixel = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

/**
 * Leaves an unsent draft behind. The field is clicked first because the keyboard types into
 * whatever has the focus; an empty text leaves the field empty.
 */
async function write(page: Page, title: string, text: string): Promise<void> {
  await page.click('#support-new')
  await page.locator('.support-form input').fill(title)
  await field(page).click()
  await page.keyboard.type(text)
}

test('a new reply shows on the rail, is read with its ticket, and gets an answer', async () => {
  const { page, show, service, account } = await start()
  // Title and reply contain tags on purpose: the texts are found below only if the page shows them
  // as text and doesn't make elements of them.
  const id = service.support.add(account, '<b>Screen</b>', {
    blocks: [{ type: 'image', attachment: 0 }],
    files: [{ name: 'x.png', bytes: pixel }],
  })
  service.support.reply(id, { text: '<i>Which one?</i>' })
  await show()
  await expect.poll(() => badge(page).textContent()).toBe('1')
  // Both boxes are measured only after the badge has its number, since a hidden element has no
  // box.
  const [count, words] = await Promise.all(
    [badge(page), page.locator('#support-open > .rail-label')].map(part => part.boundingBox()),
  )
  expect(count!.x + count!.width, 'it covers no letter').toBeLessThan(words!.x)
  await page.click('#support-open')
  await row(page, '<b>Screen</b>').click()
  await page.waitForSelector('.support-message img[src^="data:image/png"]')
  expect(await focused(page)).toContain('<i>Which one?</i>')
  // Nothing is clicked for this: showing the ticket reports its last reply as read, and the answer
  // to that sets the badge to 0.
  await badge(page).waitFor({ state: 'hidden' })
  expect(await page.getAttribute('#support-open', 'aria-label')).toBe('帮助与反馈')
  expect(await row(page, 'Screen').innerText()).not.toContain('新回复')

  await field(page).click()
  await page.keyboard.type('The second.')
  await page.getByRole('button', { name: '发送回复' }).click()
  await expect.poll(() => status(page)).toBe('已发送。')
  // The message begins with the word for the writer and ends with the text; [\s\S] also spans the
  // line breaks between them.
  expect(await page.locator('.support-message').last().innerText()).toMatch(/^你[\s\S]+The second\.$/)
  expect(await row(page, 'Screen').innerText()).toContain('待处理')
})

test('a text that was sent twice is one ticket, and sent even when it cannot be shown', async () => {
  const { page, show, service, asked } = await start()
  await show()
  await page.click('#support-open')
  await page.locator('#support-detail').getByRole('button', { name: '新建反馈' }).click()
  const submit = page.locator('.support-form [type=submit]')
  await submit.click()
  const formStatus = page.locator('.support-form > footer > p')
  expect(await formStatus.innerText()).toBe('请填写标题和问题说明，或输入回复内容。')
  await page.locator('.support-form input').fill('Sound')
  await field(page).click()
  await page.keyboard.type('None')

  // The ticket is stored, but the page sees a failed connection. Sending the untouched draft again
  // repeats its operation, so the list below holds one row, not two.
  service.misbehave('POST support', 'lose-answer')
  await submit.click()
  await expect.poll(() => formStatus.innerText()).toBe('无法连接账号服务，请检查网络后重试。')
  // The sent ticket can't be read afterwards. The form then gives way to the overview, and the
  // success is still told.
  service.misbehave('GET support/ticket', 503)
  await submit.click()
  await expect.poll(() => status(page)).toBe('已发送。')
  expect(await page.locator('#support-rows > button').count()).toBe(1)
  expect(await page.innerText('#support-detail')).toContain('选择一条反馈')

  // The same words as before, yet a new ticket: the first draft was deleted once it was sent, so
  // this one has an operation of its own.
  await write(page, 'Sound', 'None')
  service.misbehave('POST support', 503)
  await submit.click()
  // The message of the failed sending must be there before typing goes on, because the field is
  // disabled while the form is busy.
  await formStatus.waitFor()
  await field(page).click()
  await page.keyboard.type(' at all')
  await submit.click()
  await expect.poll(() => page.locator('#support-rows > button').count()).toBe(2)
  const operations = asked('POST support').map(({ body }) => body.operation)
  // Each operation is replaced by the place where it first occurs. For a, a, b, c that gives 0, 0,
  // 2, 3: the repeat kept its operation, the new ticket got another, and so did the text changed
  // after the failure.
  expect(operations.map(operation => operations.indexOf(operation))).toEqual([0, 0, 2, 3])
})

test('an attached file with a long name leaves the buttons in sight', async () => {
  const { page, show } = await start()
  await show()
  await page.click('#support-open')
  await write(page, 'Screen', '')
  // The wait starts before the click, or the event could pass unnoticed.
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '添加附件' }).click()
  // The name has 20 times 11 characters and the ending, 224 in all, without a space where a line
  // could break. The picture's bytes don't matter here, as the page checks the ending only.
  await (await chooser).setFiles({ name: `${'projection-'.repeat(20)}.log`, mimeType: 'text/plain', buffer: pixel })
  await page.waitForSelector('.support-files button')
  const right = await page.evaluate(() =>
    [...document.querySelectorAll('.support-form button')].map(button => button.getBoundingClientRect().right),
  )
  expect(Math.max(...right)).toBeLessThan(page.viewportSize()!.width)
})

test('what was written holds back a new language, and nothing of an account stays after it', async () => {
  const { page, show, service, client, account } = await start()
  service.support.add(account, 'Screen', { text: 'Dark' })
  await show()
  await page.click('#support-open')
  await row(page, 'Screen').waitFor()
  await write(page, 'Sound', '')
  // Runs the savers that a change of language would run; one that throws makes the evaluation
  // reject.
  const changeLanguage = () =>
    page.evaluate(async () => {
      for (const save of globalThis.__languangLocale!.beforeReload) await save()
    })
  // A title without any text already counts as unsent.
  await expect(changeLanguage()).rejects.toThrow('请先发送或清空')
  // Closing the page keeps the draft, so the title is back when the form is opened again.
  await page.click('#support-back')
  await page.click('#support-open')
  await row(page, 'Screen').waitFor()
  await page.click('#support-new')
  expect(await page.inputValue('.support-form input')).toBe('Sound')

  // The answer comes when somebody else may sit there.
  const release = service.hold('GET support/ticket')
  await row(page, 'Screen').click()
  await expect.poll(() => service.requests.at(-1)?.route).toBe('GET support/ticket')
  await client.logout()
  // The logout happens in the client, and the page hears of it only through this callback. It runs
  // before the held answer is released, so that answer arrives for a view that is no longer
  // current.
  await page.evaluate(() => host.changeAccount())
  release()
  await page.waitForSelector('#support[data-guest]')
  expect(await page.textContent('#support')).not.toMatch(/Screen|Dark|Sound/)
  // The drafts went with the account, so nothing holds the language back now.
  await changeLanguage()
  await page.getByRole('button', { name: '登录' }).click()
  expect(await page.evaluate(() => host.openedAccount)).toBe(true)
  expect(await page.isVisible('#support')).toBe(false)
})

test('on a narrow window the way back leads to the row that was open', async () => {
  const { page, show, service, account } = await start()
  // More tickets than one answer of the list brings, so the button for more is shown.
  for (let number = 1; number <= 22; number++) service.support.add(account, `Ticket ${number}`, { text: 'x' })
  await page.setViewportSize({ width: 600, height: 800 })
  await show()
  await page.click('#support-open')
  await page.click('#support-more')
  // Loading more moves the focus to the first row that was added. The button is gone after that,
  // as no further rows follow.
  await expect.poll(() => focused(page)).toContain('Ticket 2')
  expect(await page.isVisible('#support-more')).toBe(false)
  // The text also matches 'Ticket 10' to 'Ticket 19'. The last match is the oldest ticket, which
  // the pattern below confirms by refusing a further digit.
  await row(page, 'Ticket 1').last().click()
  await page.waitForSelector('.support-message')
  expect([await page.isVisible('#support-list'), await page.innerText('#support-back')]).toEqual([false, '我的反馈'])
  // The first Escape leads from the ticket to its row in the list, the second closes the page.
  await page.keyboard.press('Escape')
  expect(await focused(page)).toMatch(/^Ticket 1(?!\d)/)
  await page.keyboard.press('Escape')
  expect(await page.isVisible('#support')).toBe(false)
})

test('news appear by themselves, but never under the hands of somebody who writes', async () => {
  const { page, show, service, account, asked, arrived } = await start()
  const id = service.support.add(account, 'Screen', { text: 'Dark' })
  await show()
  await page.click('#support-open')
  await row(page, 'Screen').click()
  await page.waitForSelector('.support-message')
  const lists = asked('GET support').length
  const polls = asked('GET support/badge').length
  // This question finds nothing new. Waiting for it keeps it from being mixed up with the reply
  // that is added next.
  await look(page)
  await arrived('GET support/badge', polls + 1)
  service.support.reply(id, { text: 'First answer' })
  await field(page).click()
  await expect
    .poll(async () => {
      await look(page)
      return row(page, 'Screen').innerText()
    })
    .toContain('新回复')
  // Once for the change, not for each question.
  expect(asked('GET support')).toHaveLength(lists + 1)
  // The list has changed, but the focus is in the reply field, so the open ticket isn't drawn anew
  // and still lacks the answer.
  expect(await page.locator('.support-message').count()).toBe(1)

  // The reply to another ticket is the news that sets off a reading. With the focus outside the
  // ticket, the open one is now drawn again and shows the first answer, which makes two messages.
  service.support.reply(service.support.add(account, 'Sound', { text: 'None' }), { text: 'Second answer' })
  await page.focus('#support-back')
  await look(page)
  await expect.poll(() => page.locator('.support-message').count()).toBe(2)
  expect(await page.evaluate(() => document.activeElement?.id)).toBe('support-back')

  const release = service.hold('GET support/ticket')
  const details = asked('GET support/ticket').length
  service.support.reply(service.support.add(account, 'Light', { text: 'None' }), { text: 'Third answer' })
  await look(page)
  await arrived('GET support/ticket', details + 1)
  // The writer comes while the quiet reading is under way, so its answer has to be dropped when it
  // arrives.
  await field(page).click()
  service.support.reply(service.support.add(account, 'Music', { text: 'None' }), { text: 'Fourth answer' })
  release()
  // The next question waits until the ticket has come.
  await expect
    .poll(async () => {
      await look(page)
      return row(page, 'Music').count()
    })
    .toBe(1)
  expect(await page.evaluate(() => document.activeElement?.className)).toContain('support-field')
})

test('the new reply stays in sight while the pictures above it come', async () => {
  const { page, show, service, account } = await start()
  const files = [
    { name: 'x.jpg', bytes: readFileSync(resolve(import.meta.dirname, '../assets/backgrounds/coast.jpg')) },
  ]
  const id = service.support.add(account, 'Screen', { text: 'Dark' })
  // Four pictures stand above the newest text, and each moves it down when it gets its height.
  for (let time = 0; time < 4; time++) service.support.reply(id, { blocks: [{ type: 'image', attachment: 0 }], files })
  service.support.reply(id, { text: 'The newest' })
  await page.setViewportSize({ width: 1000, height: 900 })
  await show()
  await page.click('#support-open')
  await row(page, 'Screen').click()
  // A picture's naturalWidth is 0 until it has loaded. The two nearest to the newest reply are
  // enough to have shifted it.
  await page.waitForFunction(() => {
    const nearest = [...document.querySelectorAll<HTMLImageElement>('.support-message img')].slice(-2)
    return nearest.length === 2 && nearest.every(({ naturalWidth }) => naturalWidth)
  })
  const bottom = await page.evaluate(() => document.activeElement?.getBoundingClientRect().bottom)
  expect(await focused(page)).toContain('The newest')
  expect(bottom).toBeLessThanOrEqual(900)
})

test('a file that could not be had is told, also when another ticket is open by then', async () => {
  const { page, show, service, account, arrived } = await start()
  service.support.add(account, 'Screen', { files: [{ name: 'x.log', bytes: pixel }] })
  service.support.add(account, 'Sound', { text: 'None' })
  await show()
  await page.click('#support-open')
  await row(page, 'Screen').click()
  // The held request fails only once it is released, and by then the other ticket is open.
  const release = service.hold('GET support/attachment')
  service.misbehave('GET support/attachment', 503)
  await page.click('.support-attachments > button')
  await arrived('GET support/attachment')
  await row(page, 'Sound').click()
  await expect.poll(() => page.textContent('.support-subject')).toBe('Sound')
  release()
  await expect.poll(() => status(page)).toBe('无法下载此反馈附件。')
})

test('the badge counts to 99 and believes only numbers', async () => {
  // The route reads this variable at each question, so a later assignment changes what the service
  // says.
  let unread: unknown = 100
  const { page, show } = await start({ routes: { 'GET support/badge': () => Response.json({ unread }) } })
  await show()
  await expect.poll(() => badge(page).innerText()).toBe('99+')
  // The label gives the exact number, while the badge stops at 99+.
  expect(await page.getAttribute('#support-open', 'aria-label')).toBe('帮助与反馈，100 条反馈有新回复')
  unread = 'many'
  await look(page)
  await badge(page).waitFor({ state: 'hidden' })
})
