import { spawnSync } from 'node:child_process'
import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { temporaryFolder } from '../testing/fake-host.ts'

test('a program that ends while it writes leaves nothing behind', () => {
  const folder = temporaryFolder()
  const script = `
    import { readdirSync } from 'node:fs'
    import { writeWhole } from ${JSON.stringify(join(import.meta.dirname, 'whole-file.ts'))}
    const [folder] = process.argv.slice(1)
    await writeWhole(folder + '/service.lgflow', () => process.exit(readdirSync(folder).length))`
  const { status } = spawnSync(process.execPath, ['--input-type=module', '--eval', script, folder])
  expect(status).toBe(1)
  expect(readdirSync(folder)).toEqual([])
})
