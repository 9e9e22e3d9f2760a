// `npm run check`: style, types and unused code, all at the same time.
import { spawn } from 'node:child_process'
import { join } from 'node:path'
import { findNode, root } from './prepare.mjs'

const checks = [
  ['@biomejs/biome/bin/biome', 'check', '.'],
  ...['host', 'pages', 'tests'].map(program => ['typescript/bin/tsc', '-p', `tsconfig.${program}.json`]),
  ['knip/bin/knip.js', '--no-progress'],
]

const node = findNode()
for (const [program, ...args] of checks) {
  const check = spawn(node, [join('node_modules', program), ...args], { cwd: root, stdio: 'inherit' })
  check.on('exit', code => {
    if (code !== 0) process.exitCode = 1
  })
}
