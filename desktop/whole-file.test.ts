import { spawnSync } from 'node:child_process'
import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { pretendPlatform, temporaryFolder } from '../testing/fake-host.ts'
import { renameWhole, writeWhole } from './whole-file.ts'

test('a virus scanner that holds a finished file for a moment stops no save', async () => {
  const fail = (code: string) => Promise.reject(Object.assign(new Error(code), { code }))
  // Each call takes one code from the list, so three tries fail and the fourth, finding none,
  // succeeds.
  const held = ['EPERM', 'EACCES', 'EBUSY']
  const move = vi.fn(async () => {
    const code = held.shift()
    if (code) await fail(code)
  })
  await renameWhole('draft', 'file', move)
  expect(move).toHaveBeenCalledTimes(4)
  await expect(renameWhole('draft', 'file', () => fail('EPERM'))).rejects.toThrow('EPERM')
  // A missing file won't come back by waiting, so this code is thrown at the first try.
  const lost = vi.fn(() => fail('ENOENT'))
  await expect(renameWhole('draft', 'file', lost)).rejects.toThrow('ENOENT')
  expect(lost).toHaveBeenCalledOnce()
})

test('Windows gives a scanner ten seconds', async () => {
  pretendPlatform('win32')
  let seconds = 0
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => seconds * 1000)
  onTestFinished(() => clock.mockRestore())
  // Each try takes three seconds of the replaced clock. Those at 3, 6 and 9 fail within the ten
  // allowed, and the one at 12 succeeds.
  const move = async () => {
    seconds += 3
    if (seconds < 10) throw Object.assign(new Error(`held for ${seconds} s`), { code: 'EPERM' })
  }
  await renameWhole('draft', 'file', move)
  expect(seconds).toBe(12)
})

test('a stick that is pulled out while a file is written is told in words', async () => {
  // `syscall` marks the error as the system's; without it the error would pass through unchanged.
  const pulledOut = Object.assign(new Error('EIO: i/o error, write'), { code: 'EIO', syscall: 'write' })
  const writing = writeWhole(join(temporaryFolder(), 'service.lgflow'), () => Promise.reject(pulledOut))
  await expect(writing).rejects.toThrow('无法写入所选位置，请重新选择。')
})

test('a program that ends while it writes leaves nothing behind', () => {
  const folder = temporaryFolder()
  // `process.exit` skips every `finally`, so only the exit handler can remove the draft. The exit
  // status is the number of files at that moment: 1 proves that the draft was there.
  const script = `
    import { readdirSync } from 'node:fs'
    import { writeWhole } from ${JSON.stringify(join(import.meta.dirname, 'whole-file.ts'))}
    const [folder] = process.argv.slice(1)
    await writeWhole(folder + '/service.lgflow', () => process.exit(readdirSync(folder).length))`
  const { status } = spawnSync(process.execPath, ['--input-type=module', '--eval', script, folder])
  expect(status).toBe(1)
  expect(readdirSync(folder)).toEqual([])
})
