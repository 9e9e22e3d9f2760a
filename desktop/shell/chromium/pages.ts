// The browser's pages: one for each window, made and watched here. A page that another page asks for never opens.
import type { Protocol } from 'devtools-protocol'
import type { Rectangle } from '../api.ts'
import type { Connection } from './connection.ts'
import { type PageTarget, preparePage } from './contents.ts'
import type { ChromiumWindow } from './window.ts'

export type OpenPage = (bounds: Rectangle, window: ChromiumWindow) => Promise<PageTarget>

export function followPages({ send, session, listen }: Connection, secret: string): OpenPage {
  const pages = new Map<string, PageTarget>()
  const windows = new Map<string, ChromiumWindow>()
  /** Who waits for the pages that the browser is about to make. */
  const expected: ((page: PageTarget) => void)[] = []
  /** The page that the browser starts with becomes the first window's. */
  const spare = Promise.withResolvers<PageTarget>()
  let spareIsFree = true

  function attach({ sessionId, targetInfo, waitingForDebugger }: Protocol.Target.AttachedToTargetEvent): void {
    const { targetId, openerId } = targetInfo
    const take = openerId ? expected.shift() : spare.resolve
    if (!take) {
      send('Target.closeTarget', { targetId }).catch(() => {})
      return
    }
    const sendToPage = session(sessionId, event => windows.get(targetId)?.webContents.receive(event))
    const page = { targetId, send: sendToPage, prepared: preparePage(sendToPage, secret) }
    if (waitingForDebugger) sendToPage('Runtime.runIfWaitingForDebugger').catch(() => {})
    pages.set(targetId, page)
    take(page)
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

  /** Only a page can make a window without the browser's own bars, so the oldest one is asked to. */
  function make({ x, y, width, height }: Rectangle): Promise<PageTarget> {
    const [opener] = pages.values()
    if (!opener) return Promise.reject(new Error('No window is left to open another one'))
    const features = `noopener,popup,left=${x},top=${y},width=${width},height=${height}`
    const expression = `window.open('about:blank#${secret}', '_blank', '${features}')`
    return new Promise((resolve, reject) => {
      expected.push(resolve)
      opener.send('Runtime.evaluate', { expression, userGesture: true }).catch(reject)
    })
  }

  return async (bounds, window) => {
    const isFirst = spareIsFree
    spareIsFree = false
    const page = await (isFirst ? spare.promise : make(bounds))
    windows.set(page.targetId, window)
    return page
  }
}
