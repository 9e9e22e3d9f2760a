// The shell's side door: a local socket on which tests and tools see the windows and do what a user would.
import { chmodSync, rmSync } from 'node:fs'
import { createServer, type Server, type Socket } from 'node:net'
import { createInterface } from 'node:readline'
import type { Rectangle } from '../api.ts'
import type { DialogAnswer, Dialogs } from './dialogs.ts'
import type { ChromiumWindow } from './window.ts'

export interface ControlOptions {
  dialogs: Dialogs
  /** Addresses and folders handed to the system. */
  opened: string[]
  windows(): ChromiumWindow[]
}

interface Order {
  id?: unknown
  order?: unknown
  value?: unknown
  url?: unknown
  bounds?: unknown
}

/**
 * Takes one JSON order per line and writes back one line of JSON for it, a failure included.
 */
export function openControl(path: string, { dialogs, opened, windows }: ControlOptions): Server {
  function find(url: unknown): ChromiumWindow {
    const window = windows().find(({ webContents }) => webContents.getURL() === url)
    if (!window) throw new Error(`No window shows ${url}`)
    return window
  }

  // Only minimize and restore wait for this; close and move act at once.
  async function findSettled(url: unknown): Promise<ChromiumWindow> {
    const window = find(url)
    await window.settled()
    return window
  }

  async function carryOut({ order, value, url, bounds }: Order): Promise<unknown> {
    switch (order) {
      case 'windows':
        return Promise.all(windows().map(async window => ({ ...window.record, title: await window.title() })))
      case 'answer':
        return dialogs.answer(value as DialogAnswer)
      case 'dialogs':
        return dialogs.shown
      case 'opened':
        return opened
      case 'minimize':
        return (await findSettled(url)).minimize()
      case 'restore':
        return (await findSettled(url)).restore()
      case 'close':
        return find(url).close()
      case 'move':
        return find(url).moveByUser(bounds as Partial<Rectangle>)
      default:
        throw new Error(`Unknown order: ${order}`)
    }
  }

  async function reply(socket: Socket, line: string): Promise<void> {
    // Stays undefined for a line that is no JSON, so that the failure carries no id.
    let id: unknown
    try {
      const order: Order = JSON.parse(line)
      id = order.id
      // JSON.stringify drops undefined, so an order without a result answers null.
      const value = (await carryOut(order)) ?? null
      socket.write(`${JSON.stringify({ id, ok: true, value })}\n`)
    } catch (error) {
      socket.write(
        `${JSON.stringify({ id, ok: false, error: error instanceof Error ? error.message : String(error) })}\n`,
      )
    }
  }

  // Listening would fail on a socket file left by an earlier run.
  rmSync(path, { force: true })
  const server = createServer(socket => {
    // Without a listener, a socket error would be thrown and end the process.
    socket.on('error', () => {})
    // Replies are not waited for, so a slow order may be answered after a later one; the id tells
    // them apart.
    createInterface(socket).on('line', line => reply(socket, line))
  })
  // The file exists only once the server listens; from then on only its owner may use it.
  server.listen(path, () => chmodSync(path, 0o600))
  // The listening server alone does not keep the process running.
  server.unref()
  return server
}
