// The workbench drawer and the console's shortcuts, which depend on where it stands.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Verse } from '../common/frames/scripture.ts'
import type { PartPage } from '../testing/browser.ts'
import type * as consoleEntry from '../testing/console-entry.ts'
import { openConsole } from '../testing/console-page.ts'

declare const part: typeof consoleEntry

let page: Page
/**
 * Collects each page that open makes, so that the errors of all of them can be checked at the end.
 */
const pages: PartPage[] = []

/**
 * Without a layout the key is left out altogether, so the console starts from its defaults. Both
 * preferences are stored as JSON, hence the inner quotes around the mode.
 */
async function open(width: number, layout?: object, init?: string): Promise<Page> {
  const opened = await openConsole({
    width,
    init,
    preferences: {
      'hanxing-console-mode-v1': '"bible"',
      ...(layout && { 'hanxing-workbench-layout-v1': JSON.stringify(layout) }),
    },
  })
  pages.push(opened)
  return opened.page
}

beforeAll(async () => {
  page = await open(1440)
})
// Checks the errors after the last test, so an error that no single test looked at still fails the
// run.
afterAll(() => expect(pages.flatMap(({ errors }) => errors)).toEqual([]))

/**
 * Reads the drawer's place from the shared state and the classes of the body. Collapsed is asked
 * first, and it splits into the preview view and plain collapsed; an open drawer that is neither
 * docked nor an overlay fills the view.
 */
const place = (page: Page) =>
  page.evaluate(() => {
    const { classList } = document.body
    if (part.consoleState.monitorSettings.collapsed)
      return classList.contains('preview-view-open') ? 'preview' : 'collapsed'
    if (classList.contains('workbench-docked')) return 'docked'
    return classList.contains('workbench-overlay') ? 'overlay' : 'full'
  })
const saved = (page: Page) =>
  page.evaluate(() => JSON.parse(part.localState.getItem('hanxing-workbench-layout-v1') ?? 'null'))
const focused = (page: Page) => page.evaluate(() => document.activeElement?.id)
const resize = async (page: Page, width: number) => {
  await page.setViewportSize({ width, height: 950 })
  // Waits for a frame, so that the console has reacted to the new size before its place is read.
  await page.evaluate(() => new Promise(requestAnimationFrame))
}

/**
 * The tests share one page and leave it at different widths, so those that need a docked drawer
 * set it up here. At 1600 px there is room for the drawer even with the words of the rail.
 */
async function openDocked(): Promise<void> {
  await resize(page, 1600)
  await page.evaluate(() => part.setMonitorCollapsed(false))
  expect(await place(page)).toBe('docked')
}

test('the drawer docks only where enough content is left, else it lies over the content', async () => {
  expect(await place(page)).toBe('collapsed')
  await page.click('#workbench-toggle')
  expect(await place(page)).toBe('overlay')
  // The focus must not stay behind in what the drawer covers.
  expect(await focused(page)).toBe('monitor-close')
  expect(await page.evaluate(() => document.querySelector<HTMLElement>('#console-content')?.inert)).toBe(true)
  await page.evaluate(() => document.querySelector<HTMLElement>('#output-monitor')?.showPopover())
  // The first Escape closes only the popover, and the second one the drawer. If one press did
  // both, the place would already be collapsed here.
  await page.keyboard.press('Escape')
  expect(await place(page)).toBe('overlay')
  await page.keyboard.press('Escape')
  expect(await place(page)).toBe('collapsed')
  expect(await focused(page)).toBe('workbench-toggle')

  // Beside the content as soon as that keeps its 1000 px: with the words of the rail, or without them.
  const compactRail = () => page.getAttribute('#console-navigation', 'data-compact')
  await page.click('#workbench-toggle')
  // One pixel decides: the drawer's 400 and the content's 1000 leave 152 for the rail at 1552, and
  // 151 is too little for its words.
  for (const [width, expected] of [
    [1551, 'overlay'],
    [1552, 'docked'],
  ] as const) {
    await resize(page, width)
    expect([await place(page), await compactRail()]).toEqual([expected, 'false'])
  }
  const content = (await page.locator('#console-projection').boundingBox())!
  // The content ends where the drawer begins: 1552 - 400 = 1152.
  expect(Math.round(content.x + content.width)).toBe(1152)
  // A docked drawer covers nothing, so Escape leaves it open.
  await page.keyboard.press('Escape')
  expect(await place(page)).toBe('docked')
  await page.click('#console-navigation-toggle')
  // 1446 - 400 - 1000 leaves 46 for the rail, which is enough only without its words. Bringing the
  // words back therefore turns the docked drawer into an overlay.
  await resize(page, 1446)
  expect([await place(page), await compactRail()]).toEqual(['docked', 'true'])
  await page.click('#console-navigation-toggle')
  expect(await place(page)).toBe('overlay')
  await page.click('#output-tools-button')
  expect(await place(page)).toBe('collapsed')
  // The page that the entry has opened keeps the keyboard out of what lies behind it.
  expect(await page.evaluate(() => document.querySelector<HTMLElement>('#console-content')?.inert)).toBe(true)
  await page.keyboard.press('Escape')
  expect(await page.evaluate(() => document.querySelector<HTMLElement>('#console-content')?.inert)).toBe(false)
})

test.each([
  ['a laptop', 1440, 0],
  ['a wide screen', 1600, 400],
])('at the start the drawer stands in its place at once on %s', async (_, width, room) => {
  // The script measures in the first frame that has the drawer, so one that slides or jumps into
  // place later would give another number. On the laptop it takes no room; at 1600 it is docked
  // with its default 400.
  const page = await open(
    width,
    undefined,
    `requestAnimationFrame(function look() {
      const drawer = document.querySelector('#operator-monitor-shell')
      if (drawer) window.firstRoom = innerWidth - drawer.getBoundingClientRect().left
      else requestAnimationFrame(look)
    })`,
  )
  await expect.poll(() => page.evaluate('window.firstRoom')).toBe(room)
})

test('a narrow console has views of its own and keeps the wide one as it was', async () => {
  await openDocked()
  await resize(page, 900)
  expect(await place(page)).toBe('collapsed')
  await page.click('#console-view-workbench')
  expect(await place(page)).toBe('full')
  // The field is enabled by hand so that it can be filled.
  await page.evaluate(() => {
    document.querySelector<HTMLInputElement>('#search')!.disabled = false
  })
  // What the search finds stands in the content.
  await page.fill('#search', 'john')
  expect(await place(page)).toBe('collapsed')
  await page.fill('#search', '')
  // Narrow views come and go without touching the stored layout, which still says that the wide
  // drawer is open.
  await expect.poll(async () => (await saved(page))?.collapsed).toBe(false)

  await resize(page, 600)
  // The padding makes the content long enough to scroll to 700.
  await page.evaluate(() => {
    document.querySelector<HTMLElement>('#console-library')!.style.paddingBottom = '3000px'
    window.scrollTo(0, 700)
  })
  await page.click('#console-view-preview')
  expect([await place(page), await page.evaluate(() => window.scrollY)]).toEqual(['preview', 0])
  await page.click('#console-view-content')
  // The preview starts at the top, and coming back to the content restores its own position.
  expect([await place(page), await page.evaluate(() => window.scrollY)]).toEqual(['collapsed', 700])
  await page.click('#console-view-preview')
  await page.click('#mode-presentation')
  expect(await place(page)).toBe('collapsed')
  // The drawer comes back docked because its wide state was kept, though it last stood collapsed
  // in the narrow view.
  await resize(page, 1600)
  await expect.poll(() => place(page)).toBe('docked')
})

test('the slide booth takes the room of an open drawer for a while, and nothing of it is remembered', async () => {
  await openDocked()
  // While the booth is on, a drawer that is opened lies over the content, even at a width where it
  // would otherwise dock.
  await page.evaluate(() => part.syncBoothLayout(true))
  expect(await place(page)).toBe('collapsed')
  await page.click('#workbench-toggle')
  expect(await place(page)).toBe('overlay')
  await page.evaluate(() => part.syncBoothLayout(false))
  expect(await place(page)).toBe('docked')
  // Now the drawer is closed by hand before the booth begins, so it must stay closed afterwards.
  // The stored value comes from this click and not from the booth.
  await page.click('#workbench-toggle')
  await page.evaluate(() => part.syncBoothLayout(true))
  await page.evaluate(() => part.syncBoothLayout(false))
  expect(await place(page)).toBe('collapsed')
  await expect.poll(async () => (await saved(page))?.collapsed).toBe(true)
})

test('dragging the edge to the left widens the drawer within its limits', async () => {
  // Both widths lie outside the limits: 900 is drawn as 640, and 5 becomes 260 once the layout is
  // saved.
  const page = await open(1900, {
    collapsed: false,
    layouts: { comfortable: { width: 900 }, compact: { width: 5 } },
  })
  const width = () => page.evaluate(() => document.querySelector<HTMLElement>('#operator-monitor-shell')?.offsetWidth)
  expect(await width()).toBe(640)
  await page.focus('#monitor-resize')
  await page.keyboard.press('ArrowRight')
  expect(await width()).toBe(630)
  const edge = (await page.locator('#monitor-resize').boundingBox())!
  // The edge is grabbed 2 px inside, and the width follows the distance moved: 630 - 100 = 530. At
  // 702 it would be 630 - 700 = -70, so the lower limit of 260 holds.
  await page.mouse.move(edge.x + 2, 400)
  await page.mouse.down()
  await page.mouse.move(edge.x + 102, 400)
  expect(await width()).toBe(530)
  await page.mouse.move(edge.x + 702, 400)
  await page.mouse.up()
  expect(await width()).toBe(260)
  expect(await saved(page)).toEqual({
    collapsed: false,
    mode: 'comfortable',
    layouts: { compact: { width: 260 }, comfortable: { width: 260 } },
  })
  // Back at the default there is nothing left to reset, so the button goes too.
  await page.click('#monitor-reset-width')
  expect(await width()).toBe(400)
  expect(await page.isVisible('#monitor-reset-width')).toBe(false)

  // Over the content the drawer has its edge at the same place.
  await resize(page, 1339)
  expect(await place(page)).toBe('overlay')
  const handle = (await page.locator('#monitor-resize').boundingBox())!
  await page.mouse.move(handle.x, 400)
  await page.mouse.down()
  await page.mouse.move(handle.x + 100, 400)
  await page.mouse.up()
  expect([Math.round(handle.x / 10), await width()]).toEqual([94, 300])
})

test('an Enter that is held presses its button once', async () => {
  await openDocked()
  const toggle = page.locator('#workbench-toggle')
  await toggle.focus()
  // Pressing down again without letting go counts as a repeat. Four toggles would leave the drawer
  // open as it was, so only a single one ends in false.
  for (let repeat = 0; repeat < 4; repeat++) await page.keyboard.down('Enter')
  await page.keyboard.up('Enter')
  expect(await toggle.getAttribute('aria-expanded')).toBe('false')
})

test('who scrolls on over a number that was just typed keeps it, and its field the keys', async () => {
  await openDocked()
  await page.click('#mode-countdown')
  await page.click('#countdown-create-empty')
  const minutes = page.locator('#countdown-minutes')
  await minutes.fill('10')
  await minutes.hover()
  await page.mouse.wheel(0, 100)
  await expect.poll(() => minutes.isEditable()).toBe(true)
  // Reaching 11 proves two things: the wheel left the 10 alone, and the field still had the focus.
  await page.keyboard.press('ArrowUp')
  expect(await minutes.inputValue()).toBe('11')
  // Leaves the countdown's editor and discards the change, so the next test finds the shared page
  // free.
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: '放弃修改' }).click()
})

test('shortcuts act once, in the right place, and rest behind dialogs and input methods', async () => {
  await openDocked()
  // The actions are replaced by entries in a log on the body, so a test reads which ones a key has
  // set off, and in what order. Two more data attributes steer what advanceDocument and current
  // answer.
  await page.evaluate(() => {
    part.setMode('bible')
    const log = (entry: string) => {
      document.body.dataset.done = `${document.body.dataset.done ?? ''}${entry};`
    }
    const { liveAssistant, presentation } = part.consoleState
    Object.assign(liveAssistant!, {
      openScripture: () => log('lookup'),
      moveStep: (direction: number) => log(`cue${direction}`),
      projectScripturePreview: () => log('assistant push'),
      advanceDocument: () => document.body.dataset.takes === 'yes',
    })
    const verse = { id: 'JOH', bookName: '约翰福音', chapter: 3, number: 16, text: '', index: 0 } as Verse
    Object.assign(part.panelState.preview, { groups: [[verse]], ranges: [{ from: 0, to: 0 }] })
    part.drawNow()
    part.screens.send = () => {
      log('push')
      // The promise never settles, so a sending that has begun stays under way for the rest of the
      // test.
      return new Promise(() => {})
    }
    Object.assign(presentation!, {
      current: () => ({ kind: 'presentation', ...JSON.parse(document.body.dataset.show ?? '{}') }),
      step: (direction: number) => log(`page${direction}`),
    })
    const search = document.querySelector<HTMLInputElement>('#search')!
    search.disabled = false
    search.value = 'john'
  })
  // Empties the log, presses the keys one after another and returns what they did. Called without
  // keys it only empties the log.
  const done = async (...keys: string[]) => {
    await page.evaluate(() => {
      document.body.dataset.done = ''
    })
    for (const key of keys) await page.keyboard.press(key)
    return page.getAttribute('body', 'data-done')
  }

  expect(await done('Control+k')).toBe('')
  expect(await focused(page)).toBe('search')
  expect(await page.evaluate(() => getSelection()?.toString())).toBe('john')
  expect(await done('Alt+Enter')).toBe('push;')
  // In a text field this combination selects text, so it must not move the cue there.
  expect(await done('Alt+Shift+ArrowRight')).toBe('')
  await page.focus('#mode-bible')
  expect(await done('Alt+Shift+ArrowRight', 'Alt+Shift+ArrowLeft')).toBe('cue1;cue-1;')
  expect(await done('ArrowRight')).toBe('')

  await resize(page, 900)
  await page.click('#console-view-workbench')
  // With the drawer filling the view the search field is out of sight, so the same key opens the
  // drawer's lookup instead.
  expect(await done('Control+k')).toBe('lookup;')
  await page.click('#console-view-content')
  await resize(page, 1600)
  await page.focus('#mode-bible')

  await page.keyboard.down('Alt')
  await page.keyboard.down('Enter')
  // Drops the entry of the first press. The keys are still down, so the next Enter is a repeat,
  // and it must add nothing.
  expect(await done()).toBe('')
  await page.keyboard.down('Enter')
  expect(await page.getAttribute('body', 'data-done')).toBe('')
  await page.keyboard.up('Enter')
  await page.keyboard.up('Alt')

  await page.focus('#monitor-close')
  expect(await done('Alt+Enter')).toBe('assistant push;')
  // While something is being sent the lookup's button rests, and the focus is nowhere.
  await page.click('#assistant-find-scripture')
  await page.focus('#assistant-find-scripture')
  await page.evaluate(() => {
    const state = part.scripturePreviewState()
    // Not awaited, since the sending never ends. The button is disabled meanwhile and loses the
    // focus to the body, whose id is empty.
    void part.consoleState.liveAssistant!.projectScripture({ kind: 'scripture', title: '约翰福音 3:16', state })
  })
  await expect.poll(() => focused(page)).toBe('')
  expect(await done('Alt+Enter')).toBe('')

  await page.focus('#monitor-close')
  await page.evaluate(() => part.setMode('presentation'))
  // With the focus in the drawer the arrow doesn't turn pages; from the rail it does.
  expect(await done('ArrowRight')).toBe('')
  await page.focus('#mode-bible')
  expect(await done('PageDown', 'ArrowLeft', 'Control+k')).toBe('page1;page-1;lookup;')
  await page.focus('#mode-bible')
  expect(await done()).toBe('')
  for (let repeat = 0; repeat < 4; repeat++) await page.keyboard.down('PageDown')
  await page.keyboard.up('PageDown')
  expect(await page.getAttribute('body', 'data-done'), 'held').toBe('page1;')
  // A text field needs the arrows for its cursor and keeps them. As a checkbox the same element
  // has no use for them, and the page turns.
  await page.evaluate(() => document.querySelector('#presentation-library')?.append(document.createElement('input')))
  await page.focus('#presentation-library > input')
  expect(await done('ArrowRight')).toBe('')
  await page.evaluate(() => document.querySelector('#presentation-library > input')?.setAttribute('type', 'checkbox'))
  expect(await done('ArrowRight')).toBe('page1;')
  await page.evaluate(() => {
    document.body.dataset.takes = 'yes'
  })
  // The assistant reports that it has taken the step itself, so the presentation must not turn a
  // page as well.
  expect(await done('ArrowRight')).toBe('')
  await page.evaluate(() => {
    document.body.dataset.show = '{"showPages":[2]}'
  })
  // The assistant would still take the step, but with showPages set the key goes to the
  // presentation.
  expect(await done('ArrowRight')).toBe('page1;')

  await page.click('#keyboard-shortcuts-open')
  const listed = await page.locator('#keyboard-shortcuts-dialog p').allTextContents()
  // Label and keys run together because the text is read without its layout. Only these four have
  // to be among the entries.
  expect(listed).toEqual(
    expect.arrayContaining([
      '上屏预览内容Alt + Enter',
      '选择第 1–9 屏Alt + 1 – 9',
      '滚动诗歌↑ ↓',
      '显示／关闭通知Shift + F8',
    ]),
  )
  expect(await done('ArrowRight', 'Control+k', 'Alt+Enter')).toBe('')
  await page.keyboard.press('Escape')
  // The class alone marks the flow workspace as open, and that is enough to silence the shortcuts.
  await page.evaluate(() => document.body.classList.add('flow-workspace-open'))
  expect(await done('ArrowRight', 'Control+k')).toBe('')
})
