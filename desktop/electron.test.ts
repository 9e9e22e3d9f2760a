/*
 * Runs the host from `startElectron` and drives it from outside, through quits, display changes,
 * page events, downloads and requests, then reads what reached the fake windows, menus and
 * dialogs. Each test starts a host of its own, so counts and lists such as `fake.quits` and
 * `fake.dialogs` belong to that test alone. Effects that may come after an answer are polled; the
 * others must be there when the call or event returns.
 */
import { Hash } from 'node:crypto'
import { EventEmitter } from 'node:events'
import { writeFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { startElectron } from '../testing/electron-host.ts'
import { fakeDisplay } from '../testing/fake-shell.ts'

/**
 * The area begins 25 below the top, so a picture that kept to the work area would leave that strip
 * bare.
 */
const belowMenuBar = { x: 0, y: 25, width: 1920, height: 1055 }
const booth = fakeDisplay(1, 'Booth', 0, { workArea: belowMenuBar })
const hall = fakeDisplay(2, 'Hall', 1920, { workArea: { ...belowMenuBar, x: 1920 } })
const displays = [booth, hall]

test.each(['darwin', 'win32'] as const)('on %s nothing lies over the picture, until it is put away', async platform => {
  const { project, on } = await startElectron({ platform, displays })
  await project('show')
  expect(on(hall).covers(hall)).toBe(true)
  await project('minimize')
  // Leaving full screen may end later than the answer to `minimize`, hence the poll.
  await expect.poll(() => on(hall)).toMatchObject({ minimized: true, fullScreen: false, level: 'normal' })
  // A push goes on as soon as the window is said to be there.
  expect(await project('show')).toMatchObject({ status: 'visible', visible: [{ id: 2 }] })
  // "Visible" may be answered before the window covers the hall again, so this waits too.
  await expect.poll(() => on(hall).covers(hall)).toBe(true)
})

test('on macOS the picture follows its display to another size', async () => {
  const { fake, project, on } = await startElectron({ platform: 'darwin', displays })
  await project('show')
  const smaller = { ...hall, bounds: { ...hall.bounds, width: 1280, height: 720 } }
  // The list is replaced before the event goes out: whoever reads the displays in answer to it
  // finds the new size.
  fake.displays = [booth, smaller]
  fake.screen.emit('display-metrics-changed')
  expect(on(hall).covers(smaller)).toBe(true)
})

test.each([
  { platform: 'linux', keys: [] },
  { platform: 'win32', keys: [] },
  { platform: 'darwin', keys: ['Z', 'Shift+Z', 'X', 'C', 'V', 'A'] },
] as const)('on $platform no key of a menu ends a service', async ({ platform, keys }) => {
  const { fake } = await startElectron({ platform, displays, language: 'en' })
  // The whole list is compared, so an added shortcut fails here as well, such as one that closes
  // the console window.
  expect(fake.menus.keys()).toEqual(keys)
})

test('the menu bar of a Mac ends the program in the language of the interface', async () => {
  const { fake, consoleWindow } = await startElectron({ platform: 'darwin', displays, language: 'en' })
  expect(fake.menus.application?.find('Quit Velarion')).toBeDefined()
  fake.send(consoleWindow, 'storage:preference', ['hanxing-ui-language-v1', 'ko'])
  // With a label that isn't found, `?.` clicks nothing and the count below stays 0, so this also
  // proves that the menu followed the new language.
  fake.menus.application?.find('Velarion 종료')?.click?.()
  expect(fake.quits).toBe(1)
})

test('whoever quits with a draft that can not be saved keeps console and screens', async () => {
  const { fake, consoleWindow, project, on } = await startElectron({ platform: 'darwin', displays })
  await project('show')
  consoleWindow.page.refusesToLeave = true
  // `before-quit` holds the quit back and asks only the console to close. As its page refuses,
  // `closed` never comes, and that is what would close the outputs.
  fake.shell.app.quit()
  expect(on(hall).covers(hall)).toBe(true)
  consoleWindow.page.refusesToLeave = false
  fake.shell.app.quit()
  expect(fake.windows.every(window => window.destroyed)).toBe(true)
  // Now the console closes and takes the outputs with it, and `window-all-closed` quits once more.
  // Only that last quit finds no console and goes through, so three calls count as one.
  expect(fake.quits).toBe(1)
})

test('a right click offers what can be done with the text under it', async () => {
  const { fake, consoleWindow } = await startElectron({ platform: 'win32', displays, language: 'en' })
  const editFlags = { canCut: true, canCopy: true, canPaste: false, canSelectAll: true }
  const click = (isEditable: boolean, selectionText: string) =>
    consoleWindow.page.emit('context-menu', {}, { isEditable, selectionText, editFlags })
  click(false, '')
  // Checked before the other clicks, since the shown menus add up.
  expect(fake.menus.shown).toEqual([])
  click(true, '')
  click(false, 'Psalm')
  expect(fake.menus.shown).toHaveLength(2)
  // The first menu is that of the empty text field: its entries follow `editFlags`, so paste is
  // there but disabled.
  expect(fake.menus.shown[0]?.items).toEqual([
    { role: 'cut', label: 'Cut', enabled: true },
    { role: 'copy', label: 'Copy', enabled: true },
    { role: 'paste', label: 'Paste', enabled: false },
    { role: 'selectAll', label: 'Select all', enabled: true },
  ])
})

test('what a page hands out is saved at once, in the download folder and over no other file', async () => {
  const { fake } = await startElectron({ platform: 'darwin', displays })
  // The fake's download folder is `appData`, so the plain name is taken from the start.
  writeFileSync(join(fake.appData, '主日.hxslides'), '')
  const download = () => {
    const item = Object.assign(new EventEmitter(), { getFilename: () => '主日.hxslides', setSavePath: vi.fn() })
    fake.session.emit('will-download', {}, item)
    return { item, name: basename(item.setSavePath.mock.lastCall?.[0]) }
  }
  // The first gets (1) because of the file on disk. The second gets (2) although no file (1)
  // exists yet: that path is still under way.
  const [first, second] = [download(), download()]
  // Nothing was written, so once this one is done its name is free again, and the third download
  // gets (1).
  first.item.emit('done', {}, 'completed')
  expect([first.name, second.name, download().name]).toEqual([
    '主日 (1).hxslides',
    '主日 (2).hxslides',
    '主日 (1).hxslides',
  ])
  expect(fake.dialogs).toEqual([])
  second.item.emit('done', {}, 'interrupted')
  expect(fake.dialogs).toMatchObject([{ detail: join(fake.appData, second.name) }])
})

test('media keys stop no screen', async () => {
  const { fake } = await startElectron({ platform: 'win32', displays })
  expect(fake.switches.get('disable-features')).toContain('HardwareMediaKeyHandling')
})

test('a film that arrives in one piece lets others have their turn', async () => {
  const { fake } = await startElectron({ platform: 'win32', displays })
  const megabyte = 1024 * 1024
  let bytesInTurn = 0
  let most = 0
  const hashed = vi.spyOn(Hash.prototype, 'update')
  // Adds up the bytes hashed in one turn of the event loop. The first call of a turn schedules the
  // reset to 0, which runs only when the hashing lets go. Without a break, `most` would reach all
  // 8 MB.
  hashed.mockImplementation(function (this: Hash, bytes: unknown) {
    if (bytesInTurn === 0) setImmediate(() => (bytesInTurn = 0))
    bytesInTurn += (bytes as Uint8Array).byteLength
    most = Math.max(most, bytesInTurn)
    return this
  })
  // The prototype is shared by all hashes in this process, so the spy must not outlive the test.
  onTestFinished(() => hashed.mockRestore())
  const { status } = await fake.request('hanxing://app/storage/asset', {
    method: 'POST',
    headers: { 'Content-Type': 'application/octet-stream' },
    body: new Uint8Array(8 * megabyte),
  })
  expect(status).toBe(200)
  expect(most).toBeLessThanOrEqual(megabyte)
})
