// What an operator sees of the host: the real program with its windows, displays and a second launch.
import { mkdirSync } from 'node:fs'
import { SourceMap } from 'node:module'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { crash, type Program, startProgram } from '../testing/program.ts'

const userGuideUrl = 'https://maker.example/guide'
/**
 * All tests but the last share this program and run in their order, so each finds the windows, the
 * selection and the crashes that the earlier ones left.
 */
let program: Program
let page: Page

beforeAll(async () => {
  program = await startProgram({
    // The bundle that Electron loads runs nowhere else here.
    entry: 'testing/electron-entry.ts',
    screens: '{0,0 1600x1000 workAreaTop=60 label=Booth}{1600,0 1920x1080 label=Hall}{3520,0 1280x720 label=Stage}',
    env: { HANXING_GUIDE_URL: userGuideUrl },
  })
  page = await program.console()
})
afterAll(() => program.close())

function status() {
  return page.evaluate(() => window.projectionWindowControl.status())
}

/** Chooses every display but the first, the last one for the stage, and shows the output. */
function showAll() {
  // With the three displays here the ids are those of Hall and Stage, and only Stage is given a
  // role by name.
  return page.evaluate(async () => {
    const { displays } = await window.projectionWindowControl.status()
    const ids = displays.slice(1).map(({ id }) => id)
    await window.projectionWindowControl.saveSelection(ids, { [ids.at(-1)!]: 'stage' })
    return window.projectionWindowControl.show()
  })
}

test('the console opens below the bar of the desktop', async () => {
  // The width of 1440 leaves 160 of the 1600, half of it on each side; the height is the 1000 of
  // the display less the 60 of the bar.
  expect(await program.windows()).toMatchObject([{ bounds: { x: 80, y: 60, width: 1440, height: 940 } }])
})

test('the program opens its console, and an output window on the other display', async () => {
  expect(await page.title()).toBe('岚光投影')
  // Nothing has been selected yet, so this also covers which display is taken by default: the size
  // and the left edge are Hall's.
  await page.evaluate(() => window.projectionWindowControl.show())
  const [output] = await program.outputs(1)
  expect(await output?.evaluate(() => [innerWidth, innerHeight, screenX])).toEqual([1920, 1080, 1600])
})

test('a handler in foreign markup never runs', async () => {
  // `click()` calls the handlers before it returns, so the title can be read at once. The element
  // keeps it after it has been removed.
  const title = await page.evaluate(() => {
    document.body.insertAdjacentHTML('beforeend', '<i title="as it was" onclick="this.title = \'taken\'"></i>')
    const foreign = document.body.lastElementChild as HTMLElement
    foreign.click()
    foreign.remove()
    return foreign.title
  })
  expect(title).toBe('as it was')
})

test('what a fault in a served script names leads to its source', async () => {
  // The code goes as a string, so the page itself resolves the import, against its own address.
  // The callback throws inside `write`, whose frame in the stack is then looked up in the map.
  const { stack, text } = await page.evaluate<{ stack: string; text: string }>(`import('/storage.js').then(
    async ({ storage }) => ({
      stack: await storage.write(() => { throw new Error('a fault') }).catch(({ stack }) => stack),
      text: await (await fetch('/storage.js.map')).text(),
    }))`)
  const [, line, column] = /Object\.write .*storage\.js:(\d+):(\d+)/.exec(stack) ?? []
  // A stack counts lines and columns from 1, `findEntry` from 0. If the frame isn't found, both
  // are NaN and the expectation fails.
  const place = new SourceMap(JSON.parse(text)).findEntry(Number(line) - 1, Number(column) - 1)
  expect(place).toMatchObject({ originalSource: '../../../../common/storage/client.ts', name: 'transaction' })
})

test('each chosen display is covered in its role, Escape puts all away and a restore brings all back', async () => {
  expect(await showAll()).toMatchObject({ status: 'visible', visible: [{}, {}] })
  // The console is a window too, so the outputs are picked by their page.
  const outputWindows = async () => (await program.windows()).filter(({ url }) => url.includes('projection.html'))
  expect(await outputWindows()).toMatchObject([
    { bounds: { x: 1600, width: 1920, height: 1080 }, fullScreen: true, muted: false },
    { bounds: { x: 3520, width: 1280, height: 720 }, fullScreen: true, muted: true },
  ])

  const [hall, stage] = await program.outputs(2)
  expect(new URL(stage!.url()).search).toBe('?role=stage')
  // The key is pressed on the stage alone, yet both windows must go; below, restoring the stage
  // alone must bring both back.
  await stage!.keyboard.press('Escape')
  await expect.poll(async () => (await status()).status).toBe('minimized')
  expect((await outputWindows()).map(({ minimized }) => minimized)).toEqual([true, true])
  await program.act('restore', stage!.url().replace('http://app.hanxing.localhost', 'hanxing://app'))
  await expect.poll(async () => (await status()).visible.length).toBe(2)
  expect((await outputWindows()).map(({ fullScreen }) => fullScreen)).toEqual([true, true])
  expect(await hall!.evaluate(() => innerWidth)).toBe(1920)
})

test('output pages save preferences but give no orders, and the console alone zooms', async () => {
  await showAll()
  const [output] = await program.outputs(2)
  // A refused preference comes back as an answer with an error, while a refused order rejects; its
  // message is caught so that all four answers arrive together.
  const answers = await output!.evaluate(async () => [
    typeof window.desktopUpdates,
    window.localPreferences.save('hanxing-test', 'kept'),
    window.localPreferences.save('other', 'lost'),
    await window.projectionWindowControl.close().catch(error => error.message),
  ])
  expect(answers).toEqual([
    'undefined',
    { ok: true },
    { ok: false, error: '无效的设置。', name: 'StorageError' },
    expect.stringMatching(/Invalid projection controller$/),
  ])
  // The starting console page sets its own saved zoom, maybe after ours.
  const zoomedWidth = () =>
    page.evaluate(() => {
      // The zoom is set again at each poll, so it wins even if the page's own comes in between. At
      // 150 percent the 1440 of the window become 960.
      window.consoleWindowControl.setZoom(150)
      return innerWidth
    })
  await expect.poll(zoomedWidth).toBe(960)
  expect(await output!.evaluate(() => innerWidth)).toBe(1920)
})

test('the system leaves the screens on for as long as they show something', async () => {
  await showAll()
  const [hall] = await program.outputs(2)
  // An init script only takes hold in a new document, hence the reload. The title changes after
  // the real request has been granted, so a refused lock would never show as `awake`.
  await hall!.addInitScript(() => {
    const { request } = WakeLock.prototype
    WakeLock.prototype.request = async function (type) {
      const lock = await request.call(this, type)
      document.title = 'awake'
      return lock
    }
  })
  await hall!.reload()
  await expect.poll(() => hall!.title()).toBe('awake')
  // A hidden page loses that. None is ever hidden here, so this one is told that it is seen again.
  await hall!.evaluate(() => {
    // Without the empty title the `awake` of the first lock would pass for that of the second.
    document.title = ''
    document.dispatchEvent(new Event('visibilitychange'))
  })
  await expect.poll(() => hall!.title()).toBe('awake')
})

test('an unplugged display closes its window, and has it again in its role under its new number', async () => {
  await showAll()
  await page.evaluate(() => {
    // The title is set only by what the host sends, so the poll below also proves that the console
    // is told without asking.
    window.projectionWindowControl.onStatus(({ visible }) => {
      document.title = `visible ${visible.length}`
    })
  })
  // Screens belong to the whole browser, not to a page, and Playwright's types don't know these
  // commands, hence the casts.
  const browser = await page.context().browser()!.newBrowserCDPSession()
  const { screenInfos } = (await browser.send('Emulation.getScreenInfos' as never)) as { screenInfos: { id: string }[] }
  await browser.send('Emulation.removeScreen' as never, { screenId: screenInfos.at(-1)!.id } as never)
  await expect.poll(() => page.title()).toBe('visible 1')
  await program.outputs(1)
  // Read while the display is missing: its entry must still be there, or the comparison at the end
  // has no second one.
  const before = (await status()).selection
  // The place, size and label of the display that was removed.
  const display = { left: 3520, top: 0, width: 1280, height: 720, label: 'Stage' }
  const { screenInfo } = (await browser.send('Emulation.addScreen' as never, display as never)) as {
    screenInfo: { id: string }
  }
  const id = Number(screenInfo.id)
  await expect.poll(async () => (await status()).visible.map(window => window.id)).toContain(id)
  const stage = (await program.outputs(2))[1]
  expect(new URL(stage!.url()).search).toBe('?role=stage')
  // Only the number of the second entry may change; its other values and the whole first entry
  // stay.
  expect((await status()).selection).toEqual([before![0], { ...before![1], id }])
})

test('a second copy hands its link to the running console and ends', async () => {
  // The listener is there before `ready()` is called, so a task that comes at once is heard too.
  await page.evaluate(() => {
    addEventListener('desktop-launch', event => {
      document.title = `task ${(event as CustomEvent).detail}`
    })
    window.desktopLaunchControl.ready()
    // Leads nowhere, so the page stays and stays ready.
    location.href = 'https://elsewhere.example/'
  })
  // Minimized first, so that the last expectation shows that the link brought the window back.
  await program.act('minimize', 'hanxing://app/')
  expect(await program.launch('velarion://workspace/quick')).toBe(0)
  await expect.poll(() => page.title()).toBe('task quick')
  const consoleWindow = (await program.windows()).find(({ url }) => url === 'hanxing://app/')
  expect(consoleWindow?.minimized).toBe(false)
})

test("the guide opens in the system's browser, and the console stays", async () => {
  // The selector leaves out a hidden button: then nothing is clicked, and the poll below fails.
  await page.evaluate(() => document.querySelector<HTMLElement>('#console-help-guide:not([hidden])')?.click())
  await expect.poll(() => program.opened()).toEqual([userGuideUrl])
  expect(new URL(page.url()).pathname).toBe('/')
})

test('a console whose page has crashed comes back, and the screens stay as they are', async () => {
  await showAll()
  // The first window is the console, which may change; the others are compared with what they were
  // before the crash.
  const screens = async () => (await program.windows()).slice(1)
  const before = await screens()
  await crash(page)
  // Playwright's own page counts as lost from here on.
  const session = await page.context().newCDPSession(page)
  // Shown as soon as the host has told of its screens.
  const expression = "document.querySelector('#console-version')?.hidden"
  // While the page or the element is missing this is undefined, and true while the version is
  // hidden; only false ends the wait.
  const isWaiting = async () => (await session.send('Runtime.evaluate', { expression })).result.value
  await expect.poll(isWaiting).toBe(false)
  expect(await screens()).toEqual(before)
})

test('what has crashed stands in the log with its time and its reason', async () => {
  // This is the crash of the console in the test before. A dot doesn't match a line break, so the
  // time and the reason must stand on the same line as the words.
  await expect.poll(program.errors).toMatch(/操作台已崩溃 .*\d:\d\d.* reason: 'crashed'/)
  // The outputs are still those that the test before has shown.
  const [hall] = await program.outputs(2)
  await crash(hall!)
  await expect.poll(program.errors).toMatch(/投影窗口已崩溃 Hall.* audience .*\d:\d\d.* reason: 'crashed'/)
})

test('closing the console ends the program with all its windows', async () => {
  // With both outputs open, the end of the program shows that they don't keep it running.
  await program.outputs(2)
  await program.act('close', 'hanxing://app/')
  expect(await program.ended()).toBe(0)
})

test('a library of a newer version is left alone and the start-up says why it ends', async () => {
  // A program of its own, since this one must end during its start, and on data that is laid down
  // beforehand.
  const refused = await startProgram({
    prepare({ data }) {
      mkdirSync(data, { recursive: true })
      const database = new DatabaseSync(join(data, 'library.sqlite'))
      // The version is higher than the program knows, and the table is one that it would not make
      // itself.
      database.exec('CREATE TABLE later (text TEXT); PRAGMA user_version = 2')
      database.close()
    },
  })
  await refused.ended()
  expect(refused.errors()).toContain('无法打开本机资料库')
  expect(refused.errors()).toContain('资料库版本高于当前软件，请使用较新版本打开。')
  const database = new DatabaseSync(join(refused.data, 'library.sqlite'))
  // `later` must be the only table: a start that had gone on to set up its own would have left
  // more.
  expect(database.prepare("SELECT name FROM sqlite_schema WHERE type = 'table'").all()).toEqual([{ name: 'later' }])
  database.close()
  await refused.close()
})
