/*
 * Drives a small host program through the page of its first window and checks what the layer over
 * Chromium does: values and messages across the bridge, requests, windows, displays, dialogs,
 * downloads and a second start. The tests share one program and one page, so what one of them
 * leaves behind meets the next. The host's log keeps growing, hence they search it or look at its
 * end instead of expecting it whole. Order matters too: windows are addressed by the number of
 * their opening, the console being 0, and later tests count the windows that earlier ones left
 * open.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Program, startProgram } from '../../../testing/program.ts'

/**
 * Four ways across: `ask` gives a promise, `tell` gets no answer, `wait` returns its answer
 * directly, and `follow` hears what the host pushes.
 */
interface HostBridge {
  ask(channel: string, ...args: unknown[]): Promise<unknown>
  tell(channel: string, ...args: unknown[]): void
  wait(channel: string, ...args: unknown[]): unknown
  follow(channel: string, listener: (...args: unknown[]) => void): void
}
/**
 * Exists in the page alone, so it can be used only inside functions given to `evaluate`.
 */
declare const host: HostBridge

let program: Program
let page: Page

beforeAll(async () => {
  program = await startProgram({ entry: 'testing/shell-host.ts' })
  page = await program.console()
})
afterAll(() => program.close())

/**
 * `evaluate` passes one argument, hence the list. Playwright serialises it in its own way, so a
 * test about exact values has to make them inside the page.
 */
const ask = (...args: [string, ...unknown[]]) => page.evaluate(args => host.ask(...args), args)
/**
 * Each entry is a list that begins with a window's number or with a word for its kind.
 */
const readLog = () => page.evaluate(() => host.wait('log') as unknown[][])

test('the process that the browser starts with paints the first page, and none stands by', async () => {
  const browser = await page.context().browser()?.newBrowserCDPSession()
  const processes = (await browser?.send('SystemInfo.getProcessInfo'))?.processInfo ?? []
  // A spare renderer would make this two. Without a browser session the list is empty, which fails
  // as well.
  expect(processes.filter(({ type }) => type === 'renderer')).toHaveLength(1)
})

test('values cross the bridge as a structured clone would carry them', async () => {
  const differences = await page.evaluate(async () => {
    // Plain JSON would lose or change most of these. The last one looks like the codec's own mark
    // and must still arrive as an ordinary object.
    const values: unknown[] = [
      undefined,
      null,
      Number.NaN,
      new Date(5),
      new Map([[1, { a: undefined }]]),
      new Set(['经']),
      { $shell: 'x' },
    ]
    // Above the codec's limit of 65,536 bytes, so these travel beside the text. The numbers wrap
    // at 256.
    const bytes = Uint8Array.from({ length: 300_000 }, (_, i) => i)
    // 4 bytes go inside the text, 400,000 beside it. The lone surrogate checks that a string which
    // is no valid Unicode survives.
    values.push(new Float32Array([0.5]), new Float32Array(100_000).fill(0.5), 'a\ud800')
    const asking = host.ask('echo', ...values, bytes)
    const sent = [...values, bytes.slice()]
    // The message must hold the bytes as they were when `ask` was called. If it still looked at
    // this buffer, zeros would come back and differ from the copy above.
    bytes.fill(0)
    const answer = (await asking) as { args: unknown[] }
    // The tag tells apart what JSON writes alike: NaN gives `[object Number]null`, null gives
    // `[object Null]null`. Maps and sets would both be `{}`, so their entries are shown.
    const show = (value: unknown): string =>
      value instanceof Map || value instanceof Set
        ? show([...value])
        : `${Object.prototype.toString.call(value)}${JSON.stringify(value)}`
    return sent.filter((value, i) => show(value) !== show(answer.args[i])).map(show)
  })
  expect(differences).toEqual([])
})

test('a failed request names its channel and the failure', async () => {
  await expect(ask('fail')).rejects.toThrow("Error invoking remote method 'fail': TypeError: 没有成功")
  // A channel without a handler has to reject; otherwise the page would wait for good.
  await expect(ask('nobody')).rejects.toThrow("No handler registered for 'nobody'")
})

test('the sender is the address that the page has at that moment', async () => {
  expect(await ask('echo')).toEqual({ args: [], from: 'hanxing://app/' })
  const changed = await page.evaluate(async () => {
    // Changes the address without loading anything, so an address remembered from the last load
    // would be out of date here.
    history.replaceState(null, '', '/?a#b')
    const answer = await host.ask('echo')
    // Later tests expect the plain address, for example as the referer.
    history.replaceState(null, '', '/')
    return answer
  })
  expect(changed).toEqual({ args: [], from: 'hanxing://app/?a#b' })
})

test('messages keep their order in both directions', async () => {
  const order = await page.evaluate(async () => {
    const seen: unknown[] = []
    // Listening starts before the request, since the host pushes 0, 1 and 2 before it answers.
    host.follow('pushed', value => seen.push(value))
    seen.push(await host.ask('push', 3))
    return seen
  })
  expect(order).toEqual([0, 1, 2, 'answer'])
  // A synchronous call travels on another road, yet must not overtake what was sent before it.
  const noted = await page.evaluate(() => {
    for (let i = 0; i < 50; i++) host.tell('note', 'order', i)
    return (host.wait('log') as unknown[][]).filter(([kind]) => kind === 'order').length
  })
  expect(noted).toBe(50)
})

test('neither a broken listener nor a stray request on the road of synchronous calls ends the host', async () => {
  const answers = await page.evaluate(async () => {
    const send = async (body?: string) => (await fetch('/.shell/sync', { method: 'POST', body: body ?? null })).status
    // No body, no JSON, JSON that is no object, and an object without the rest of a call.
    const statuses = [await send(), await send('text'), await send('null'), await send('{"kind":"sync"}')]
    await new Promise(resolve => {
      const picture = new Image()
      // An image is fetched by GET, without a body. No picture comes back, so the error is what
      // shows that an answer arrived.
      picture.onerror = resolve
      picture.src = '/.shell/sync'
    })
    host.tell('break')
    // The last `echo` proves that the host still answers after its listener has thrown.
    return [...statuses, host.wait('break'), await host.ask('echo', 1)]
  })
  expect(answers).toEqual([400, 400, 400, 400, undefined, { args: [1], from: 'hanxing://app/' }])
  expect(program.errors()).toContain('broken listener')
})

test('requests to the private origin keep their own address', async () => {
  const answer = await page.evaluate(async () =>
    (await fetch('/request?a=1', { method: 'POST', body: new Blob([new Uint8Array(3_000_000)]) })).json(),
  )
  expect(answer).toEqual({
    url: 'hanxing://app/request?a=1',
    method: 'POST',
    size: 3_000_000,
    origin: 'hanxing://app',
    referer: 'hanxing://app/',
  })
})

test('the page can be led away, open windows and see keys only as the host allows', async () => {
  await page.evaluate(() => {
    document.body.innerHTML = '<a href="https://example.org/x">1</a><a href="/guide" target="_blank">2</a><input>'
    window.addEventListener('keydown', event => host.tell('note', 'page saw', event.key))
  })
  await page.getByText('1').click()
  await page.getByText('2').click()
  // The host keeps Escape for itself, so the page may note only the `a` that follows.
  await page.locator('input').press('Escape')
  await page.locator('input').press('a')
  const log = await readLog()
  expect(log).toContainEqual([0, 'will-navigate', 'https://example.org/x'])
  expect(log).toContainEqual([0, 'open', 'hanxing://app/guide'])
  expect(log.filter(([kind]) => kind === 'page saw')).toEqual([['page saw', 'a']])
  expect(await program.windows()).toHaveLength(1)
  expect(page.url()).toMatch(/\/$/)
})

test('a window is placed, filled and zoomed by itself', async () => {
  // Begins at 1600 and ends at 1600 + 1920 = 3520, where the test of the displays later adds its
  // screen.
  await ask('open', { x: 1600, y: 0, width: 1920, height: 1080, frame: false, show: false }, 'hanxing://app/out')
  const out = await program.page('/out')
  const size = () => out.evaluate(() => [innerWidth, innerHeight, devicePixelRatio, document.visibilityState])
  // Opened with `show: false`, the page must nevertheless count as visible and have its full size.
  expect(await size()).toEqual([1920, 1080, 1, 'visible'])
  await ask('window', 1, 'showInactive')
  await ask('window', 1, 'setFullScreen', true)
  await ask('zoom', 1, 1.5)
  // 1920 / 1.5 = 1280 and 1080 / 1.5 = 720. The new size arrives some time after the call, hence
  // the polling.
  await expect.poll(size).toEqual([1280, 720, 1.5, 'visible'])
  // Both pages share one origin, so a zoom kept for each origin would have changed the console
  // too.
  expect(await page.evaluate(() => [innerWidth, innerHeight])).toEqual([1000, 700])
  await program.act('minimize', 'hanxing://app/out')
  // Output windows must keep drawing while they are minimised.
  const frames = await out.evaluate(
    () =>
      new Promise<number>(resolve => {
        // A page that has stopped drawing gets no animation frames; the promise would then stay
        // open and the test would time out.
        let count = 0
        const draw = () => (++count < 20 ? requestAnimationFrame(draw) : resolve(count))
        requestAnimationFrame(draw)
      }),
  )
  expect(frames).toBe(20)
  await program.act('restore', 'hanxing://app/out')
  await expect
    .poll(async () => (await readLog()).slice(-2))
    .toEqual([
      [1, 'minimize'],
      [1, 'restore'],
    ])
})

test('a page can object to its closing', async () => {
  await ask('open', {}, 'hanxing://app/edited')
  const edited = await program.page('/edited')
  await edited.evaluate(() => {
    window.onbeforeunload = () => 'unsaved'
  })
  await program.act('close', 'hanxing://app/edited')
  // Nothing announces a refused closing, so the window gets time in which it could wrongly
  // disappear.
  await sleep(300)
  // The console, `/out` from the test before, and `/edited`.
  expect(await program.windows()).toHaveLength(3)
  await edited.evaluate(() => {
    window.onbeforeunload = null
  })
  await program.act('close', 'hanxing://app/edited')
  await expect.poll(async () => (await program.windows()).length).toBe(2)
  expect(await readLog()).toContainEqual([2, 'closed'])
})

test('displays come and go', async () => {
  const ids = async () => ((await ask('shell', 'screen', 'getAllDisplays')) as { id: number }[]).map(({ id }) => id)
  const before = await ids()
  const client = await page.context().browser()?.newBrowserCDPSession()
  const { screenInfo } =
    (await client?.send('Emulation.addScreen', { left: 3520, top: 0, width: 800, height: 600 })) ?? {}
  // The new display comes last and carries the browser's own number for the screen.
  await expect.poll(ids).toEqual([...before, Number(screenInfo?.id)])
  await client?.send('Emulation.removeScreen', { screenId: screenInfo?.id ?? '' })
  await expect.poll(ids).toEqual(before)
  const log = (await readLog()).map(([event]) => event)
  // Exactly one event for each change: a stray `display-metrics-changed` would show up here.
  // Entries of windows begin with a number, hence `String`.
  expect(log.filter(event => String(event).startsWith('display-'))).toEqual(['display-added', 'display-removed'])
})

test('dialogs wait for the answer that comes from outside', async () => {
  // Not awaited yet, since the promise settles only after the answer further down.
  const save = ask('dialog', 'showSaveDialog', { defaultPath: 'a.lgflow' })
  await expect
    .poll(async () => (await program.dialogs()).at(-1))
    .toEqual({
      kind: 'save',
      options: { defaultPath: 'a.lgflow' },
    })
  await program.answer('/tmp/b.lgflow')
  expect(await save).toEqual({ canceled: false, filePath: '/tmp/b.lgflow' })
  // `null` stands for cancelling. It is given before the dialog is asked for, so it has to be kept
  // until then.
  await program.answer(null)
  expect(await ask('dialog', 'showOpenDialog', {})).toEqual({ canceled: true, filePaths: [] })
})

test('files that a page offers are saved, and none takes the place of another', async () => {
  await page.evaluate(() => {
    const addresses = ['first', 'second'].map(text => URL.createObjectURL(new Blob([text])))
    // Three downloads under one name: two from the page's memory, one answered by the host.
    for (const address of [...addresses, '/request']) {
      const link = document.createElement('a')
      link.href = address
      link.download = '歌单.txt'
      link.click()
    }
  })
  // The folder may not exist before the first file is saved.
  const files = () => (existsSync(program.downloads) ? readdirSync(program.downloads).sort() : [])
  await expect.poll(files).toEqual(['歌单 (1).txt', '歌单 (2).txt', '歌单.txt'])
  // Which text gets which name is left open, so the texts are compared sorted. The host's JSON
  // begins with a brace, which sorts after the letters.
  const texts = files().map(name => readFileSync(join(program.downloads, name), 'utf8'))
  expect(texts.sort()).toEqual(['first', 'second', expect.stringContaining('hanxing://app/request')])
})

test('a second start hands its arguments over and ends', async () => {
  expect(await program.launch('velarion://workspace/create')).toBe(0)
  // Read through the first program's page: the address has to arrive there, not in the start that
  // has ended.
  await expect.poll(readLog).toContainEqual(['second-instance', 'velarion://workspace/create'])
})

test('a file is shown in its folder, not opened', async () => {
  await ask('shell', 'shell', 'showItemInFolder', '/downloads/slides.pptx')
  // The file's own path in this list would mean that it had been opened.
  expect(await program.opened()).toEqual(['/downloads'])
})
