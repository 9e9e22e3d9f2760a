/*
 * Tests followPages against a fake connection in which one `send` stands for the browser and for
 * all its pages. Orders for new windows come back as attach events and closing orders as detach
 * events, so followPages sees pages come and go only through its listener. The first page attached
 * becomes the first window's; later ones go to whoever waits, or are closed.
 */
import { expect, test } from 'vitest'
import type { BrowserEvent, Connection } from './connection.ts'
import { followPages } from './pages.ts'
import type { ChromiumWindow } from './window.ts'

/** A browser that loses the first order of each kind, as the real one does when a page is only just there. */
function createBrowser({ silentOrders = 0 } = {}) {
  const listeners: ((event: BrowserEvent) => void)[] = []
  const pages = new Set<string>()
  const orders = new Map<string, number>()
  let lastId = 0

  function attach(): void {
    const targetId = String(++lastId)
    pages.add(targetId)
    const params = { sessionId: targetId, targetInfo: { targetId, type: 'page' }, waitingForDebugger: false }
    for (const listener of listeners) listener({ method: 'Target.attachedToTarget', params } as BrowserEvent)
  }

  async function send(method: string, params: Record<string, unknown> = {}): Promise<unknown> {
    // Orders to open a window name no target, so they are counted together over all pages; closing
    // orders are counted for each page.
    const what = `${method} ${params.targetId ?? ''}`
    const count = (orders.get(what) ?? 0) + 1
    orders.set(what, count)
    // With 0 silent orders the first evaluation throws and still opens a page, so the retry opens
    // a second, surplus one. With 1 the first succeeds but does nothing, and only the next one
    // opens a page.
    if (method === 'Runtime.evaluate' && count > silentOrders) {
      // The page had opened the window before it was reloaded.
      setTimeout(attach, 50)
      if (count === 1) throw new Error('Inspected target navigated or closed')
    }
    if (method === 'Target.closeTarget' && count > 1) {
      pages.delete(String(params.targetId))
      const detached = { method: 'Target.detachedFromTarget', params }
      for (const listener of listeners) listener(detached as unknown as BrowserEvent)
    }
    return {}
  }

  const connection = { send, session: () => send, listen: (listener: never) => listeners.push(listener) }
  return { connection: connection as unknown as Connection, pages, attach }
}

const bounds = { x: 0, y: 0, width: 100, height: 100 }
const window = { markClosed() {} } as ChromiumWindow

test('a page that is reloaded opens one window all the same, and a closed page goes in any case', async () => {
  const browser = createBrowser()
  const pages = followPages(browser.connection, 'x')
  browser.attach()
  await pages.open(bounds, window)
  const second = await pages.open(bounds, window)
  await expect.poll(() => [...browser.pages]).toEqual(['1', second.targetId])
  await pages.close(second)
  expect([...browser.pages]).toEqual(['1'])
})

test('a page that opens nothing while somebody chooses a file is asked again', async () => {
  const browser = createBrowser({ silentOrders: 1 })
  const pages = followPages(browser.connection, 'x')
  browser.attach()
  await pages.open(bounds, window)
  // Takes over two seconds: the first order succeeds without a page, and the next goes out only
  // when the wait of silenceMs is over.
  const { targetId } = await pages.open(bounds, window)
  expect([...browser.pages]).toEqual(['1', targetId])
})

test('a page that nobody has asked for is closed', async () => {
  const browser = createBrowser()
  followPages(browser.connection, 'x')
  browser.attach()
  browser.attach()
  await expect.poll(() => [...browser.pages]).toEqual(['1'])
})
