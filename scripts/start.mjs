// `npm start`: prepares what is missing, then runs the program. On Linux it runs in the foreground and ends with its
// exit code; elsewhere it runs alone.
import { spawn } from 'node:child_process'
import { existsSync, mkdirSync, openSync, statSync, truncateSync } from 'node:fs'
import module from 'node:module'
import { join } from 'node:path'
import { electronProgram } from './electron.mjs'
import { electronFolder, findNode, oldestNode, prepare, root } from './prepare.mjs'
import { say } from './say.mjs'
import { endTurn, takeTurn } from './turn.mjs'

const parentPollMs = 1000
const longestLogBytes = 1_000_000
const parent = process.ppid
const launchArguments = process.argv.slice(2)

/** Volunteers close the terminal that they have started from; on Windows and macOS that would darken the screens. */
function startAlone() {
  const log = join(root, 'build/program.log')
  mkdirSync(join(root, 'build'), { recursive: true })
  const output = openSync(log, 'a')
  if (statSync(log).size > longestLogBytes) truncateSync(log)
  const host = spawn(electronProgram(electronFolder), [root, ...launchArguments], {
    detached: true,
    stdio: ['ignore', output, output],
  })
  host.on('error', error => {
    console.error(error.message)
    process.exitCode = 1
  })
  host.on('spawn', () => {
    host.unref()
    say('岚光投影已启动，可以关闭这个窗口。日志：{0}', log)
  })
}

async function startInForeground() {
  const electron = existsSync(electronProgram(electronFolder))
  // When npm is ended from outside, only the shell between it and this process hears of it.
  setInterval(() => process.ppid !== parent && process.kill(process.pid, 'SIGTERM'), parentPollMs).unref()

  if (!electron && Number.parseInt(process.versions.node, 10) >= oldestNode) {
    // npm has already started the project's own Node, so the host needs no process of its own.
    module.enableCompileCache(join(root, 'build/compile-cache'))
    await import('../build/main-chromium.mjs')
    return
  }
  // On Wayland, which it would choose by itself, no program can place its windows.
  const platform = process.env.DISPLAY ? ['--ozone-platform=x11'] : []
  const command = electron
    ? [join(electronFolder, 'cli.js'), ...platform, root]
    : [join(root, 'build/main-chromium.mjs')]
  // The channel closes when this process ends, in whatever way, and the host then ends too.
  const stdio = ['inherit', 'inherit', 'inherit', 'ipc']
  const host = spawn(findNode(), [...command, ...launchArguments], { stdio })
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => host.kill(signal))
  host.on('exit', code => process.exit(code ?? 1))
}

await takeTurn()
prepare({ isStart: true })
endTurn()
if (process.platform === 'linux') await startInForeground()
else startAlone()
