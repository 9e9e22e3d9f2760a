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
  /** Pages that the browser is about to make. */
  const expected = new Map<string, () => void>()
  /** The page that the browser starts with becomes the first window's. */
  const spare = Promise.withResolvers<string>()
  let spareIsFree = true

  function attach({ sessionId, targetInfo, waitingForDebugger }: Protocol.Target.AttachedToTargetEvent): void {
    const { targetId, openerId } = targetInfo
    if (openerId) {
      send('Target.closeTarget', { targetId }).catch(() => {})
      return
    }
    const page = session(sessionId, event => windows.get(targetId)?.webContents.receive(event))
    pages.set(targetId, { targetId, send: page, prepared: preparePage(page, secret) })
    if (waitingForDebugger) page('Runtime.runIfWaitingForDebugger').catch(() => {})
    expected.get(targetId)?.()
    spare.resolve(targetId)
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

  async function make({ x: left, y: top, width, height }: Rectangle): Promise<string> {
    const place = { left, top, width, height }
    const { targetId } = await send('Target.createTarget', { url: 'about:blank', newWindow: true, ...place })
    if (!pages.has(targetId)) await new Promise<void>(resolve => expected.set(targetId, resolve))
    expected.delete(targetId)
    return targetId
  }

  return async (bounds, window) => {
    const isFirst = spareIsFree
    spareIsFree = false
    const targetId = isFirst ? await spare.promise : await make(bounds)
    const page = pages.get(targetId)
    if (!page) throw new Error('The page closed at once')
    windows.set(targetId, window)
    return page
  }
}
