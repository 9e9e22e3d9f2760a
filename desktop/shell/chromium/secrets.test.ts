/*
 * Works on real folders: a second createSecrets on the same one acts as the restart, since the key
 * is kept only in its file.
 */
import { mkdtempSync, readdirSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { createSecrets } from './secrets.ts'

function temporaryFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'secrets-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  return folder
}

test('a secret is read back after a restart, by its user alone', async () => {
  const folder = temporaryFolder()
  const secret = await createSecrets(() => folder).encryptStringAsync('令牌 token')
  expect(await createSecrets(() => folder).decryptStringAsync(secret)).toEqual({ result: '令牌 token' })
  expect(secret.includes('token')).toBe(false)
  // One entry also proves that nothing but the key is stored; the mask drops the file type from
  // the mode.
  expect(readdirSync(folder).map(name => statSync(join(folder, name)).mode & 0o777)).toEqual([0o600])
  await expect(createSecrets(temporaryFolder).decryptStringAsync(secret)).rejects.toThrow()
  // Nonce and tag come first, so this flips a bit of the content, in place: the buffer is of no
  // use afterwards.
  secret[secret.length - 1]! ^= 1
  await expect(createSecrets(() => folder).decryptStringAsync(secret)).rejects.toThrow()
})

test('a key that a full disk has cut short is made anew', async () => {
  const folder = temporaryFolder()
  // 0 bytes instead of 32: encrypting replaces the file, and decrypting then reads the new key.
  writeFileSync(join(folder, 'secrets.key'), '')
  const secrets = createSecrets(() => folder)
  expect(await secrets.decryptStringAsync(await secrets.encryptStringAsync('token'))).toEqual({ result: 'token' })
})
