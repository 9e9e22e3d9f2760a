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

test('a secret is read back after a restart, by its user alone', () => {
  const folder = temporaryFolder()
  const secret = createSecrets(() => folder).encryptString('令牌 token')
  expect(createSecrets(() => folder).decryptString(secret)).toBe('令牌 token')
  expect(secret.includes('token')).toBe(false)
  expect(readdirSync(folder).map(name => statSync(join(folder, name)).mode & 0o777)).toEqual([0o600])
  expect(() => createSecrets(temporaryFolder).decryptString(secret)).toThrow()
  secret[secret.length - 1]! ^= 1
  expect(() => createSecrets(() => folder).decryptString(secret)).toThrow()
})

test('a key that a full disk has cut short is made anew', () => {
  const folder = temporaryFolder()
  writeFileSync(join(folder, 'secrets.key'), '')
  const secrets = createSecrets(() => folder)
  expect(secrets.decryptString(secrets.encryptString('token'))).toBe('token')
})
