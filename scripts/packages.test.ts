import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { expect, test } from 'vitest'

interface LockedPackage {
  os?: string[]
  cpu?: string[]
  optionalDependencies?: Record<string, string>
}

const lock = readFileSync(resolve(import.meta.dirname, '../package-lock.json'), 'utf8')
const packages: Record<string, LockedPackage> = JSON.parse(lock).packages

test('every package with a part for this kind of computer has one for the others', () => {
  const missing: string[] = []
  for (const [name, { optionalDependencies = {} }] of Object.entries(packages)) {
    const parts = Object.keys(optionalDependencies).map(part => packages[`node_modules/${part}`])
    const has = (os: string, cpu: string) => parts.some(part => part?.os?.includes(os) && part.cpu?.includes(cpu))
    if (!has('linux', 'x64')) continue
    for (const os of ['linux', 'darwin', 'win32']) {
      for (const cpu of ['x64', 'arm64']) if (!has(os, cpu)) missing.push(`${name} on ${os} ${cpu}`)
    }
  }
  expect(missing).toEqual([])
})
