// A virtual display with a window manager, for what only visible windows show: real keys and clicks, and every
// colour that somebody in front of it would see.
import { execFileSync, spawn } from 'node:child_process'
import { once } from 'node:events'
import { closeSync, existsSync, mkdtempSync, openSync, readSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { delimiter, join } from 'node:path'
import type { Readable } from 'node:stream'
import { setTimeout as sleep } from 'node:timers/promises'

const pollMs = 5
const actTimeoutMs = 20_000
/** A window manager shows its own white for a moment whenever a window grows. */
const fewestLooks = 8
const { PATH = '' } = process.env
const isInstalled = (program: string) => PATH.split(delimiter).some(folder => existsSync(join(folder, program)))

/** The set-up for tests installs these where it may. */
export const hasVirtualDisplay = ['Xvfb', 'openbox', 'xdotool'].every(isInstalled)

export type Point = [x: number, y: number]

export interface VirtualDisplay {
  /** For the variable DISPLAY. */
  readonly name: string
  /** Does what a user would, in the words of `xdotool`; gives what it prints. */
  act(...order: string[]): string
  colorAt(point: Point): string
  /** Follows the colours (`rrggbb`) at these points until it is stopped, and gives all that were to be seen. */
  watch(...points: Point[]): () => string[]
  close(): void
}

/** The picture is a file that the server writes into: a header, a table of colours, then 4 bytes a pixel. */
function openPicture(path: string) {
  const file = openSync(path, 'r')
  const read = (length: number, position: number) => {
    const bytes = Buffer.alloc(length)
    readSync(file, bytes, 0, length, position)
    return bytes
  }
  const header = read(100, 0)
  const start = header.readUInt32BE(0) + header.readUInt32BE(76) * 12
  const lineLength = header.readUInt32BE(48)
  return {
    colorAt: ([x, y]: Point) =>
      read(4, start + y * lineLength + x * 4)
        .readUIntLE(0, 3)
        .toString(16)
        .padStart(6, '0'),
    close: () => closeSync(file),
  }
}

export async function openDisplay(size = '1600x900'): Promise<VirtualDisplay> {
  const folder = mkdtempSync(join(tmpdir(), 'display-'))
  // Without `-noreset` the server starts anew when its last client leaves. The first look for the window manager can be
  // that client, and the manager, just connecting, is thrown out for good.
  const serverOptions = ['-fbdir', folder, ...`-screen 0 ${size}x24 -nolisten tcp -noreset -displayfd 3`.split(' ')]
  const server = spawn('Xvfb', serverOptions, { stdio: ['ignore', 'ignore', 'ignore', 'pipe'] })
  const [number] = await once(server.stdio[3] as Readable, 'data')
  const name = `:${String(number).trim()}`
  const env = { ...process.env, DISPLAY: name }
  // An order that waits for what never comes would hold up the whole process, and with it every time limit.
  const options = { env, encoding: 'utf8', stdio: 'pipe', timeout: actTimeoutMs } as const
  const act = (...order: string[]) => execFileSync('xdotool', order, options).trim()
  const manager = spawn('openbox', { env, stdio: 'ignore' })
  const isManaged = () => {
    try {
      return Boolean(act('get_num_desktops'))
    } catch {
      return false
    }
  }
  while (!isManaged()) await sleep(50)
  const picture = openPicture(join(folder, 'Xvfb_screen0'))
  return {
    name,
    act,
    colorAt: picture.colorAt,
    watch(...points) {
      const seen = new Set<string>()
      const spots = points.map(point => ({ point, color: '', looks: 0 }))
      const timer = setInterval(() => {
        for (const spot of spots) {
          const color = picture.colorAt(spot.point)
          spot.looks = color === spot.color ? spot.looks + 1 : 1
          spot.color = color
          if (spot.looks >= fewestLooks) seen.add(color)
        }
      }, pollMs)
      return () => {
        clearInterval(timer)
        return [...seen]
      }
    },
    close() {
      picture.close()
      manager.kill()
      server.kill()
      rmSync(folder, { recursive: true })
    },
  }
}
