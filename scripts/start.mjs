// `npm start`: prepares what is missing, then runs the program in the foreground with its exit code.
import { spawn } from 'node:child_process'
import { node, prepare, root } from './prepare.mjs'

prepare()
const host = spawn(node, ['desktop/main-chromium.ts', ...process.argv.slice(2)], { cwd: root, stdio: 'inherit' })
host.on('exit', code => process.exit(code ?? 1))
