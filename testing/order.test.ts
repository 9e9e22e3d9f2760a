import { globSync, readFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { expect, test } from 'vitest'

const root = resolve(import.meta.dirname, '..')

/** From the ground up: a folder imports only what stands before it. The host imports the first two. */
const order = 'common slides scripture hymns media account editor presentations assistant output console'.split(' ')

test('every import leads to a folder further down', () => {
  const faults: string[] = []
  for (const file of globSync(`{desktop,${order}}/**/*.{ts,tsx}`, { cwd: root, exclude: ['**/*.test.ts'] })) {
    const [folder = ''] = file.split('/')
    const below = order.slice(0, folder === 'desktop' ? 2 : order.indexOf(folder))
    for (const [, path = ''] of readFileSync(join(root, file), 'utf8').matchAll(/(?:from|import\()\s*'(\.[^']+)'/g)) {
      const [target = ''] = join(file, '..', path).split('/')
      if (target !== folder && !target.endsWith('.json') && !below.includes(target)) {
        faults.push(`${file} imports ${path}: ${folder}/ may import ${below.join(', ') || 'nothing'}`)
      }
    }
  }
  expect(faults, 'what an area needs from above is given to it when it is created').toEqual([])
})
