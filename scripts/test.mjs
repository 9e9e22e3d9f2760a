// `npm test`: prepares what is missing, checks types and style, then runs every test.
import { spawnSync } from 'node:child_process'
import { node, prepare, root } from './prepare.mjs'

function run(...args) {
  const { status } = spawnSync(node, args, { cwd: root, stdio: 'inherit' })
  if (status !== 0) process.exit(status ?? 1)
}

prepare()
run('node_modules/@biomejs/biome/bin/biome', 'check', '.')
for (const program of ['host', 'pages', 'tests']) {
  run('node_modules/typescript/bin/tsc', '-p', `tsconfig.${program}.json`)
}
run('node_modules/vitest/vitest.mjs', 'run', ...process.argv.slice(2))
