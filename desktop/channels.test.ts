/*
 * Runs the real channel handlers against a fake host and checks what a page gets back and what
 * changes in the windows, the library and the dialogs. Two helpers do the setting up: openChannels
 * registers the window, preference, presentation and flow channels with stubbed programs,
 * openAccount the account and support channels with a stubbed client. Messages go through
 * fake.send, which takes the sending window and, if needed, another frame address. Dialog answers
 * are queued before the request that opens the dialog; with an empty queue the dialog counts as
 * cancelled.
 */
import { readFileSync, statSync } from 'node:fs'
import { basename, join } from 'node:path'
import { expect, test, vi } from 'vitest'
import type { AccountState } from '../common/account-records.ts'
import { nextTurn, openFakeHost, temporaryFolder } from '../testing/fake-host.ts'
import { fakeDisplay } from '../testing/fake-shell.ts'
import { type AccountClient, AccountError } from './account/account-client.ts'
import * as channels from './channels.ts'
import { createProjectionWindows } from './projection-windows.ts'
import { createReminderWindows } from './reminder-windows.ts'

/**
 * The query and fragment are there on purpose: the page may save preferences whatever they hold.
 */
const outputAddress = 'hanxing://app/projection.html?role=stage#id'

/**
 * Each test gets its own host with two screens, so saved roles and open windows don't leak between
 * tests. The platform is a parameter so that both branches run on every machine.
 */
function openChannels(platform = 'win32') {
  const opened = openFakeHost([fakeDisplay(1, 'Booth', 0), fakeDisplay(2, 'Hall', 1920)])
  const { fake, host, consoleWindow } = opened
  const outputs = createProjectionWindows(host, { selection: null, roles: {} })
  channels.registerZoom(host)
  channels.registerUpdates(host)
  channels.registerPreferences(host, outputs)
  // Echoes the page as a number, so 'start' with page 3 answers 3 and a test can see that the page
  // got through.
  const controlPowerPoint = vi.fn(async (_file: string, action: unknown, page?: unknown) =>
    action === 'stop' ? 0 : Number(page),
  )
  const programs = { controlPowerPoint, convertPresentation: async () => new Uint8Array(3) }
  channels.registerProjection(host, outputs, programs)
  channels.registerPresentations(host, outputs, programs, platform)
  channels.registerReminders(host, createReminderWindows(host, outputs))
  // The title holds characters that Windows forbids in file names; the export test expects a
  // default name in its place.
  const flow = { title: ' <?> ', count: 2, totalBytes: 5, issues: [] as string[], issueItems: [], manifest: { a: 1 } }
  const writeBundle = vi.fn(async () => {})
  const readBundle = vi.fn(async (path: string) => ({ path }))
  channels.registerFlowBundles(host, {
    inspectFlow: () => flow,
    writeBundle,
    readBundle,
    // Returns the path that readBundle was given as the name, which shows that its result is
    // handed on to the import.
    importFlow: (_library, { path }) => ({ id: 'f', name: String(path), count: 1 }),
  })
  return {
    ...opened,
    outputs,
    controlPowerPoint,
    flow,
    writeBundle,
    readBundle,
    send: (channel: string, ...args: unknown[]) => fake.send(consoleWindow, channel, args),
    // The sender is still the console window and only the frame's address differs, so this tests
    // the address check by itself.
    sendFrom: (frameUrl: string | null, channel: string, ...args: unknown[]) =>
      fake.send(consoleWindow, channel, args, frameUrl),
  }
}

// Near misses of the console's address: an output page, an added query, an added fragment, another
// scheme and no address at all.
test.each([outputAddress, 'hanxing://app/?x', 'hanxing://app/#x', 'https://app/', null])(
  'a frame at %s is no console',
  async address => {
    const { sendFrom, consoleWindow } = openChannels()
    const ask = (channel: string) => sendFrom(address, channel, 'status')
    // A one-way message has no answer in which to refuse, so the only sign is that the zoom stays
    // at 1.
    sendFrom(address, 'console:zoom', 150)
    expect(consoleWindow.page.zoomFactor).toBe(1)
    // The update channel refuses with an error status as its answer, where the channels below
    // reject.
    expect(await ask('update:check')).toEqual({ status: 'error' })
    await expect(ask('projection:control')).rejects.toThrow('Invalid projection controller')
    await expect(ask('presentation:control')).rejects.toThrow('Invalid presentation controller')
    await expect(ask('flow-backup:control')).rejects.toThrow('无效的备播请求。')
  },
)

test('an output window is no console either, whatever it shows', async () => {
  const { fake, outputs, send } = openChannels()
  await send('projection:control', 'show')
  const [output] = fake.windows
  // The reverse case: the frame claims the console's address but the window is an output. Both
  // must fit, and the refused 'close' leaves the projection visible.
  await expect(fake.send(output!, 'projection:control', ['close'], 'hanxing://app/')).rejects.toThrow('Invalid')
  expect(outputs.projectionState().status).toBe('visible')
})

test('the console zooms in whole steps', () => {
  const { send, consoleWindow } = openChannels()
  // 85 lies in the range but is no multiple of 10, 70 and 160 lie outside 80 to 150, '100' and
  // null are no numbers, NaN fails every comparison, and 110.5 leaves a remainder of 0.5.
  for (const percent of [85, 160, 70, '100', null, Number.NaN, 110.5]) send('console:zoom', percent)
  expect(consoleWindow.page.zoomFactor).toBe(1)
  send('console:zoom', 150)
  expect(consoleWindow.page.zoomFactor).toBe(1.5)
})

test('preferences are saved for console and output pages, and refused with a reason', () => {
  const { host, send, sendFrom } = openChannels()
  const saved = (key: string) => host.library.get('preferences', key)
  expect(send('storage:preference', 'hanxing-a', 'text')).toEqual({ ok: true })
  expect(sendFrom(outputAddress, 'storage:preference', 'hanxing-b', 'text')).toEqual({ ok: true })
  expect([saved('hanxing-a'), saved('hanxing-b')]).toEqual(['text', 'text'])
  // A null value deletes the preference, so reading it afterwards gives undefined.
  expect(send('storage:preference', 'hanxing-a', null)).toEqual({ ok: true })
  expect(saved('hanxing-a')).toBeUndefined()

  // One refusal for three causes: a value that is neither text nor null, a page that may not save,
  // and a message without an address.
  const refused = { ok: false, error: '无效的设置请求。', name: 'StorageError' }
  expect(send('storage:preference', 'hanxing-b', 5)).toEqual(refused)
  expect(sendFrom('hanxing://app/reminder.html', 'storage:preference', 'hanxing-b', '')).toEqual(refused)
  expect(sendFrom(null, 'storage:preference', 'hanxing-b', '')).toEqual(refused)
  // This message passes the handler's own checks. The library refuses the key, which is why the
  // text differs.
  expect(send('storage:preference', 'other', '')).toEqual({ ok: false, error: '无效的设置。', name: 'StorageError' })
  expect(saved('hanxing-b')).toBe('text')
})

test('a saved appearance colours the console window, a broadcast background the broadcast window', async () => {
  const { fake, send, consoleWindow } = openChannels()
  await send('projection:control', 'show')
  // The same key from an output window must leave the console's colour alone, since only the
  // console page's own save repaints it.
  fake.send(fake.windows[0]!, 'storage:preference', [channels.appearanceKey, 'dark'])
  expect(consoleWindow.backgroundColor).toBeUndefined()
  send('storage:preference', channels.appearanceKey, 'dark')
  expect(consoleWindow.backgroundColor).toBe('#17191d')
  // Without a saved appearance the light colour applies, the same as for any value but 'dark'.
  send('storage:preference', channels.appearanceKey, null)
  expect(consoleWindow.backgroundColor).toBe('#f5f6f8')

  await send('projection:control', 'save-selection', [2], { 2: 'broadcast' })
  await send('projection:control', 'show')
  send('storage:preference', 'hanxing-broadcast-background-v1', '{"mode":"transparent"}')
  // The windows are refreshed in a setImmediate after the answer, so the result can be seen only
  // one turn later.
  await nextTurn()
  // Transparency is fixed when an Electron window is made, so the old window has to go and exactly
  // one new one remains.
  expect(fake.windows.filter(window => !window.destroyed)).toMatchObject([{ options: { transparent: true } }])
})

test('roles that are not given stay, null roles are refused', async () => {
  const { send } = openChannels()
  await send('projection:control', 'save-selection', [2], { 2: 'stage' })
  // The roles argument is missing here, not null, so screen 2 keeps 'stage'.
  expect(await send('projection:control', 'save-selection', null)).toMatchObject({
    applied: true,
    roles: { 2: 'stage' },
  })
  await expect(send('projection:control', 'save-selection', null, null)).rejects.toThrow('无效的屏幕用途。')
  // An action that the handler doesn't know changes nothing and answers with the current state.
  expect(await send('projection:control', 'anything')).toMatchObject({ status: 'closed' })
})

test('a native show and the output windows take turns', async () => {
  const { fake, host, outputs, controlPowerPoint, send } = openChannels()
  await expect(send('presentation:control', 'start', 1)).rejects.toThrow('请先选择 PowerPoint 文件。')
  // No dialog answer is queued, so this is a cancelled choice, which answers null and is no error.
  expect(await send('presentation:control', 'pick')).toBeNull()
  fake.dialogAnswers.push(join('/decks', 'sermon.pptx'))
  expect(await send('presentation:control', 'pick')).toBe('sermon.pptx')

  await send('projection:control', 'show')
  expect(await send('presentation:control', 'start', 3)).toBe(3)
  // Starting the show moves the output windows out of its way but doesn't close them.
  expect(outputs.projectionState().status).toBe('minimized')
  await expect(send('projection:control', 'recover-screen', 2)).rejects.toThrow('请先结束 PowerPoint 原生放映。')

  // A show that can't be stopped keeps the screens, and the next attempt stops it again.
  controlPowerPoint.mockRejectedValueOnce(new Error('busy'))
  // Showing the outputs first has to stop PowerPoint. The rejection reaches the page and
  // nativePlaying stays true.
  await expect(send('projection:control', 'show')).rejects.toThrow('busy')
  expect(host.nativePlaying).toBe(true)
  expect(await send('projection:control', 'show')).toMatchObject({ status: 'visible' })
  expect(host.nativePlaying).toBe(false)
  // The first 'start', before a file was chosen, and the refused 'recover-screen' never reached
  // PowerPoint. The two stops are the failed one and its repeat.
  expect(controlPowerPoint.mock.calls.map(([, action]) => action)).toEqual(['start', 'stop', 'stop'])
})

test('elsewhere than on Windows only the conversion works', async () => {
  const { send } = openChannels('darwin')
  await expect(send('presentation:control', 'pick')).rejects.toThrow('原生放映需要 Windows 版 PowerPoint。')
  // The length 3 comes from the stubbed converter's array, not from the one byte sent.
  expect(await send('presentation:control', 'convert', new Uint8Array(1), '.ppt', 'pdf')).toHaveLength(3)
})

test('flows are exported and imported one at a time, and inspected at any time', async () => {
  const { fake, host, flow, writeBundle, readBundle, send } = openChannels()
  let choose = (_path: string | null) => {}
  // A promise as the dialog's answer keeps the export waiting until `choose` is called, so the
  // next requests arrive while it is under way.
  fake.dialogAnswers.push(new Promise(resolve => (choose = resolve)))
  const exporting = send('flow-backup:control', 'export', 'flow')
  await nextTurn()
  await expect(send('flow-backup:control', 'import')).rejects.toThrow('已有备播文件正在处理。')
  // The page gets the inspection without the manifest, which only the writing of the bundle needs.
  const { manifest: _, ...inspection } = flow
  expect(await send('flow-backup:control', 'inspect', 'flow')).toEqual(inspection)
  expect(fake.dialogs).toMatchObject([{ defaultPath: '整场备播.lgflow', filters: [{ extensions: ['lgflow'] }] }])
  choose('/tmp/flow.lgflow')
  expect(await exporting).toEqual({ count: 2 })
  expect(writeBundle).toHaveBeenCalledWith('/tmp/flow.lgflow', host.library, { a: 1 })

  // The lock is free again after the finished export, and a cancelled dialog answers null.
  expect(await send('flow-backup:control', 'export', 'flow')).toBeNull()
  flow.issues.push('缺少素材')
  // An issue found in the flow stops the export, and its text becomes the error message.
  await expect(send('flow-backup:control', 'export', 'flow')).rejects.toThrow('缺少素材')

  fake.dialogAnswers.push('/tmp/flow.lgflow')
  expect(await send('flow-backup:control', 'import')).toEqual({ id: 'f', name: '/tmp/flow.lgflow', count: 1 })
  // The stick has gone since the file was chosen.
  fake.dialogAnswers.push('/tmp/flow.lgflow')
  // Shaped like a Node file error, with code and syscall. The page must get a readable sentence
  // instead of the ENOENT text.
  readBundle.mockRejectedValueOnce(Object.assign(new Error('ENOENT: …'), { code: 'ENOENT', syscall: 'open' }))
  await expect(send('flow-backup:control', 'import')).rejects.toThrow('无法读取这个文件')
  await expect(send('flow-backup:control', 'delete')).rejects.toThrow('无效的备播操作。')
})

function openAccount(firstState: Promise<AccountState>) {
  const { fake, host, consoleWindow } = openFakeHost([fakeDisplay(1, '', 0)])
  // The email tells which method of the client made the answer: 'later' comes from state(),
  // 'login' from login().
  const state = (email: string): AccountState => ({
    account: { accountId: 1, role: 'owner', email, organization: '' },
    offline: false,
  })
  const signedOut = async () => {
    throw new AccountError('请先登录账号。', 401)
  }
  const account = {
    state: vi.fn(async () => state('later')),
    login: async () => state('login'),
    register: vi.fn<AccountClient['register']>(async () => ({ verification: { token: 't', email: 'a' } })),
    forgotPassword: async () => {},
    logout: async () => state('none'),
    changePassword: async () => {
      throw new AccountError('密码不符', 403)
    },
    support: signedOut,
    fileLibrarySession: signedOut,
    backupSession: signedOut,
    supportDownload: async () => ({
      name: 'a/b:c.png',
      bytes: Buffer.from('png'),
      mime: 'image/png',
      active: () => {},
    }),
  } satisfies AccountClient
  channels.registerAccount(host, account, firstState)
  channels.registerSupport(host, account)
  const send = (channel: string, ...args: unknown[]) => fake.send(consoleWindow, channel, args)
  return { fake, account, state, consoleWindow, send }
}

test("the first question for the account gets the start-up's own answer", async () => {
  const { account, state, send } = openAccount(Promise.reject(new Error('no service')))
  // The failed start-up answers the first question. Only the second one reaches account.state(),
  // which then succeeds.
  await expect(send('subscription:control', 'account')).rejects.toThrow('no service')
  expect(account.state).not.toHaveBeenCalled()
  expect(await send('subscription:control', 'account')).toEqual(state('later'))
})

test('a sign-in waits for the start-up and tells the page before it answers; a registration to confirm does not', async () => {
  let settle = (_: AccountState) => {}
  const { state, consoleWindow, send } = openAccount(new Promise(resolve => (settle = resolve)))
  const login = send('subscription:control', 'login', {})
  await nextTurn()
  // The start-up is still open, so the sign-in has neither run nor told the page anything.
  expect(consoleWindow.page.received).toEqual([])
  settle({ account: null, offline: false })
  expect(await login).toEqual(state('login'))
  expect(consoleWindow.page.received.map(([channel]) => channel)).toEqual(['subscription:account-change'])
  expect(await send('subscription:control', 'register', {})).toEqual({ verification: { token: 't', email: 'a' } })
  await expect(send('subscription:control', 'changePassword', {})).rejects.toThrow('密码不符')
  // Every object inherits a 'constructor', so a plain lookup by name would find one. The handler
  // compares with fixed names instead.
  await expect(send('subscription:control', 'constructor')).rejects.toThrow('无效的授权操作。')
  // Still the one message of the sign-in: the open registration, the failed password change and
  // the unknown action sent none.
  expect(consoleWindow.page.received).toHaveLength(1)
})

test('support attachments are shown or saved under a harmless name, and failures keep their status', async () => {
  const { fake, send } = openAccount(Promise.resolve({ account: null, offline: false }))
  const ask = (action: string) => send('support:control', action, { id: 'x' })
  expect(await ask('image')).toEqual({ ok: true, value: 'data:image/png;base64,cG5n' })
  expect(await ask('download')).toEqual({ ok: true, value: { saved: false } })
  expect(fake.dialogs).toMatchObject([{ title: '下载反馈附件', defaultPath: 'a_b_c.png' }])
  const file = join(temporaryFolder(), basename('a_b_c.png'))
  fake.dialogAnswers.push(file)
  expect(await ask('download')).toEqual({ ok: true, value: { saved: true } })
  expect(readFileSync(file, 'utf8')).toBe('png')
  // The saved file may be read and written by its owner alone. Windows doesn't keep these mode
  // bits, so the check is left out there.
  if (process.platform !== 'win32') expect(statSync(file).mode & 0o777).toBe(0o600)
  // The stub throws an AccountError with 401, and the status arrives as a field of the answer.
  expect(await ask('list')).toEqual({ ok: false, status: 401, message: '请先登录账号。' })
  // No file lies inside another one.
  fake.dialogAnswers.push(join(file, 'a.png'))
  expect(await ask('download')).toMatchObject({ ok: false })
})
