/*
 * Tests how windows get and keep their place, state and keyboard, in part against a simulated
 * desktop. Orders through the `browser` of openDesktop change its window only some looks later,
 * while a test may write to `window` directly to act as the user or the desktop. placeOn joins
 * that desktop to a placement; the tests then call update or follow and await settled before they
 * compare.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import type { Rectangle } from '../api.ts'
import type { Send } from './connection.ts'
import type { Dialogs } from './dialogs.ts'
import { createKeyboard } from './keyboard.ts'
import { createPlacement, type Wanted } from './placement.ts'
import { readScreens, Screens } from './screens.ts'
import type { Tabs } from './tabs.ts'
import { ChromiumWindow, type WindowSystem } from './window.ts'

const desk = { x: 0, y: 0, width: 1600, height: 900 }
const projector = { x: 1600, y: 0, width: 1920, height: 1080 }

/**
 * The position in the list becomes the id, and the first place the primary display: connect(desk,
 * projector) gives desk id 0 and projector id 1.
 */
function connect(...places: Rectangle[]): Screens {
  const screens = new Screens()
  const details = { label: '', internal: false, scaleFactor: 1 }
  screens.update(places.map((bounds, id) => ({ ...details, id, bounds, workArea: bounds, primary: !id })))
  return screens
}

/**
 * A desktop as they are: it follows some looks later, and forgets a place for a window that is just coming back. One that
 * is stubborn makes every window full screen on the desk.
 */
function openDesktop(isStubborn = false) {
  const window = { state: 'minimized', bounds: { x: 80, y: 0, width: 1, height: 1 } as Rectangle }
  let covers = 0
  let coming: { state: string; looks: number } | undefined

  function look() {
    // An ordered state arrives at the fourth look after it, as `looks` counts 3, 2, 1, 0. A new
    // order before that replaces the waiting one and starts the count again.
    if (coming && coming.looks-- === 0) {
      window.state = coming.state
      coming = undefined
      // Xfce counts a tiny window at the edge as the neighbour's.
      const isOnProjector = !isStubborn && window.bounds.x > projector.x + 30
      if (window.state === 'fullscreen') {
        // Full screen goes by where the window lay before: put at x 1600 it still covers the desk,
        // at x 1631 the projector. So it has to be moved well inside its display first.
        window.bounds = isOnProjector ? projector : desk
        covers++
      }
    }
    const { x: left, y: top, width, height } = window.bounds
    return { windowId: 1, bounds: { left, top, width, height, windowState: window.state } }
  }

  const browser = async (method: string, params: { bounds: Record<string, never> }) => {
    if (method === 'Browser.getWindowForTarget') return look()
    const { windowState, left: x, top: y, width, height } = params.bounds
    // An order with a state drops any bounds sent along with it, and bounds alone count only while
    // the state is already normal. Both are answered as if carried out, so a caller learns the
    // truth only by looking.
    if (windowState) coming = { state: windowState, looks: 3 }
    else if (window.state === 'normal') window.bounds = { x, y, width, height } as unknown as Rectangle
    return {}
  }
  return { window, browser: browser as unknown as Send, covers: () => covers }
}

function placeOn(browser: Send, wanted: Partial<Wanted>, onChanged: (state: string) => void = () => {}) {
  return createPlacement({
    tabs: { setZoom: async () => {}, setMuted: async () => {} } satisfies Tabs,
    browser,
    page: Promise.resolve({ targetId: '1', send: browser, prepared: Promise.resolve() }),
    // Spreads `wanted` anew at each call, so a test can change its object later and the placement
    // meets the change at its next question.
    wanted: () => ({ size: projector, scaleFactor: 1, zoom: 1, muted: false, ...wanted }) as Wanted,
    loaded: async () => {},
    painted: async () => {},
    isHidden: async () => false,
    onPlaced: () => {},
    onChanged,
  })
}

test('a window covers its display, also on a slow desktop and after the signal was gone for a moment', async () => {
  const { window, browser } = openDesktop()
  const wanted: Partial<Wanted> = { state: 'fullscreen', bounds: projector, covered: projector }
  const changes: string[] = []
  const placement = placeOn(browser, wanted, state => changes.push(state))
  placement.update()
  await placement.settled()
  expect(window).toEqual({ state: 'fullscreen', bounds: projector })

  window.bounds = desk
  await placement.follow()
  await placement.settled()
  expect(window).toEqual({ state: 'fullscreen', bounds: projector })

  // What a user has made full screen stays where that was done.
  wanted.covered = undefined
  window.bounds = desk
  await placement.follow()
  await placement.settled()
  expect([window.bounds, changes]).toEqual([desk, []])
})

test('a picture that the desktop keeps on another display does not flicker for ever', async () => {
  const { browser, covers } = openDesktop(true)
  const placement = placeOn(browser, { state: 'fullscreen', bounds: projector, covered: projector })
  placement.update()
  for (let look = 0; look < 8; look++) {
    await placement.settled()
    await placement.follow()
  }
  // A window put in full screen anew in each of the 8 rounds would reach 8 here, so the placement
  // must give up before.
  expect(covers()).toBeLessThan(8)
})

test('a window that comes back maximised is minimised no more', async () => {
  const { window, browser } = openDesktop()
  const wanted: Partial<Wanted> = { state: 'normal', bounds: desk }
  const placement = placeOn(browser, wanted, state => {
    wanted.state = state as Wanted['state']
  })
  placement.update()
  for (const state of ['minimized', 'maximized']) {
    await placement.settled()
    // Written past the orders, so it holds at once, as when the user presses the window's own
    // button.
    window.state = state
    await placement.follow()
  }
  // A change of its size, for example.
  placement.update()
  await placement.settled()
  // Being maximised counts as normal for the program: the wish is back at `normal`, and the update
  // must not undo the real state.
  expect([wanted.state, window.state]).toEqual(['normal', 'maximized'])
})

test('displays that show the same count once', () => {
  // The first two both lie at 0, 0 and so show the same. The entry with id 1 remains although it
  // is not the primary one, but takes over that mark.
  const infos = [{ isPrimary: true }, { isPrimary: false }, { isPrimary: false, left: 1600 }]
  const screens = readScreens({ screenInfos: infos.map((info, id) => ({ id, left: 0, top: 0, ...info })) } as never)
  // The projector may have been chosen for the picture.
  expect(screens.map(({ id, primary }) => [id, primary])).toEqual([
    [1, true],
    [2, false],
  ])
})

test('what comes over the console has the keyboard, also where displays are mirrored and no window moves', async () => {
  const stream = { ...projector, x: 3520 }
  const screens = connect(desk, projector, stream)
  const typedIn: string[] = []
  const openWindow = (name: string, bounds: Rectangle, isFullScreen: boolean) => {
    const states = { isVisible: () => true, isMinimized: () => false, isFullScreen: () => isFullScreen }
    return { ...states, getBounds: () => bounds, focus: () => typedIn.push(name) } as unknown as ChromiumWindow
  }
  const picture = openWindow('picture', projector, true)
  const other = openWindow('other', stream, true)
  const windows = new Set([openWindow('console', desk, false), picture, other])
  const changed = createKeyboard({ windows, screens, dialogs: { closed: async () => {} } as Dialogs })
  changed(picture)
  await expect.poll(() => typedIn).toEqual(['console', 'console'])
  // Drops the desk's display while the stubs keep their bounds, so the new focus can come only
  // from the change of screens.
  screens.update(screens.getAllDisplays().slice(1))
  await expect.poll(() => typedIn.slice(2)).toEqual(['picture', 'picture'])
  await changed(picture)
  expect(typedIn.slice(4)).toEqual(['picture', 'picture'])
  // The operator may work in front of it meanwhile.
  await changed(other)
  expect(typedIn.slice(6)).toEqual([])
})

test('a page is drawn again after its window came, without a change that people see', async () => {
  const { browser } = openDesktop()
  const colors: unknown[] = []
  const send = async (method: string, { color }: { color?: unknown } = {}) => {
    if (method === 'Emulation.setDefaultBackgroundColorOverride') colors.push(color)
    return {}
  }
  const page = { targetId: '1', send, prepared: Promise.resolve() }
  const tabs = { setZoom: async () => {}, setMuted: async () => {} } satisfies Tabs
  const system = { tabs, browser, screens: connect(desk), pages: { open: async () => page }, opened() {}, changed() {} }
  new ChromiumWindow(system as unknown as WindowSystem, { backgroundColor: '#000000' })
  const black = { r: 0, g: 0, b: 0, a: 1 }
  // The blue goes from 0 to 1 of 255 and back, a different colour for the browser but not for the
  // eye.
  await expect.poll(() => colors.slice(0, 3)).toEqual([black, { ...black, b: 1 }, black])
})

test('a look at the windows fails quietly while no display is known', async () => {
  const screens = connect(desk)
  const system = { screens, pages: { open: () => new Promise(() => {}) }, opened() {} } as unknown as WindowSystem
  const window = new ChromiumWindow(system, {})
  screens.update([])
  await expect(window.follow()).resolves.toBeUndefined()
})

test('where no window can be placed, one for another display fails and says what is missing', async () => {
  vi.stubEnv('DISPLAY', '')
  onTestFinished(() => void vi.unstubAllEnvs())
  const screens = connect(desk, projector)
  const pages = { open: () => new Promise(() => {}) }
  const system = { tabs: {}, screens, pages, opened() {} } as unknown as WindowSystem
  // Opening a page never settles here, so the error has to come without waiting for one. The
  // projector's bounds, from x 1600 on, put the window on the second display.
  await expect(new ChromiumWindow(system, projector).loadURL('hanxing://app/')).rejects.toThrow('Xwayland')
})
