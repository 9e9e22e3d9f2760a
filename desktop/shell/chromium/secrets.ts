// Encrypts short secrets with a key of this user-data folder, which only its user can read.
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Shell } from '../api.ts'

const algorithm = 'aes-256-gcm'
const keyLength = 32
const nonceLength = 12
const tagLength = 16

export function createSecrets(folder: () => string): Shell['safeStorage'] {
  function key(): Buffer {
    const file = join(folder(), 'secrets.key')
    const known = existsSync(file) && readFileSync(file)
    // A full disk or a power cut may have left less than a key: then no secret was ever kept with it.
    if (known && known.length === keyLength) return known
    mkdirSync(folder(), { recursive: true, mode: 0o700 })
    const made = randomBytes(keyLength)
    writeFileSync(file, made, { mode: 0o600, flush: true })
    return made
  }

  return {
    isAsyncEncryptionAvailable: async () => true,
    async encryptStringAsync(text) {
      const nonce = randomBytes(nonceLength)
      const cipher = createCipheriv(algorithm, key(), nonce)
      const content = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()])
      return Buffer.concat([nonce, cipher.getAuthTag(), content])
    },
    async decryptStringAsync(encrypted) {
      const decipher = createDecipheriv(algorithm, key(), encrypted.subarray(0, nonceLength))
      decipher.setAuthTag(encrypted.subarray(nonceLength, nonceLength + tagLength))
      const text = decipher.update(encrypted.subarray(nonceLength + tagLength), undefined, 'utf8')
      return { result: text + decipher.final('utf8') }
    },
  }
}
