// `npm test`: prepares what is missing, checks style, types and unused code, then runs every test, or those named.
import { spawnSync } from 'node:child_process'
import { readFileSync, rmSync } from 'node:fs'
import { join, relative } from 'node:path'
import { findNode, installForTests, prepare, root, run } from './prepare.mjs'

/** More failed files than this are no hiccup. */
const mostSecondTries = 5

prepare()
installForTests()
const node = findNode()
run(node, 'scripts/check.mjs')

const results = join(root, 'build/test-results.json')
const reports = ['--reporter=default', '--reporter=json', `--outputFile.json=${results}`]

/** Answers whether the run was sound, and what became of each file. */
function runTests(args) {
  rmSync(results, { force: true })
  const vitest = ['node_modules/vitest/vitest.mjs', 'run', ...reports, ...args]
  const { status } = spawnSync(node, vitest, { cwd: root, stdio: 'inherit' })
  return { isSound: status === 0, files: JSON.parse(readFileSync(results, 'utf8')).testResults }
}

let { isSound, files } = runTests(process.argv.slice(2))
let saved = []
const failedFiles = files.filter(({ status }) => status === 'failed').map(({ name }) => name)
// One hiccup of a shared machine fails no whole run, be it in a test or in what prepares it.
if (process.env.CI && failedFiles.length > 0 && failedFiles.length <= mostSecondTries) {
  console.log(`Second try of ${failedFiles.map(name => relative(root, name)).join(', ')}`)
  const second = runTests(failedFiles)
  isSound = second.isSound
  files = [...files.filter(({ name }) => !failedFiles.includes(name)), ...second.files]
  saved = second.files.filter(({ status }) => status === 'passed').map(({ name }) => relative(root, name))
}

// Said at the end, where it is read: a real race shows first as a file that fails now and then.
if (process.env.CI) console.log(`Files that passed only at their second try: ${[saved.length, ...saved].join(' ')}`)

const tests = files.flatMap(({ assertionResults }) => assertionResults)
const count = wanted => tests.filter(({ status }) => status === wanted).length
// A file that breaks before its first test has no failed test, but fails the run.
const failed = Math.max(count('failed'), isSound ? 0 : 1)
const skipped = count('skipped')
console.log(`${count('passed')} passed, ${failed} failed${skipped ? `, ${skipped} skipped` : ''}`)
process.exit(failed > 0 ? 1 : 0)
