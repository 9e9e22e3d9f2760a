/*
 * Plays the start of the console page with small module sources, so that a test decides when each
 * one arrives, fails or stays away. Requests to localhost are answered from a table; a promise in
 * it holds the page at that point until the test resolves it. Most tests wait until a path has
 * been asked for, act, and then release the promise: this order places the action in the middle of
 * the start. All share one browser context with a stopped clock, and each case gets a page of its
 * own.
 */
import { resolve } from 'node:path'
import type { BrowserContext, Page } from 'playwright-core'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { assemble } from '../scripts/assemble.ts'
import { launchBrowser } from '../testing/browser.ts'
import { pageStyles } from '../testing/page-styles.ts'

/**
 * Polling runs on the real clock, not on the stopped one of the page. The one second that
 * expect.poll allows by default is short for a page that loads in a browser.
 */
const patience = { timeout: 20_000 }

/**
 * Until initializeI18n has run, a text comes back as its own key; afterwards it starts with "en:
 * ". The prefix thus shows whether a text was set before or after the language was known.
 */
const runtime = `
  let language = key => key
  export const t = key => language(key)
  export const initializeI18n = () => { language = key => 'en: ' + key }
  export const setupLanguageSwitcher = () => {}`

let context: BrowserContext

// The pages follow each other in one process, which a page without content keeps alive.
beforeAll(async () => {
  context = await (await launchBrowser()).newContext()
  // Time stands still unless a test moves it on.
  await context.clock.install({ time: 0 })
  // From here the time of the pages moves only through fastForward, however long loading takes.
  await context.clock.pauseAt(1000)
  await context.route('http://localhost/empty', route => route.fulfill({ contentType: 'text/html', body: '' }))
  await (await context.newPage()).goto('http://localhost/empty')
})
afterAll(() => context.close())

/**
 * The console page with its modules given as source; a source that is a promise keeps the page waiting.
 * `asked` lists what the page has loaded so far.
 */
async function openConsole(
  modules: Record<string, string | Promise<string>>,
  before = '',
): Promise<{ page: Page; asked: string[] }> {
  const page = await context.newPage()
  onTestFinished(() => page.close())
  // The pages share one origin and so one storage; without clearing, a saved language or
  // appearance would reach the next test. The script runs before those of the page, and what a
  // test stores comes after the clearing.
  await page.addInitScript(`localStorage.clear(); ${before}`)
  // Sources of a test replace the defaults of the same path. A path in neither, such as
  // /rooms.css, is answered with an empty body.
  const served: typeof modules = {
    '/': assemble(resolve(import.meta.dirname, 'index.html')),
    '/i18n.js': runtime,
    '/storage.js': 'export const localState = {}',
    '/app.js': '',
    ...modules,
  }
  const asked: string[] = []
  await page.route('http://localhost/**', async route => {
    const { pathname } = new URL(route.request().url())
    asked.push(pathname)
    const kind = /\.(\w+)$/.exec(pathname)?.[1]?.replace('js', 'javascript') ?? 'html'
    const contentType = `text/${kind}; charset=utf-8`
    // A held answer may come due after its page has closed; the failure then must not end the run.
    await route.fulfill({ contentType, body: (await served[pathname]) ?? '' }).catch(() => {})
  })
  // Waiting for the load event would never end while a source is held back, so this returns as
  // soon as the answer to the page itself arrives.
  await page.goto('http://localhost/', { waitUntil: 'commit' })
  return { page, asked }
}

test.each([
  ['dark', 'dark', '#202020'],
  ['blue', 'light', '#f7f7f7'],
])('the mirrored appearance %s shows before any style sheet has come', async (saved, appearance, colour) => {
  // A promise that never settles keeps both sheets away for good. With a count of 0 style sheets,
  // the appearance and the colour can only come from the page itself.
  const never = new Promise<string>(() => {})
  const { page } = await openConsole(
    { '/appearance.css': never, '/styles.css': never },
    `localStorage.setItem('velarion-console-appearance', '${saved}')`,
  )
  await expect
    .poll(
      () =>
        page.evaluate(() => [
          document.documentElement.dataset.appearance,
          document.querySelector<HTMLMetaElement>('meta[name="theme-color"]')?.content,
          document.styleSheets.length,
        ]),
      patience,
    )
    .toEqual([appearance, colour, 0])
})

test('the words of the page are seen once they are translated, or when the start fails', async () => {
  const client = Promise.withResolvers<string>()
  const { page, asked } = await openConsole(
    { '/styles.css': pageStyles, '/storage.js': client.promise },
    "localStorage.setItem('velarion-console-language', 'ko')",
  )
  // Transparent words still count as visible for Playwright, so the test reads the fill colour of
  // the text instead.
  const ink = (part: string) => page.locator(part).evaluate(part => getComputedStyle(part).webkitTextFillColor)
  const clear = 'rgba(0, 0, 0, 0)'
  await expect.poll(() => asked, patience).toEqual(expect.arrayContaining(['/i18n-messages.js', '/storage.js']))
  for (const part of ['#workbench-toggle', '#search', '#preview-title']) expect(await ink(part)).toBe(clear)
  // A module that throws while it is evaluated fails the import, which is how these tests make a
  // start fail.
  client.resolve("throw new Error('资料库已损坏。')")
  await page.locator('#startup-help').waitFor()
  expect(await ink('#startup-message')).not.toBe(clear)
})

test('a slow start asks for help after twelve seconds and takes it back when it succeeds', async () => {
  const app = Promise.withResolvers<string>()
  const { page, asked } = await openConsole({ '/app.js': app.promise })
  await expect.poll(() => asked, patience).toContain('/app.js')
  // The clock stood still during loading, so 11.9 seconds stay below the limit of twelve and the
  // next 0.2 bring it to 12.1.
  await page.clock.fastForward(11_900)
  expect(await page.locator('#startup-help').isVisible()).toBe(false)
  await page.clock.fastForward(200)
  expect(await page.locator('#startup-message').innerText()).toMatch(/^en: 岚光投影启动超时。/)
  // The prefix shows that the language is in place although the app module is still on its way.
  expect(await page.locator('#reading-content').innerText()).toBe('en: 打开岚光投影后即可选段')
  app.resolve('')
  await page.locator('#startup-help').waitFor({ state: 'hidden' })
})

test('what is hidden at first comes after the first picture, and before the modules that look for it', async () => {
  const rooms = Promise.withResolvers<string>()
  // The app module looks for the room at once. Were it run before the markup is in the page,
  // querySelector would give null and the mark would never be set.
  const { page, asked } = await openConsole({
    '/rooms.html': rooms.promise,
    '/app.js': "document.querySelector('#room').dataset.found = 'yes'",
  })
  await page.locator('#console-header').waitFor()
  await expect.poll(() => asked, patience).toContain('/rooms.css')
  expect(await page.locator('dialog').count()).toBe(0)
  expect(asked).not.toContain('/app.js')
  rooms.resolve('<dialog id="room"></dialog>')
  // A dialog that is not open is invisible, so the test waits for it to be attached, not shown.
  await page.locator('#room[data-found]').waitFor({ state: 'attached' })
})

test('the columns stand empty until the start shows the saved mode, or says why it fails', async () => {
  const app = Promise.withResolvers<string>()
  const { page, asked } = await openConsole({ '/styles.css': pageStyles, '/app.js': app.promise })
  await expect.poll(() => asked, patience).toContain('/app.js')
  await page.getByRole('heading', { name: '投屏预览' }).waitFor()
  expect(await page.locator('#library-title').isVisible()).toBe(false)
  app.resolve("throw new Error('资料库已损坏。')")
  await page.getByText('经文未载入').waitFor()
})

test('a room that is chosen during the start opens with it', async () => {
  const app = Promise.withResolvers<string>()
  const { page, asked } = await openConsole({ '/app.js': app.promise })
  await expect.poll(() => asked, patience).toContain('/app.js')
  await page.getByRole('button', { name: '媒体' }).click()
  // The click above came before these listeners existed. The title can gain "media" only if the
  // page repeats the click once the starting mark is gone, which is why the listeners are added
  // first.
  app.resolve(`
    for (const room of ['bible', 'media']) {
      document.querySelector('#mode-' + room).addEventListener('click', () => { document.title += ' ' + room })
    }
    delete document.body.dataset.starting`)
  await expect.poll(() => page.title(), patience).toMatch(/ media$/)
  await page.getByRole('button', { name: '经文', exact: true }).click()
  // A later click adds its own room once, behind the first: the earlier choice is not repeated.
  expect(await page.title()).toMatch(/ media bible$/)
})

test('the status of the screens that was pressed during the start opens with it', async () => {
  const [rooms, app] = [Promise.withResolvers<string>(), Promise.withResolvers<string>()]
  const { page, asked } = await openConsole({ '/rooms.html': rooms.promise, '/app.js': app.promise })
  // This matches only while the popover is open, so a count of 0 also covers one that is present
  // but closed.
  const status = page.locator('#output-monitor:popover-open')
  await expect.poll(() => asked, patience).toContain('/rooms.html')
  // The button is pressed before the popover is in the page, so the wish has to outlast both the
  // markup and the app module.
  await page.click('#show-live')
  rooms.resolve('<div popover id="output-monitor">大屏待播</div>')
  await expect.poll(() => asked, patience).toContain('/app.js')
  expect(await status.count()).toBe(0)
  app.resolve('delete document.body.dataset.starting')
  await status.waitFor()
})

test('moving older data may take longer', async () => {
  const client = Promise.withResolvers<string>()
  const { page, asked } = await openConsole({ '/storage.js': client.promise })
  await expect.poll(() => asked, patience).toContain('/storage.js')
  await page.evaluate(() => document.documentElement.setAttribute('data-storage-migration', 'true'))
  // Five times the usual limit passes without a call for help, because the attribute is set on the
  // root element.
  await page.clock.fastForward(60_000)
  expect(await page.locator('#startup-help').isVisible()).toBe(false)
})

test('a failed start shows its reason, in Chinese while the language is not known', async () => {
  // In a replacement string "$&" stands for the matched text. The message must come through
  // unchanged, so the reason may not be put into its sentence as a plain replacement string.
  const { page } = await openConsole({ '/storage.js': "throw new Error('资料库 $& 已损坏。')" })
  await page.locator('#startup-help').waitFor()
  expect(await page.locator('#startup-message').innerText()).toBe(
    '岚光投影启动失败：资料库 $& 已损坏。 请重新打开页面。',
  )
  expect(await page.locator('#library-content').innerText()).toBe('经文未载入')
  // The time limit passes after the failure and must not replace the reason with the words for a
  // slow start.
  await page.clock.fastForward(12_000)
  expect(await page.locator('#startup-message').innerText()).toContain('启动失败')
})

test.each(['index', 'projection', 'reminder'])(
  'what fails in %s.html is told in words, and with its place',
  async name => {
    // The page under test takes the place of the console at /. Its console.error is replaced
    // beforehand, so that each argument lands in a list the test can read.
    const { page } = await openConsole(
      { '/': assemble(resolve(import.meta.dirname, `${name}.html`)) },
      'window.told = []; console.error = (...report) => told.push(...report)',
    )
    await page.waitForLoadState('domcontentloaded')
    const told = await page.evaluate(() => {
      reportError(new Error('no picture'))
      // The browser's own have no place.
      reportError(new DOMException('the screen may sleep', 'NotAllowedError'))
      return (window as unknown as { told: unknown[] }).told
    })
    expect(told).toContain('NotAllowedError: the screen may sleep')
    expect(told).toContainEqual(expect.stringMatching(/^Error: no picture\n +at /))
  },
)
