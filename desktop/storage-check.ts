// Looks into library files beside the open one: whether one is whole, and what a copy holds.
import { DatabaseSync } from 'node:sqlite'
import { pathToFileURL } from 'node:url'
import { isDamage } from './storage-error.ts'

/**
 * Looks the file through from its first page to its last. SQLite checks how pages hang together, not what they hold: a
 * lost one may leave a text that is no JSON.
 */
export function isWhole(path: string): boolean {
  const database = new DatabaseSync(path)
  try {
    const { quick_check: verdict } = database.prepare('PRAGMA quick_check(1)').get() ?? {}
    const broken = database.prepare('SELECT 1 FROM records WHERE NOT json_valid(value) LIMIT 1').get()
    return verdict === 'ok' && broken === undefined
  } catch (error) {
    if (isDamage(error)) return false
    throw error
  } finally {
    database.close()
  }
}

/** A preference as the copy has it. */
export function readPreference(copy: string, key: string): unknown {
  const file = pathToFileURL(copy)
  // Nothing is written beside the copy.
  file.search = 'immutable=1'
  const database = new DatabaseSync(file, { readOnly: true })
  try {
    const select = database.prepare(`SELECT value FROM records WHERE namespace = 'preferences' AND key = ?`)
    const { value } = select.get(key) ?? {}
    return value && JSON.parse(`${value}`)
  } finally {
    database.close()
  }
}
