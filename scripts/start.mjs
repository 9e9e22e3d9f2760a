// `npm start`: prepares what is missing, then runs the program in the foreground and ends with its exit code.
import { spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { node, prepare, root } from './prepare.mjs'

prepare()
const electron = join(root, 'node_modules/electron')
// Electron's own starter fetches its binary where it is missing: wanted on Windows and macOS only.
const hasElectron = process.platform !== 'linux' || existsSync(join(electron, 'dist/electron'))
const command = hasElectron ? [join(electron, 'cli.js'), root] : [join(root, 'build/main-chromium.mjs')]

// The channel closes when this process ends, in whatever way, and the host then ends too.
const host = spawn(node, [...command, ...process.argv.slice(2)], {
  stdio: ['inherit', 'inherit', 'inherit', 'ipc'],
  env: { NODE_COMPILE_CACHE: join(root, 'build/compile-cache'), ...process.env },
})
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => host.kill(signal))
host.on('exit', code => process.exit(code ?? 1))
