// The browser's pages: one for each window, made and closed here. A page that nobody here has asked for, be it
// another page or the browser itself that opens it, is closed at once.
import { setTimeout as sleep } from 'node:timers/promises'
import type { Protocol } from 'devtools-protocol'
import type { Rectangle } from '../api.ts'
import type { Connection } from './connection.ts'
import { type PageTarget, preparePage } from './contents.ts'
import type { ChromiumWindow } from './window.ts'

/** How often a page is asked to open a window, and the pause in which one that is being reloaded comes back. */
const openAttempts = 50
const openPauseMs = 20
/** While somebody chooses a file in the page it opens none, and says nothing. */
const silenceMs = 2000
const closePauseMs = 200

/** Without a position the window appears where the console is. */
type WindowPlace = Pick<Rectangle, 'width' | 'height'> & Partial<Rectangle>

export interface Pages {
  open(place: WindowPlace, window: ChromiumWindow): Promise<PageTarget>
  /** Settles when the page has gone. */
  close(page: PageTarget): Promise<void>
}

export function followPages({ send, session, listen }: Connection, secret: string): Pages {
  const pages = new Map<string, PageTarget>()
  const windows = new Map<string, ChromiumWindow>()
  /** Who waits for the pages that the browser is about to make. */
  const expected: ((page: PageTarget) => void)[] = []
  /** The page that the browser starts with becomes the first window's. */
  const spare = Promise.withResolvers<PageTarget>()
  let spareIsFree = true

  function attach({ sessionId, targetInfo, waitingForDebugger }: Protocol.Target.AttachedToTargetEvent): void {
    const { targetId, type } = targetInfo
    // The layer's own extension, for one, is no page.
    if (type !== 'page') return
    const sendToPage = session(sessionId, event => windows.get(targetId)?.webContents.receive(event))
    const page = { targetId, send: sendToPage, prepared: preparePage(sendToPage, secret) }
    if (waitingForDebugger) sendToPage('Runtime.runIfWaitingForDebugger').catch(() => {})
    const take = pages.size === 0 ? spare.resolve : expected.shift()
    pages.set(targetId, page)
    if (take) take(page)
    else close(page)
  }

  listen(({ method, params }) => {
    if (method === 'Target.attachedToTarget') attach(params)
    if (method !== 'Target.detachedFromTarget' || !params.targetId) return
    pages.delete(params.targetId)
    windows.get(params.targetId)?.markClosed()
    windows.delete(params.targetId)
  })
  const following = { autoAttach: true, waitForDebuggerOnStart: true, flatten: true, filter: [{ type: 'page' }] }
  send('Target.setAutoAttach', following).catch(spare.reject)
  spare.promise.catch(() => {})

  /** The browser accepts the order for a page that is only just appearing, and forgets it. */
  async function close({ targetId }: PageTarget): Promise<void> {
    while (pages.has(targetId)) {
      try {
        await send('Target.closeTarget', { targetId })
      } catch {
        // It has gone by itself, maybe with the whole browser.
        return
      }
      await sleep(closePauseMs, undefined, { ref: false })
    }
  }

  /** Only a page can make a window without the browser's own bars, so the oldest one is asked to. */
  async function make({ x, y, width, height }: WindowPlace): Promise<PageTarget> {
    const position = x === undefined ? '' : `left=${x},top=${y},`
    const features = `noopener,popup,${position}width=${width},height=${height}`
    const expression = `window.open('about:blank#${secret}', '_blank', '${features}')`
    const made = Promise.withResolvers<PageTarget>()
    expected.push(made.resolve)
    for (let attempt = 1; ; ) {
      const [opener] = pages.values()
      if (!opener) throw new Error('No window is left to open another one')
      try {
        await opener.send('Runtime.evaluate', { expression, userGesture: true })
        const page = await Promise.race([made.promise, sleep(silenceMs)])
        if (page) return page
      } catch (error) {
        // A page that is just being reloaded may have opened it or not; one too many is closed.
        if (attempt++ === openAttempts) {
          expected.splice(expected.indexOf(made.resolve), 1)
          throw error
        }
        await sleep(openPauseMs)
      }
    }
  }

  return {
    close,
    async open(place, window) {
      const isFirst = spareIsFree
      spareIsFree = false
      const page = await (isFirst ? spare.promise : make(place))
      windows.set(page.targetId, window)
      return page
    },
  }
}
