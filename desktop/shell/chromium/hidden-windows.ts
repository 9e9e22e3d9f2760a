// Whether the desktop has hidden a full-screen window, from its taskbar or to show itself. The browser calls such a window
// full screen still. The desktop knows better, and two small programs that come with Debian's Chromium can ask it.
import { execFile, spawn } from 'node:child_process'
import { promisify } from 'node:util'
import type { Rectangle } from '../api.ts'
import type { Send } from './connection.ts'

/** The desktop hides one window after the other, and on a busy machine takes its time for it. */
const unrestMs = 1000
/** The list of windows changes when the browser ends, and then the watcher notices that nobody reads it any more. */
const watched = ['_NET_ACTIVE_WINDOW', '_NET_SHOWING_DESKTOP', '_NET_CLIENT_LIST']
/** Places are whole numbers in both measures. */
const roundingPixels = 2

const ask = async (program: string, ...args: string[]) => (await promisify(execFile)(program, args)).stdout

/** The upper left corners of the browser's hidden full-screen windows, in the display's own pixels. */
async function findHidden(browser: Send): Promise<number[][]> {
  // While the desktop shows itself it may bring them back by itself. One that was minimised meanwhile would stay away.
  if (/= 1$/m.test(await ask('xprop', '-root', '_NET_SHOWING_DESKTOP'))) return []
  const { processInfo } = await browser('SystemInfo.getProcessInfo')
  const processId = processInfo.find(({ type }) => type === 'browser')?.id
  const ids = (await ask('xprop', '-root', '_NET_CLIENT_LIST')).match(/0x\w+/g) ?? []
  // A window may close meanwhile.
  const windows = await Promise.all(ids.map(id => ask('xwininfo', '-id', id, '-stats', '-wm').catch(() => '')))
  const marks = [/ Fullscreen$/m, / Hidden$/m, new RegExp(`Process id: ${processId}\\b`)]
  return windows
    .filter(text => marks.every(mark => mark.test(text)))
    .map(text => [...text.matchAll(/Absolute upper-left [XY]: +(-?\d+)/g)].map(([, length]) => Number(length)))
}

/** Answers for the window at this place, whose unit is so many pixels. */
export type IsHidden = (place: Rectangle, scaleFactor: number) => Promise<boolean>

/** Looks at the windows only when another one has become active or the desktop shows itself. */
export function watchHiding(browser: Send): IsHidden {
  let changedAt = 0
  /** By the window's place. */
  const lookedAt = new Map<string, number>()
  const watcher = spawn('xprop', ['-root', '-spy', ...watched], { stdio: ['ignore', 'pipe', 'ignore'] })
  watcher.stdout.on('data', () => {
    changedAt = Date.now()
  })
  // Where it is missing, nothing is known of what the desktop hides.
  watcher.on('error', () => {})
  process.once('exit', () => watcher.kill())
  return async ({ x, y }, scaleFactor) => {
    const place = `${x},${y}`
    if ((lookedAt.get(place) ?? 0) > changedAt + unrestMs) return false
    lookedAt.set(place, Date.now())
    const hidden = await findHidden(browser).catch(() => [])
    const isNear = (length: number | undefined, expected: number) =>
      Math.abs((length ?? Number.NaN) - expected * scaleFactor) <= roundingPixels
    return hidden.some(([left, top]) => isNear(left, x) && isNear(top, y))
  }
}
