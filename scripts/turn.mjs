// Two installations at the same time would take each other's files away: starts prepare the clone one after the other.
import { statSync } from 'node:fs'
import { connect, createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { say } from './say.mjs'

const { dev, ino } = statSync(new URL('..', import.meta.url), { bigint: true })
const folder = process.platform === 'win32' ? '\\\\.\\pipe' : tmpdir()

/** A socket, since the system closes it with the last process that has it, however that ends. */
let turn

/** Answers nothing where somebody listens or has listened. Where nobody can, no start waits for another. */
function listen(path) {
  return new Promise(resolve => {
    const server = createServer()
    server.on('error', ({ code }) => resolve(code === 'EADDRINUSE' ? undefined : server))
    server.listen(path, () => resolve(server))
  })
}

/** Waits until nobody listens there any more. False if a killed process has left it, or another user has it. */
function outlast(path) {
  return new Promise(resolve => {
    const socket = connect(path, () => say('另一个窗口正在准备程序，请稍候。'))
    socket.on('error', ({ code }) => resolve(!['ECONNREFUSED', 'EACCES', 'EPERM'].includes(code)))
    socket.on('close', () => resolve(true))
    socket.resume()
  })
}

export async function takeTurn() {
  for (let number = 0; !turn; ) {
    const path = join(folder, `velarion-${dev}-${ino}-${number}`)
    turn = await listen(path)
    // What was left stays there, and the next one is tried: who took it away might take away a new one.
    if (!turn) number = (await outlast(path)) ? 0 : number + 1
  }
}

export const endTurn = () => turn.close()

/** What a start runs in the foreground may go on when the start is killed, and has the turn until then. */
export function foreground() {
  // None on Windows, where both end with their window.
  const { fd = -1 } = turn?._handle ?? {}
  return ['inherit', 'inherit', 'inherit', ...(fd < 0 ? [] : [fd])]
}
