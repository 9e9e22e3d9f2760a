// `npm test`: prepares what is missing, checks style and types, then runs every test, or those named.
import { spawnSync } from 'node:child_process'
import { readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { installForTests, node, prepare, root, run } from './prepare.mjs'

prepare()
installForTests()
run(node, 'node_modules/@biomejs/biome/bin/biome', 'check', '.', '--diagnostic-level=error')
for (const program of ['host', 'pages', 'tests']) {
  run(node, 'node_modules/typescript/bin/tsc', '-p', `tsconfig.${program}.json`)
}

const results = join(root, 'build/test-results.json')
rmSync(results, { force: true })
const reports = ['--reporter=default', '--reporter=json', `--outputFile.json=${results}`]
const { status } = spawnSync(node, ['node_modules/vitest/vitest.mjs', 'run', ...reports, ...process.argv.slice(2)], {
  cwd: root,
  stdio: 'inherit',
})
const { numPassedTests, numFailedTests, numPendingTests } = JSON.parse(readFileSync(results, 'utf8'))
// A file that breaks before its first test has no failed test, but fails the run.
const failed = Math.max(numFailedTests, status === 0 ? 0 : 1)
console.log(`${numPassedTests} passed, ${failed} failed${numPendingTests ? `, ${numPendingTests} skipped` : ''}`)
process.exit(failed > 0 ? 1 : 0)
