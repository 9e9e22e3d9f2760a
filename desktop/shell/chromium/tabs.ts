// Sound and zoom of single windows on a real display: no debugging command reaches them, but the browser's
// interface for extensions does, so a small one is loaded when it is first needed.
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import type { Connection, Send } from './connection.ts'

const pollMs = 20

const manifest = {
  manifest_version: 3,
  name: 'Shell',
  version: '1',
  permissions: ['tabs', 'debugger'],
  background: { service_worker: 'worker.js' },
}

export interface Tabs {
  /** The zoom lasts until the page is left. */
  setZoom(targetId: string, factor: number): Promise<void>
  setMuted(targetId: string, muted: boolean): Promise<void>
}

export function createTabs({ send, session }: Connection, folder: string): Tabs {
  let worker: Promise<Send> | undefined

  async function load(): Promise<Send> {
    mkdirSync(folder, { recursive: true })
    writeFileSync(join(folder, 'manifest.json'), JSON.stringify(manifest))
    writeFileSync(join(folder, 'worker.js'), '')
    const { id } = await send('Extensions.loadUnpacked', { path: folder })
    for (;;) {
      const { targetInfos } = await send('Target.getTargets')
      const target = targetInfos.find(({ type, url }) => type === 'service_worker' && url.includes(id))
      if (target) {
        const { sessionId } = await send('Target.attachToTarget', { targetId: target.targetId, flatten: true })
        const own = session(sessionId, () => {})
        // It can be found a moment before it has its interface.
        while ((await own('Runtime.evaluate', { expression: 'typeof chrome' })).result.value !== 'object')
          await sleep(pollMs)
        return own
      }
      await sleep(pollMs)
    }
  }

  async function run(targetId: string, task: string): Promise<void> {
    worker ??= load()
    const expression = `chrome.debugger.getTargets().then(async targets => {
      const { tabId } = targets.find(({ id }) => id === ${JSON.stringify(targetId)})
      ${task}
    })`
    const { exceptionDetails } = await (await worker)('Runtime.evaluate', { expression, awaitPromise: true })
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
  }

  return {
    setZoom: (targetId, factor) =>
      run(
        targetId,
        `await chrome.tabs.setZoomSettings(tabId, { scope: 'per-tab' })
         await chrome.tabs.setZoom(tabId, ${factor})`,
      ),
    setMuted: (targetId, muted) => run(targetId, `await chrome.tabs.update(tabId, { muted: ${muted} })`),
  }
}
