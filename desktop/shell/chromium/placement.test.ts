import { expect, onTestFinished, test, vi } from 'vitest'
import type { Rectangle } from '../api.ts'
import type { Send } from './connection.ts'
import { createPlacement, type Wanted } from './placement.ts'
import { Screens } from './screens.ts'
import type { Tabs } from './tabs.ts'
import { ChromiumWindow, type WindowSystem } from './window.ts'

const desk = { x: 0, y: 0, width: 1600, height: 900 }
const projector = { x: 1600, y: 0, width: 1920, height: 1080 }

/** A desktop as they are: it follows some looks later, and forgets a place for a window that is just coming back. */
function openDesktop() {
  const window = { state: 'minimized', bounds: { x: 80, y: 0, width: 1, height: 1 } as Rectangle }
  let coming: { state: string; looks: number } | undefined

  function look() {
    if (coming && coming.looks-- === 0) {
      window.state = coming.state
      coming = undefined
      // Xfce counts a tiny window at the edge as the neighbour's.
      if (window.state === 'fullscreen') window.bounds = window.bounds.x > projector.x + 30 ? projector : desk
    }
    const { x: left, y: top, width, height } = window.bounds
    return { windowId: 1, bounds: { left, top, width, height, windowState: window.state } }
  }

  const browser = async (method: string, params: { bounds: Record<string, never> }) => {
    if (method === 'Browser.getWindowForTarget') return look()
    const { windowState, left: x, top: y, width, height } = params.bounds
    if (windowState) coming = { state: windowState, looks: 3 }
    else if (window.state === 'normal') window.bounds = { x, y, width, height } as unknown as Rectangle
    return {}
  }
  return { window, browser: browser as unknown as Send }
}

test('a window covers its display, also on a slow desktop and after the signal was gone for a moment', async () => {
  const { window, browser } = openDesktop()
  const wanted = { state: 'fullscreen', bounds: projector, covered: projector as Rectangle | undefined }
  const changes: string[] = []
  const placement = createPlacement({
    tabs: { setZoom: async () => {}, setMuted: async () => {} } satisfies Tabs,
    browser,
    page: Promise.resolve({ targetId: '1', send: browser, prepared: Promise.resolve() }),
    wanted: () => ({ ...wanted, size: projector, scaleFactor: 1, zoom: 1, muted: false }) as Wanted,
    loaded: async () => {},
    painted: async () => {},
    onPlaced: () => {},
    onChanged: state => changes.push(state),
  })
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

test('where no window can be placed, one for another display fails and says what is missing', async () => {
  vi.stubEnv('DISPLAY', '')
  onTestFinished(() => void vi.unstubAllEnvs())
  const screens = new Screens()
  const details = { label: '', internal: false, scaleFactor: 1 }
  const displays = [desk, projector].map((bounds, id) => ({ ...details, id, bounds, workArea: bounds, primary: !id }))
  screens.update(displays)
  const pages = { open: () => new Promise(() => {}) }
  const system = { tabs: {}, screens, pages, opened() {} } as unknown as WindowSystem
  await expect(new ChromiumWindow(system, projector).loadURL('hanxing://app/')).rejects.toThrow('Xwayland')
})
