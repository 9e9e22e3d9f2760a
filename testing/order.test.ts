/*
 * Reads the source files as text and holds their imports to an order of folders, those inside the
 * assistant to an order of floors, and each listed folder to a limit on files that call each other
 * in a ring. The import tests gather their faults before they expect none, so one run names them
 * all. The last test writes a small project into a temporary directory and tries the ring search
 * itself on it.
 */
import { globSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, relative, resolve } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { findRings, readCalls } from './rings.ts'

const root = resolve(import.meta.dirname, '..')

/** From the ground up: a folder imports only what stands before it. The host imports the first two. */
const order = 'common slides scripture hymns media account editor presentations stage assistant output console'.split(
  ' ',
)

/** The floors of the assistant in the same way. The files of the folder itself are the ground. */
const assistant = 'assistant'
const floors = [
  'ground',
  ...'list play panel library lookup readiness flow-manager setup.ts live-assistant.ts'.split(' '),
]

/**
 * Takes only relative paths in single quotes after `from` or `import(`, so packages do not count.
 * The '..' drops the file's own name: '../common/a.ts' in console/b.ts becomes common/a.ts.
 */
function readImports(file: string): string[] {
  const text = readFileSync(join(root, file), 'utf8')
  return [...text.matchAll(/(?:from|import\()\s*'(\.[^']+)'/g)].map(([, path = '']) => join(file, '..', path))
}

test('every import leads to a folder further down', () => {
  const faults: string[] = []
  for (const file of globSync(`{desktop,${order}}/**/*.{ts,tsx}`, { cwd: root, exclude: ['**/*.test.ts'] })) {
    const [folder = ''] = file.split('/')
    // For hymns, at index 3, this leaves common, slides and scripture. For common it leaves
    // nothing.
    const below = order.slice(0, folder === 'desktop' ? 2 : order.indexOf(folder))
    for (const path of readImports(file)) {
      const [target = ''] = path.split('/')
      // A path whose first part ends in .json is a file in the root, which belongs to no folder.
      if (target !== folder && !target.endsWith('.json') && !below.includes(target)) {
        faults.push(`${file} imports ${path}: ${folder}/ may import ${below.join(', ') || 'nothing'}`)
      }
    }
  }
  expect(faults, 'what an area needs from above is given to it when it is created').toEqual([])
})

test('inside the assistant every import leads to a floor further down', () => {
  // A file in list/ is on floor 1. A name that is not among the floors gives -1, which is raised
  // to 0, the ground.
  const floorOf = (file: string) => {
    const [part = ''] = relative(assistant, file).split('/')
    return Math.max(0, floors.indexOf(part))
  }
  // Imports within one floor pass. Those that leave the assistant are judged by the test above.
  const faults = globSync(`${assistant}/**/*.ts`, { cwd: root, exclude: ['**/*.test.ts'] }).flatMap(file =>
    readImports(file)
      .filter(path => path.startsWith(assistant) && floorOf(path) > floorOf(file))
      .map(path => `${file} imports ${path}`),
  )
  expect(faults, 'a lower floor sets state, or answers what has happened; what is seen follows').toEqual([])
})

/** How many files of a folder call each other in a ring. It may only become less. */
const ringed = {
  assistant: 0,
  scripture: 0,
  output: 0,
  console: 0,
  stage: 0,
  account: 0,
  hymns: 0,
  media: 0,
  presentations: 4,
  editor: 0,
}

test.each(Object.entries(ringed))('no more files of %s/ than %i call each other in a ring', (folder, most) => {
  const rings = findRings(readCalls(root, folder))
  const files = rings.flat()
  expect(files.length, `the rings:\n${rings.map(ring => ring.join(' ')).join('\n')}`).toBeLessThanOrEqual(most)
})

test('a ring is found through a record of calls, and through one that is given from above', () => {
  const folder = mkdtempSync(join(tmpdir(), 'rings-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const write = (name: string, ...lines: string[]) => writeFileSync(join(folder, name), `${lines.join('\n')}\n`)
  write(
    'calls.ts',
    'export interface Listed {',
    '  add(): void',
    '}',
    'export interface Played {',
    '  play(): void',
    '}',
  )
  write('area.ts', 'export interface Area {', '  calls: Listed & Played', '}')
  write(
    'list.ts',
    'export function createList({ calls }: Area): Listed {',
    '  return {',
    '    add: () => calls.play(),',
    '  }',
    '}',
  )
  // Neither list.ts nor play.ts names the other: they meet only through the type of `calls`, which
  // joins Listed and Played.
  write(
    'play.ts',
    'export function createPlay({ calls }: Area): Played {',
    '  return {',
    '    play() {',
    '      calls.add()',
    '    },',
    '  }',
    '}',
  )
  write('given.ts', 'let given: Played', 'export function give(calls: Played): void {', '  given = calls', '}')
  // The import runs one way only; the record handed to give() closes the ring.
  write('start.ts', "import { give } from './given.ts'", 'give({ play() {} })')
  // Imports alone make no ring, so this file must not turn up in the result.
  write('alone.ts', "import { createList } from './list.ts'", "import type { Area } from './area.ts'")
  // Calls of the same name that have nothing else in common.
  write('timer.ts', 'export interface Timer {', '  play(): void', '}')
  write(
    'watch.ts',
    "import './rest.ts'",
    'export function createWatch(): Timer {',
    '  return {',
    '    play() {},',
    '  }',
    '}',
  )
  // Calls play of Played, while watch.ts supplies play of Timer. Matching by the method's name
  // alone would wrongly join the two files.
  write('rest.ts', 'export function rest(only: Played): void {', '  only.play()', '}')
  expect(findRings(readCalls(folder, '.')).sort()).toEqual([
    ['given.ts', 'start.ts'],
    ['list.ts', 'play.ts'],
  ])
})
