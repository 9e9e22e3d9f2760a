// `npm start`: prepares what is missing, then runs the program in the foreground and ends with its exit code.
import { spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import module from 'node:module'
import { join } from 'node:path'
import { node, prepare, root } from './prepare.mjs'

const oldestNode = 24
const parentPollMs = 1000
const parent = process.ppid

prepare({ isStart: true })
const electron = join(root, 'node_modules/electron')
// Electron's own starter fetches its binary where it is missing: wanted on Windows and macOS only.
const hasElectron = process.platform !== 'linux' || existsSync(join(electron, 'dist/electron'))

// When npm is ended from outside, only the shell between it and this process hears of it.
setInterval(() => process.ppid !== parent && process.kill(process.pid, 'SIGTERM'), parentPollMs).unref()

if (!hasElectron && Number.parseInt(process.versions.node, 10) >= oldestNode) {
  // npm has already started the project's own Node, so the host needs no process of its own.
  module.enableCompileCache(join(root, 'build/compile-cache'))
  await import('../build/main-chromium.mjs')
} else {
  const command = hasElectron ? [join(electron, 'cli.js'), root] : [join(root, 'build/main-chromium.mjs')]
  // The channel closes when this process ends, in whatever way, and the host then ends too.
  const stdio = ['inherit', 'inherit', 'inherit', 'ipc']
  const host = spawn(node, [...command, ...process.argv.slice(2)], { stdio })
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => host.kill(signal))
  host.on('exit', code => process.exit(code ?? 1))
}
