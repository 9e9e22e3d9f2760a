// The console's frame as the operator meets it: modes, rail, search box, settings and links.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type { PartPage } from '../testing/browser.ts'
import type * as consoleEntry from '../testing/console-entry.ts'
import { openConsole } from '../testing/console-page.ts'
import { inputMethod } from '../testing/input-method.ts'

declare const part: typeof consoleEntry
/**
 * Like `part`, this exists in the page and can be used only inside functions passed to
 * `page.evaluate`. Each entry is a request to the host with its values, such as `['zoom', 100]`.
 */
declare const asked: [name: string, ...values: unknown[]][]

let opened: PartPage
let page: Page

beforeAll(async () => {
  // Neither saved value is usable. `sermons` is no known mode, and 125 lies between 80 and 150 but
  // is no multiple of 10, so `validZoom` answers 100.
  opened = await openConsole({
    preferences: { 'hanxing-console-mode-v1': '"sermons"', 'hanxing-console-zoom-v1': '125' },
  })
  page = opened.page
})
afterAll(() => expect(opened.errors).toEqual([]))
// Several tests resize the window, and all share one page. Mode, appearance and replaced functions
// are not reset, so the order of the tests matters.
beforeEach(() => page.setViewportSize({ width: 1440, height: 950 }))

const setMode = (mode: string) => page.evaluate(mode => part.setMode(mode as 'bible'), mode)
const focused = () => page.evaluate(() => document.activeElement?.id)

test('an unknown saved mode starts the presentations, an impossible zoom the normal one', async () => {
  const state = await page.evaluate(() => ({
    mode: part.consoleState.mode,
    pressed: document.querySelector('#console-navigation-items [aria-pressed="true"]')?.id,
    asked,
    savedZoom: part.localState.getItem('hanxing-console-zoom-v1'),
  }))
  // The saved 125 stays, because `setupConsoleZoom` applies the fallback without writing it.
  // `asked` is compared as a whole, so this has to run before tests that change the zoom.
  expect(state).toEqual({
    mode: 'presentation',
    pressed: 'mode-presentation',
    // The host hears of the launch bridge last.
    asked: [['zoom', 100], ['launch']],
    savedZoom: '125',
  })
})

test('a mode shows its own panes and is remembered; pressing it again only re-enters the presentations', async () => {
  await page.evaluate(() => {
    document.body.dataset.entered = ''
    // Counts the calls as one `x` each. The replacement is never undone and serves the later tests
    // too.
    part.consoleState.presentation!.enter = async () => {
      document.body.dataset.entered += 'x'
    }
  })
  await page.click('#mode-media')
  const shown = () =>
    page.evaluate(() => [...document.querySelectorAll('#console-library > .pane:not([hidden])')].map(each => each.id))
  expect(await shown()).toEqual(['media-library'])
  // The mode is stored as JSON, hence the quotes inside the string.
  await expect.poll(() => page.evaluate(() => part.localState.getItem('hanxing-console-mode-v1'))).toBe('"media"')
  expect(await page.isDisabled('#search')).toBe(true)
  await page.click('#mode-media')
  await page.click('#mode-presentation')
  await page.click('#mode-presentation')
  expect(await shown()).toEqual(['presentation-library'])
  // One `x` stands for the change from media to the presentations, the other for pressing the mode
  // that is already on.
  expect(await page.getAttribute('body', 'data-entered')).toBe('xx')
})

// The widths lie on both sides of two limits: from 1000 the rail is vertical, and from 1200 it has
// a toggle and may be wide. The last row also needs that no compact choice has been made before.
test.each([
  { width: 999, vertical: false, compact: 'true', toggle: false },
  { width: 1000, vertical: true, compact: 'true', toggle: false },
  { width: 1199, vertical: true, compact: 'true', toggle: false },
  { width: 1200, vertical: true, compact: 'false', toggle: true },
])('at $width px the rail stands as it should', async ({ width, vertical, compact, toggle }) => {
  await page.setViewportSize({ width, height: 900 })
  await expect.poll(() => page.isVisible('#console-navigation-toggle')).toBe(toggle)
  await expect.poll(() => page.getAttribute('#console-navigation', 'data-compact')).toBe(compact)
  await expect.poll(() => page.evaluate(() => document.body.classList.contains('desktop-navigation'))).toBe(vertical)
  // The brand is moved within the document, not just restyled: it belongs to the rail while that
  // is vertical and has another parent otherwise.
  const brandParent = await page.evaluate(() => document.querySelector('#console-brand')?.parentElement?.id)
  expect(brandParent === 'console-navigation').toBe(vertical)
})

test('the compact choice returns when the window is wide again, and the focus never stays on a hidden toggle', async () => {
  await page.setViewportSize({ width: 1600, height: 900 })
  await page.click('#console-navigation-toggle')
  await page.setViewportSize({ width: 1100, height: 900 })
  // The click left the focus on the toggle, which is hidden at 1100. It has to pass to the button
  // of the current mode, here still the one from the earlier test.
  await expect.poll(focused).toBe('mode-presentation')
  await page.setViewportSize({ width: 1600, height: 900 })
  await expect.poll(() => page.isVisible('#console-navigation-toggle')).toBe(true)
  expect(await page.getAttribute('#console-navigation', 'data-compact')).toBe('true')
  // Takes the compact choice back, so that the following tests find the wide rail.
  await page.click('#console-navigation-toggle')
})

test('arrows move along the rail without wrapping, and stay in it even at its end', async () => {
  await page.evaluate(() => {
    document.body.dataset.heard = ''
    // Hears only the keys that nobody stopped on their way up. The listener stays on the window,
    // and later tests empty `data-heard` and read it again. Without the empty start value, the
    // first key would be appended to the word `undefined`.
    window.addEventListener('keydown', event => {
      document.body.dataset.heard += event.key
    })
  })
  await page.focus('#mode-hymns')
  for (const [key, id] of [
    ['ArrowUp', 'mode-bible'],
    ['ArrowUp', 'mode-bible'],
    ['End', 'output-tools-button'],
    ['ArrowDown', 'output-tools-button'],
    ['Home', 'mode-bible'],
  ] as const) {
    await page.keyboard.press(key)
    expect(await focused()).toBe(id)
  }
  // This covers the two presses that move nothing as well: an arrow at either end must be
  // swallowed too.
  expect(await page.getAttribute('body', 'data-heard')).toBe('')
})

test('a notice that the mouse shows leaves the keys where they were, and a keyboard comes back to its entry', async () => {
  const text = page.locator('#output-notice-text')
  await page.focus('#mode-hymns')
  await page.click('#output-tools-button')
  await text.fill('请将手机调至静音')
  await page.click('#output-tools-save')
  // The mouse opened the notice, so the focus returns to where the keyboard was, not to the button
  // that was clicked. Opened with Space below, the same dialog returns it to its own button.
  await expect.poll(focused).toBe('mode-hymns')
  await page.focus('#output-tools-button')
  await page.keyboard.press('Space')
  await text.waitFor()
  await page.keyboard.press('Escape')
  await expect.poll(focused).toBe('output-tools-button')
})

test("a former service's notice goes off in a console that was left open, also when nothing gives it the focus", async () => {
  await page.click('#output-tools-button')
  await page.fill('#output-notice-text', '请移车')
  await page.click('#output-tools-save')
  const state = () => page.textContent('#output-tools-status')
  expect(await state()).toBe('已开启')
  await page.evaluate(() => {
    // `toDateString` drops the time of day, so the record carries a plain date three days before
    // today.
    const day = new Date(Date.now() - 3 * 86_400_000).toDateString()
    // Only the record is changed and no focus event is fired, so the notice has to go off without
    // one.
    part.outputState.sceneRecord = { active: false, ppt: null, day, ended: true }
  })
  await expect.poll(state).toBe('已关闭')
})

test('zoom steps by tens between its ends and is saved; the window itself is zoomed by the host', async () => {
  await page.click('#console-settings > summary')
  // None is set up.
  expect(await page.isHidden('#console-help-guide')).toBe(true)
  await page.focus('#console-zoom-in')
  // One press too many changes nothing.
  for (let step = 0; step < 6; step++) await page.keyboard.press('Enter')
  // Five steps of 10 lead from 100 to the limit of 150, where `setConsoleZoom` disables the
  // button. The sixth press meets it disabled.
  expect(await page.isDisabled('#console-zoom-in')).toBe(true)
  expect(await page.textContent('#console-zoom-reset')).toBe('150%')
  expect(await page.getAttribute('#console-zoom-reset', 'aria-label')).toBe('当前界面缩放 150%，恢复到 100%')
  // The button that went off has dropped the focus, but Escape still reaches the menu.
  await page.keyboard.press('Escape')
  expect(await page.isHidden('#console-settings-panel')).toBe(true)
  await page.click('#console-settings > summary')
  await page.click('#console-zoom-out')
  // One step down from 150 gives 140, which goes to the host as a number and into storage as a
  // string.
  expect(await page.evaluate(() => [asked.at(-1), part.localState.getItem('hanxing-console-zoom-v1')])).toEqual([
    ['zoom', 140],
    '140',
  ])
  await page.click('#console-zoom-reset')
  await page.keyboard.press('Escape')
})

test('the appearance is saved and mirrored; a failed save puts the old one back and says so', async () => {
  const appearance = () => page.getAttribute('html', 'data-appearance')
  await page.click('#console-settings > summary')
  // `force` skips Playwright's checks that the radio is visible and not covered by something else.
  await page.check('[name="console-appearance"][value="dark"]', { force: true })
  expect(await appearance()).toBe('dark')
  // This is the mirror in plain `localStorage`, written beside the preference itself.
  expect(await page.evaluate(() => localStorage.getItem('velarion-console-appearance'))).toBe('dark')
  // `applyAppearance` reads the colour from `--toolbar` after it has set the attribute. In the
  // opposite order this would still be the light one.
  expect(await page.getAttribute('meta[name="theme-color"]', 'content')).toBe('#202020')

  await page.evaluate(() => {
    const { save } = window.localPreferences
    // Refuses a single save: the real function is put back before the answer, so the next choice
    // is stored again. The refusal has to surface as an exception from `localState.setItem`, which
    // `setupAppearance` catches.
    window.localPreferences.save = () => {
      window.localPreferences.save = save
      return { ok: false, error: 'full', name: 'StorageError' }
    }
  })
  // The refused choice jumps back at once, so it can't be waited for.
  await page.click('[name="console-appearance"][value="light"]', { force: true })
  expect(await appearance()).toBe('dark')
  expect(await page.isChecked('[name="console-appearance"][value="dark"]')).toBe(true)
  expect(await page.textContent('#console-appearance-feedback')).toBe('外观设置保存失败，请重试。')
  await page.check('[name="console-appearance"][value="light"]', { force: true })
  expect(await appearance()).toBe('light')
  expect(await page.isHidden('#console-appearance-feedback')).toBe(true)
})

test('the settings menu closes like a menu and takes no other Escape handler along', async () => {
  const isOpen = () => page.evaluate(() => document.querySelector<HTMLDetailsElement>('#console-settings')?.open)
  const reopen = async () => {
    // A click on the summary toggles, so on an open menu it would close it.
    if (!(await isOpen())) await page.click('#console-settings > summary')
  }
  await reopen()
  await page.focus('#console-zoom-in')
  await page.evaluate(() => {
    document.body.dataset.heard = ''
  })
  await page.keyboard.press('Escape')
  expect(await isOpen()).toBe(false)
  // Filled by the window listener from the arrow key test, which must have run before. Escape may
  // close the menu but must not travel further.
  expect(await page.getAttribute('body', 'data-heard')).toBe('')
  expect(await page.evaluate(() => document.activeElement?.tagName)).toBe('SUMMARY')
  await reopen()
  // Focus that moves out closes the menu, and so does a click elsewhere, which is tried next.
  await page.focus('#show-live')
  expect(await isOpen()).toBe(false)
  await reopen()
  await page.click('#library-title')
  expect(await isOpen()).toBe(false)
})

test.each([
  { status: 'available', version: '2.0.0', text: '发现新版本 2.0.0。当前版本为 1.0.0。', download: true },
  { status: 'current', text: '当前已是最新版本（1.0.0）。', download: false },
  { status: 'error', text: '无法检查更新，请稍后重试。', download: false },
  { status: 'reject', text: '无法检查更新，请稍后重试。', download: false },
])('an update check that answers "$status" says so', async ({ status, version, text, download }) => {
  await page.evaluate(
    ({ status, version }) => {
      window.desktopUpdates = {
        check: async () => {
          if (status === 'reject') throw new Error('no host')
          // The cast only satisfies the type. `reject` never gets here, and `version` is undefined
          // in the rows that give none.
          return { status: status as 'error', version, currentVersion: '1.0.0' }
        },
        download: async () => false,
      }
    },
    { status, version },
  )
  // A click from code works whether or not the entry can be seen at this moment.
  await page.evaluate(() => document.querySelector<HTMLElement>('#check-for-update')?.click())
  await expect.poll(() => page.textContent('#update-check-feedback')).toBe(text)
  expect(await page.isVisible('#download-update')).toBe(download)
  if (download) {
    await page.click('#download-update')
    await expect.poll(() => page.textContent('#update-check-feedback')).toBe('无法打开下载链接，请重试。')
  }
  await page.click('#update-check-dialog footer > button')
  expect(await page.isHidden('#update-check-dialog')).toBe(true)
})

test('the search box waits for the typing and for the input method, and Escape empties it', async () => {
  await page.evaluate(() => {
    // Every search leaves its text and a semicolon, with an exclamation mark when the first hit is
    // to be selected as well. An empty search is thus a lone semicolon.
    const log = (entry: string) => {
      document.body.dataset.searched += `${entry};`
    }
    part.consoleState.hymnWorkspace!.search = (text, selectFirst) => log(selectFirst ? `${text}!` : text)
  })
  await setMode('hymns')
  const searched = () => page.getAttribute('body', 'data-searched')
  const restart = () =>
    page.evaluate(() => {
      document.body.dataset.searched = ''
    })
  await restart()
  // The key's name stands in the box, and a click on it leads there too.
  await page.click('#search-key', { force: true })
  expect(await focused()).toBe('search')
  // In one turn: on a busy machine real keys may lie further apart than the box waits.
  await page.evaluate(() => {
    const search = document.querySelector<HTMLInputElement>('#search')!
    // Three inputs in one turn may lead to one search only, for the last text.
    for (const text of ['a', 'ab', 'abc']) {
      search.value = text
      search.dispatchEvent(new Event('input'))
    }
  })
  await expect.poll(searched).toBe('abc;')

  await restart()
  const compose = (type: string) =>
    page.evaluate(type => document.querySelector('#search')?.dispatchEvent(new CompositionEvent(type)), type)
  await compose('compositionstart')
  await page.keyboard.type('d')
  await page.keyboard.press('Enter')
  // That nothing happens can't be polled for, so a fixed wait gives a wrong search the time to
  // appear. Neither the letter nor Enter may start one during the composition.
  await page.waitForTimeout(200)
  expect(await searched()).toBe('')
  await compose('compositionend')
  await expect.poll(searched).toBe('abcd;')

  await restart()
  await page.keyboard.press('Enter')
  // Read without polling: Enter searches at once and asks for the first hit.
  expect(await searched()).toBe('abcd!;')
  await page.keyboard.press('Escape')
  // Escape adds the lone semicolon of an empty search, since clearing the box must also clear its
  // results.
  expect(await searched()).toBe('abcd!;;')
  expect(await page.inputValue('#search')).toBe('')
  expect(await focused()).toBe('search')

  await page.evaluate(() => {
    document.body.dataset.heard = ''
  })
  // With the box already empty, Escape is no longer used up there and reaches the window.
  await page.keyboard.press('Escape')
  expect(await page.getAttribute('body', 'data-heard')).toBe('Escape')

  // A Korean input method keeps the syllable until the next key.
  await restart()
  const korean = await inputMethod(page)
  // Both steps belong to one syllable. The search has to come for the second without a further
  // key, and not for the first.
  for (const text of ['ㅅ', '사']) await korean.compose(text)
  await expect.poll(searched).toBe('사;')
})

test('the hymn filters tell what they leave out', async () => {
  await setMode('hymns')
  await page.click('#hymn-filter-toggle')
  await page.check('[name="hymn-search-content"][value="title"]')
  await page.check('[name="hymn-search-scope"][value="local"]')
  expect(await page.textContent('#hymn-filter-count')).toBe('2')
  expect(await page.getAttribute('#hymn-filter-toggle', 'aria-label')).toBe('筛选，仅歌名，仅当前诗集')
  expect(await page.getAttribute('#search', 'placeholder')).toBe('输入首号或歌名')
  await page.focus('#search')
  expect(await page.isHidden('#hymn-filter-panel')).toBe(true)
  // Leaves the console in this mode, which the next test expects at its start.
  await setMode('bible')
  expect(await page.getAttribute('#search', 'placeholder')).toBe('如 约 3 16 18，或经文关键词')
})

test('a link opens the presentations and their tool, but never during a service or behind a dialog', async () => {
  await page.evaluate(() => {
    const tool = document.querySelector('#presentation-create')!
    // The shallow clone drops the children and the listeners added from code. Its text is
    // therefore empty, and each press appends one `x`.
    tool.replaceWith(
      Object.assign(tool.cloneNode(), { onclick: ({ target }: Event) => (target as Element).append('x') }),
    )
  })
  const launch = (action: string) =>
    page.evaluate(action => {
      window.dispatchEvent(new CustomEvent('desktop-launch', { detail: action }))
      return [part.consoleState.mode, document.querySelector('#presentation-create')?.textContent]
    }, action)
  await page.evaluate(() => {
    // A running service refuses the link even while its window is minimized.
    part.outputState.sceneActive = true
    part.outputState.desktopState = { ...part.outputState.desktopState, status: 'minimized' }
  })
  expect(await launch('create')).toEqual(['bible', ''])
  await page.evaluate(() => {
    part.outputState.sceneActive = false
  })
  await page.click('#keyboard-shortcuts-open')
  expect(await launch('create')).toEqual(['bible', ''])
  await page.keyboard.press('Escape')
  expect(await focused()).toBe('keyboard-shortcuts-open')
  // Plain objects inherit a property of this name. As an unknown action it must open the
  // presentations without pressing a tool.
  expect(await launch('toString')).toEqual(['presentation', ''])
  expect(await launch('create')).toEqual(['presentation', 'x'])
})

test('a song that comes back late is followed only while it is on the screens, and a lost one is told', async () => {
  const followed = await page.evaluate(async () => {
    const song = { kind: 'hymn', songId: 's:1', songRevision: 'r', title: '晨光颂', format: 'lyrics' } as const
    // Keeps the first search open until the screens have moved on to another frame.
    const search = Promise.withResolvers<boolean>()
    const hymns = part.consoleState.hymnWorkspace!
    hymns.restore = () => search.promise
    // Both frames show the same song, so `frameId` alone tells them apart.
    part.outputState.sent = { ...song, frameId: 'first' }
    const first = part.showLiveSelection()
    part.outputState.sent = { ...song, frameId: 'second' }
    search.resolve(true)
    // The first call finds `second` on the screens when its search ends and gives false. The
    // second starts and ends with the same frame and gives true.
    const followed = [await first, await part.showLiveSelection()]
    hymns.restore = async () => false
    await part.restoreRecent({ ...song, id: 'recent' })
    part.outputState.sent = undefined
    return followed
  })
  expect(followed).toEqual([false, true])
  expect(await page.locator('#search-feedback').innerText()).toBe('这首诗歌已不在本机诗库中。')
})
