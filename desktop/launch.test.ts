/*
 * Feeds links to the launch code through a fake host and reads back the actions that the console
 * page was given. A table settles which addresses name an action. The other tests set the launch
 * up, then send the page's ready message, second launches and system events in different orders.
 * Since an action goes out when the page is ready and waits otherwise, the place of each ready
 * call decides what a test expects.
 */
import { expect, test } from 'vitest'
import { openFakeHost } from '../testing/fake-host.ts'
import { fakeDisplay } from '../testing/fake-shell.ts'
import { launchAction, setupDesktopLaunch } from './launch.ts'

// One closing slash is dropped and no more: `create//` leaves `create/`, which is no action.
// Capitals count, and so does the scheme.
test.each([
  ['velarion://workspace/create', 'create'],
  ['velarion://workspace/create/', 'create'],
  ['velarion://workspace/create//', undefined],
  ['velarion://workspace/Create', undefined],
  ['velarion://workspace/', undefined],
  ['velarion://workspace/delete', undefined],
  ['other://workspace/create', undefined],
  [undefined, undefined],
])('%s is the action %s', (link, action) => {
  expect(launchAction(link, 'velarion')).toBe(action)
})

function openLaunch(...argv: string[]) {
  const { fake, host, consoleWindow } = openFakeHost([fakeDisplay(1, '', 0)])
  setupDesktopLaunch({
    app: fake.shell.app,
    ipcMain: fake.shell.ipcMain,
    getConsoleWindow: () => host.consoleWindow,
    scheme: 'velarion',
    argv,
    platform: 'linux',
  })
  return {
    fake,
    consoleWindow,
    ready: (frameUrl?: string) => fake.send(consoleWindow, 'desktop-launch:ready', [], frameUrl),
    launchAgain: (...args: string[]) => fake.app.emit('second-instance', {}, ['program', ...args]),
    // Finds the action in the source text of each script that was run, so repeated deliveries
    // would show as repeated entries.
    delivered: () => consoleWindow.page.scripts.map(script => /detail: "(\w+)"/.exec(script)?.[1]),
  }
}

// Of several links in the arguments the first one counts, so `quick` wins over `open`, and
// `file.txt` is passed over.
test('a link of the first launch waits for the console page and is delivered once', () => {
  const { ready, delivered } = openLaunch(
    'program',
    'file.txt',
    'velarion://workspace/quick',
    'velarion://workspace/open',
  )
  expect(delivered()).toEqual([])
  // The same window sends this, but from the address of another page, which does not make the
  // console ready.
  ready('hanxing://app/projection.html')
  expect(delivered()).toEqual([])
  ready()
  // The action was cleared when it was delivered, so a second ready message finds nothing to send.
  ready()
  expect(delivered()).toEqual(['quick'])
})

test('a second launch brings the console forward and hands its link over', () => {
  const { consoleWindow, ready, launchAgain, delivered } = openLaunch()
  ready()
  consoleWindow.minimize()
  // Without a link the window still comes forward, and no script is run.
  launchAgain()
  expect(consoleWindow).toMatchObject({ minimized: false, visible: true, focused: true })
  expect(delivered()).toEqual([])
  launchAgain('velarion://workspace/import/')
  expect(delivered()).toEqual(['import'])
})

test('on macOS a second start or a click in the Dock brings a minimised console back', () => {
  const { fake, consoleWindow } = openLaunch()
  consoleWindow.minimize()
  fake.app.emit('activate', {}, true)
  expect(consoleWindow).toMatchObject({ minimized: false, visible: true, focused: true })
})

test('while the console page reloads only the newest link waits', () => {
  const { consoleWindow, ready, launchAgain, delivered } = openLaunch()
  const url = consoleWindow.page.url
  ready()
  // A move within the same document keeps the page and its listeners, so the next link goes out at
  // once.
  consoleWindow.page.emit('did-start-navigation', { url, isMainFrame: true, isSameDocument: true })
  launchAgain('velarion://workspace/open')
  expect(delivered()).toEqual(['open'])
  // This one replaces the document. Until the new page reports ready, links are kept in a single
  // place, where `quick` overwrites `create`.
  consoleWindow.page.emit('did-start-navigation', { url, isMainFrame: true, isSameDocument: false })
  launchAgain('velarion://workspace/create')
  launchAgain('velarion://workspace/quick')
  expect(delivered()).toEqual(['open'])
  ready()
  expect(delivered()).toEqual(['open', 'quick'])
})

test('macOS hands over an address, and keeps those that are no links', () => {
  const { fake, ready, delivered } = openLaunch()
  ready()
  const taken = (url: string) => {
    let prevented = false
    const preventDefault = () => {
      prevented = true
    }
    fake.app.emit('open-url', { preventDefault }, url)
    return prevented
  }
  // An address that names no action is not claimed with preventDefault, and the window is left
  // alone.
  expect(taken('velarion://elsewhere')).toBe(false)
  expect(taken('velarion://workspace/create')).toBe(true)
  expect(delivered()).toEqual(['create'])
})

test.each([
  ['win32', true, ['velarion']],
  ['win32', false, []],
  ['darwin', true, []],
])('on %s, released: %s, the program registers itself for %s', (platform, isPackaged, schemes) => {
  const { fake, host } = openFakeHost([])
  const registered: string[] = []
  // push answers with the new length, so the comparison gives the true that a successful
  // registration returns.
  const setAsDefaultProtocolClient = (scheme: string) => registered.push(scheme) > 0
  const app = Object.assign(fake.shell.app, { isPackaged, setAsDefaultProtocolClient })
  const getConsoleWindow = () => host.consoleWindow
  setupDesktopLaunch({ app, ipcMain: fake.shell.ipcMain, getConsoleWindow, scheme: 'velarion', argv: [], platform })
  expect(registered).toEqual(schemes)
})
