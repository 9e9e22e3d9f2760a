// Looks a library file through, from its first page to its last.
import { DatabaseSync } from 'node:sqlite'
import { isDamage } from './storage-error.ts'

/** SQLite checks how pages hang together, not what they hold: a lost one may leave a text that is no JSON. */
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
