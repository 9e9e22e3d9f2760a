/*
 * Runs the start-up of the desktop host against a fake shell and temporary folders, and checks
 * what the operator meets: windows, dialogs, quits and the data left on disk. A test prepares its
 * library through createStorage or by writing files, closes it, and then lets the start helper
 * bring up a host on the same folders. What the host has kept is read back from the disk after it
 * has ended, since the library belongs to the host until then. The daily copy is also tested
 * without a start-up, by a direct call on a fake host.
 */
import { copyFileSync, existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { expect, onTestFinished, test, vi } from 'vitest'
import { nextTurn, openFakeHost, pretendPlatform, temporaryFolder } from '../testing/fake-host.ts'
import { createFakeShell, type FakeShell, fakeDisplay } from '../testing/fake-shell.ts'
import { backUpDaily } from './daily-backup.ts'
import { startHost } from './desktop.ts'
import { serviceConfiguration } from './service-config.ts'
import type { Shell } from './shell/api.ts'
import { createStorage } from './storage-host.ts'
import { dailyCopies } from './storage-room.ts'

const userGuideUrl = 'https://maker.example/guide'

/** Starts a host on its own folders; `change` puts other members into the shell first. */
async function start(
  folders: { appData: string; data?: string },
  change: (shell: Shell, fake: FakeShell) => void = () => {},
) {
  // The host learns its data directory from the environment, so this has to be set before it
  // starts.
  vi.stubEnv('HANXING_DATA_DIR', folders.data ?? '')
  onTestFinished(() => void vi.unstubAllEnvs())
  const fake = createFakeShell([fakeDisplay(1, 'Booth', 0), fakeDisplay(2, 'Hall', 1920)])
  fake.appData = folders.appData
  // Has to come before startHost, so that the very first calls of the start-up already meet the
  // replaced members.
  change(fake.shell, fake)
  startHost(fake.shell, { ...serviceConfiguration, userGuideUrl })
  // A start that failed has no window, and a test may have closed its own already.
  onTestFinished(() => fake.windows[0]?.destroy())
  // The start-up goes on after startHost returns. It has come to an end, good or bad, as soon as
  // there is a window or a quit: a failed start counts 0 + 1.
  await expect.poll(() => fake.windows.length + fake.quits).toBeGreaterThan(0)
  await nextTurn()
  return fake
}

/**
 * Opens the library a second time, on its own. The tests call it when the host has quit, and close
 * it again so that another start can follow.
 */
function read(directory: string, key: string): unknown {
  const library = createStorage({ directory })
  const value = library.get('preferences', key)
  library.close()
  return value
}

test('a second copy ends before it touches any data', async () => {
  const appData = temporaryFolder()
  const fake = await start({ appData }, ({ app }) => {
    app.requestSingleInstanceLock = () => false
  })
  expect(fake).toMatchObject({ quits: 1, windows: [] })
  // The user folder itself is made, or reading it would throw, but nothing has been put into it.
  expect(readdirSync(join(appData, 'languang-projection-saas'))).toEqual([])
})

test("the older selection file counts at a library's first start only", async () => {
  const [appData, data] = [temporaryFolder(), temporaryFolder()]
  const folder = join(appData, 'languang-projection-saas')
  const saveOlder = (text: string) => writeFileSync(join(folder, 'projection-displays.json'), text)
  mkdirSync(folder)
  saveOlder('[{"id":2,"name":"Hall"}]')
  const first = await start({ appData, data })
  expect(await first.send(first.windows[0]!, 'projection:control', ['status'])).toMatchObject({ targetIds: [2] })
  first.windows[0]!.close()
  expect(first.quits).toBe(1)
  // The file now names another display than the library does. The second start must keep display 2
  // from the first one.
  saveOlder('[{"id":1,"name":"Booth"}]')
  const second = await start({ appData, data })
  second.windows[0]!.close()
  expect(read(data, 'projection-displays')).toEqual([{ id: 2, name: 'Hall' }])
  // The library went to the data directory, not beside the older file.
  expect(existsSync(join(folder, 'library.sqlite'))).toBe(false)
})

// An id that isn't a whole number, an empty list, an entry without a name, broken JSON, and no
// file at all.
test.each(['[{"id":1.5,"name":"Hall"}]', '[]', '[{"id":2}]', '{', undefined])(
  'the older selection %s means that the host chooses',
  async text => {
    const appData = temporaryFolder()
    const folder = join(appData, 'languang-projection-saas')
    mkdirSync(folder)
    if (text) writeFileSync(join(folder, 'projection-displays.json'), text)
    const fake = await start({ appData })
    fake.windows[0]!.close()
    // Null means that nothing was stored, so an unusable file isn't taken for a choice of the
    // operator.
    expect(read(folder, 'projection-displays')).toBeNull()
  },
)

test('a start-up that fails says so, keeps the data and ends', async () => {
  const data = temporaryFolder()
  const library = createStorage({ directory: data })
  // The saved language makes the failure speak English below, which shows that the library had
  // been read before the start broke off.
  library.commit([{ space: 'preferences', key: 'hanxing-ui-language-v1', type: 'put', value: 'en' }])
  library.close()
  const fake = await start({ appData: temporaryFolder(), data }, ({ protocol }) => {
    // Fails late in the start-up, when the library is already open.
    protocol.handle = () => {
      throw new Error('scheme taken')
    }
  })
  expect(fake.dialogs).toEqual([
    {
      title: 'Unable to open the local library',
      content: expect.stringMatching(/^scheme taken\nYour data has not been deleted\./),
    },
  ])
  expect(fake).toMatchObject({ quits: 1, windows: [] })
  expect(read(data, 'hanxing-ui-language-v1')).toBe('en')
})

test('a browser that does not start is told by its name, and nobody is sent to the backups', async () => {
  const fake = await start({ appData: temporaryFolder() }, ({ app }) => {
    app.whenReady = () => Promise.reject(new Error('Chromium is missing'))
  })
  // The exact content matters: the error's own message and no line about backups, as the library
  // has nothing to do with this failure.
  expect(fake).toMatchObject({
    quits: 1,
    windows: [],
    dialogs: [{ title: '岚光投影', content: 'Chromium is missing' }],
  })
})

test('a start-up without room names the disk and advises no backup', async () => {
  const [appData, data] = [temporaryFolder(), temporaryFolder()]
  // SQLite's own code for a full disk goes with the error, as it would on a real one.
  const full = Object.assign(new Error('database or disk is full'), { errcode: 13 })
  const boxes = [
    await start({ appData, data }, ({ app }) => {
      // The first start fails at the lock and the second at the protocol, after the library was
      // opened. So the first message names the user folder and the second the data directory.
      app.requestSingleInstanceLock = () => {
        throw full
      }
    }),
    await start({ appData, data }, ({ protocol }) => {
      protocol.handle = () => {
        throw full
      }
    }),
  ].map(({ dialogs }) => dialogs.map(box => (box as { content: string }).content))
  const message = '本机存储空间不足，请清理后重试。'
  expect(boxes).toEqual([[`${message}\n${join(appData, 'languang-projection-saas')}`], [`${message}\n${data}`]])
})

test('with a damaged library the console opens, and the operator hears what to do', async () => {
  const data = temporaryFolder()
  const library = createStorage({ directory: data })
  const keys = ['projection-displays', 'projection-display-roles', 'hanxing-console-appearance-v1']
  library.commit(keys.map(key => ({ space: 'preferences', key, type: 'put', value: null })))
  // Made while the records are still whole, and dated long ago so that a copy for today would be
  // due.
  const copy = await library.backupNow('2020-01-01')
  library.close()
  const file = new DatabaseSync(library.path)
  // The file remains a sound SQLite database, but no value in it is valid JSON any more. It can be
  // opened, and the damage shows only when a record is read.
  file.exec("UPDATE records SET value = '{'")
  file.close()
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const fake = await start({ appData: temporaryFolder(), data })
  // Three preferences are damaged, yet the operator gets a single warning.
  await expect.poll(() => fake.dialogs).toHaveLength(1)
  expect(fake.dialogs).toMatchObject([
    { type: 'warning', message: '本机资料库有损坏，请从备份恢复。', detail: expect.stringContaining(data) },
  ])
  // The damaged library was not copied, so the older copy is still the newest one.
  expect(readdirSync(dirname(copy!))).toEqual([basename(copy!)])
  log.mockRestore()
})

test('a copy that the system refuses names its folder, and sends nobody back to an older one', async () => {
  const { fake, host } = openFakeHost([fakeDisplay(1, 'Booth', 0)])
  host.library.commit([{ space: 'preferences', key: 'hanxing-a', type: 'put', value: null }])
  const copy = await host.library.backupNow('2020-01-01')
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  // Replaced only after a real copy was made, so there is an older one that the message could
  // wrongly point to.
  host.library.backupNow = () => Promise.reject(Object.assign(new Error('held by a scanner'), { code: 'EPERM' }))
  await backUpDaily(host)
  // Compared as a whole: these two lines and no steps for restoring, because the library itself is
  // intact and an older copy would lose work.
  const detail = `今天没有备份资料库。\n${dirname(copy!)}`
  expect(fake.dialogs).toMatchObject([{ message: '没有访问权限，请检查文件夹的权限。', detail }])
  log.mockRestore()
})

test.each(['missing', 'empty'])('a library that is %s is told once, and its copies stay', async loss => {
  const data = temporaryFolder()
  const folders = { appData: temporaryFolder(), data }
  const song = { space: 'hymnSongs', key: 'song', type: 'put', value: '坚固堡垒' } as const
  const library = createStorage({ directory: data })
  library.commit([song, { space: 'preferences', key: 'hanxing-ui-language-v1', type: 'put', value: 'en' }])
  const copy = await library.backupNow('2020-01-01')
  library.close()
  rmSync(library.path)
  // An empty file opens as a new, blank SQLite database, so it has to be treated like a library
  // that is gone.
  if (loss === 'empty') writeFileSync(library.path, '')
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})

  const first = await start(folders)
  // The new library holds no language. The English text proves that the choice was taken over from
  // the copy.
  const message = 'The library on this computer is missing.'
  expect(first.dialogs).toMatchObject([{ message, detail: expect.stringContaining('4. Start the program again.') }])
  // The page's first request of a new library, after which the day's copy is made.
  const body = JSON.stringify({ action: 'import', source: 'page:preferences', operations: [song] })
  const headers = { 'Content-Type': 'application/json' }
  expect(await first.request('hanxing://app/storage', { method: 'POST', headers, body })).toMatchObject({ ok: true })
  // Whoever follows the steps now takes the newest copy.
  expect(dailyCopies(dirname(copy!))).toEqual([basename(copy!)])
  first.windows[0]!.close()
  // The library has content again after the import, so the loss isn't told a second time.
  const second = await start(folders)
  expect(second.dialogs).toEqual([])
  second.windows[0]!.close()

  const later = createStorage({ directory: data })
  // With nine more days there are at least ten copies, of which eight remain. The one from 2020 is
  // among them although it is the oldest, so clearing up does not go by age alone.
  for (let day = 1; day <= 9; day += 1) await later.backupNow(`2099-01-0${day}`)
  later.close()
  expect(dailyCopies(dirname(copy!))).toHaveLength(8)
  expect(existsSync(copy!)).toBe(true)
  // A blank library without any copies is simply a first start, and nothing is told.
  expect((await start({ appData: temporaryFolder() })).dialogs).toEqual([])
  log.mockRestore()
})

test('a library that can not be opened any more ends the start with the way back to its copy', async () => {
  const data = temporaryFolder()
  // A thousand bytes of plain text: SQLite refuses the file, unlike the one with damaged records,
  // so no console can open.
  writeFileSync(join(data, 'library.sqlite'), 'no library'.repeat(100))
  const boxes = async () => {
    const fake = await start({ appData: temporaryFolder(), data })
    return fake.dialogs.map(box => (box as { content: string }).content)
  }
  // Without a copy there is nothing to restore from, and the steps are left out.
  expect(await boxes()).toEqual([expect.not.stringContaining('恢复方法')])
  mkdirSync(join(data, 'backups'))
  // The name is enough to count as a copy here; the content isn't looked at.
  writeFileSync(join(data, 'backups/library-2026-03-01.sqlite'), '')
  expect(await boxes()).toEqual([expect.stringContaining('恢复方法')])
})

test('a user folder that can not be made is told too', async () => {
  // A plain file stands where the folder's parent should be, so making the folder fails.
  const file = join(temporaryFolder(), 'file')
  writeFileSync(file, '')
  const fake = await start({ appData: file })
  expect(fake).toMatchObject({ quits: 1, windows: [], dialogs: [{ title: '无法打开本机资料库' }] })
})

test('the console fits on the display of a small laptop', async () => {
  const laptop = fakeDisplay(1, 'Laptop', 0, { workArea: { x: 0, y: 0, width: 1280, height: 680 } })
  const fake = await start({ appData: temporaryFolder() }, ({ screen }) => {
    screen.getPrimaryDisplay = () => laptop
  })
  // The window takes exactly the work area of the primary display and doesn't reach beyond it.
  expect(fake.windows[0]!.options).toMatchObject({ width: 1280, height: 680 })
})

test('a console that another program covers goes on at full speed', async () => {
  const fake = await start({ appData: temporaryFolder() })
  // Chromium slows down the timers of a page in the background unless this is off.
  expect(fake.windows[0]!.options.webPreferences).toMatchObject({ backgroundThrottling: false })
})

test('the console page leads nowhere but to the guide, which opens in the browser', async () => {
  const fake = await start({ appData: temporaryFolder() })
  const { page } = fake.windows[0]!
  const navigates = (url: string) => !page.prevented('will-navigate', { url })
  // Sharing the scheme and host isn't enough: the projection page is refused in the console window
  // as well.
  expect(['hanxing://app/', 'hanxing://app/projection.html', 'https://elsewhere.example/'].map(navigates)).toEqual([
    true,
    false,
    false,
  ])
  // The guide's address has to match to the letter, so the one with a slash at its end isn't
  // opened. No address gets a window inside the program, not even the guide's.
  for (const url of ['https://elsewhere.example/', `${userGuideUrl}/`, userGuideUrl]) {
    expect(page.openWindow({ url })).toEqual({ action: 'deny' })
  }
  expect(fake.opened).toEqual([userGuideUrl])
})

test("the system's question for a saved sign-in comes when the console is there, and holds nothing up", async () => {
  const data = temporaryFolder()
  writeFileSync(join(data, 'saas-account.bin'), 'token')
  // Never settles, like a question that the operator leaves unanswered.
  const askForKeychain = vi.fn(() => new Promise<boolean>(() => {}))
  const fake = await start({ appData: temporaryFolder(), data }, ({ safeStorage }, fake) => {
    safeStorage.isAsyncEncryptionAvailable = askForKeychain
    // Keeps the page from finishing its load until the test says so, which lets it look at the
    // time before.
    fake.holdLoads = true
  })
  await nextTurn()
  expect(askForKeychain).not.toHaveBeenCalled()
  fake.windows[0]!.finishLoad()
  await expect.poll(() => askForKeychain.mock.calls).toHaveLength(1)
  // The question is still open here, and the console gets its answers all the same.
  expect(await fake.send(fake.windows[0]!, 'projection:control', ['status'])).toMatchObject({ status: 'closed' })
})

test('closing the console closes every window and ends the process', async () => {
  const fake = await start({ appData: temporaryFolder() })
  const [consoleWindow] = fake.windows
  await fake.send(consoleWindow!, 'projection:control', ['show'])
  // The console and one output window, as only the second display is free for the output.
  expect(fake.windows).toHaveLength(2)
  consoleWindow!.close()
  expect(fake.windows.every(window => window.destroyed)).toBe(true)
  expect(fake.quits).toBe(1)
})

test('the library outlasts a quit that is refused, and then ends whole in its file', async () => {
  const [data, copied] = [temporaryFolder(), temporaryFolder()]
  const fake = await start({ appData: temporaryFolder(), data })
  const [consoleWindow] = fake.windows
  // The page holds its window open, so the first quit comes to nothing.
  consoleWindow!.page.refusesToLeave = true
  fake.shell.app.quit()
  // There is no await: the answer comes at once, and only from a library that is still open.
  expect(fake.send(consoleWindow!, 'storage:preference', ['hanxing-a', 'text'])).toEqual({ ok: true })
  consoleWindow!.page.refusesToLeave = false
  fake.shell.app.quit()
  // Copies the main file alone. Anything that SQLite still kept in a file beside it would be
  // absent from the copy, and the read below would not find the text.
  copyFileSync(join(data, 'library.sqlite'), join(copied, 'library.sqlite'))
  expect(read(copied, 'hanxing-a')).toBe('text')
})

test('a fault that nobody has caught does not end the program', async () => {
  const listeners = process.listeners('uncaughtException')
  // The test runner's own listeners would also answer the event, so they make room for the host's
  // and are put back afterwards.
  process.removeAllListeners('uncaughtException')
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  onTestFinished(() => {
    log.mockRestore()
    process.removeAllListeners('uncaughtException')
    for (const listener of listeners) process.on('uncaughtException', listener)
  })
  // The start-up itself has to register the listener; the emit below returns false if there is
  // none.
  const fake = await start({ appData: temporaryFolder() })
  // Node ends a process in which nobody hears of it.
  expect(process.emit('uncaughtException', new Error('no picture'))).toBe(true)
  expect(fake.quits).toBe(0)
})

test("a PowerPoint show ends before the process, which would take the order's program with it", async () => {
  const folder = temporaryFolder()
  const log = join(folder, 'log')
  // Prints the page, and for the end takes until the test lets it go.
  const program = `#!/bin/sh
[ $HANXING_PPT_ACTION = stop ] && while [ ! -e ${folder}/go ]; do /bin/sleep 0.05; done
echo $HANXING_PPT_ACTION >> ${log}
echo 1\n`
  // A shell script under the name of the program that the host calls. It is executable and writes
  // down each order it has finished.
  writeFileSync(join(folder, 'powershell.exe'), program, { mode: 0o755 })
  pretendPlatform('win32')
  const fake = await start({ appData: temporaryFolder() })
  // From here on programs are looked up in this folder only, which is why the script calls sleep
  // by its full path.
  vi.stubEnv('PATH', folder)
  const [consoleWindow] = fake.windows
  // Laid ready for the file dialog that the pick order opens.
  fake.dialogAnswers.push('/decks/sermon.pptx')
  await fake.send(consoleWindow!, 'presentation:control', ['pick'])
  expect(await fake.send(consoleWindow!, 'presentation:control', ['start', 1])).toBe(1)
  consoleWindow!.close()
  await nextTurn()
  // The script is still waiting for the file "go", so the stop order isn't done and the process
  // must not end yet.
  expect(fake.quits).toBe(0)
  writeFileSync(join(folder, 'go'), '')
  await expect.poll(() => fake.quits).toBe(1)
  // The script logs an order only when it is through with it. The second line shows that the stop
  // was carried out and not cut off.
  expect(readFileSync(log, 'utf8')).toBe('start\nstop\n')
})
