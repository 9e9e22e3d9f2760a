// Lists of records as pages get them. Host and thread give the same answer: which of them reads is a matter of length.
import type { DatabaseSync, StatementSync } from 'node:sqlite'

/** A record as it lies in the library: its value is JSON text. */
export interface StoredRow {
  key: string
  value: string
  version: string
}

/** The rows of a space by the beginning of their keys, which is bound twice. No byte of UTF-8 is as high as FF. */
export const inList = `namespace = ? AND key >= ? AND key < ? || x'ff'`

export const prepareList = (database: DatabaseSync): StatementSync =>
  database.prepare(`SELECT key, value, version FROM records WHERE ${inList} AND json_valid(value) ORDER BY key`)

export const prepareSpaceVersion = (database: DatabaseSync): StatementSync =>
  database.prepare('SELECT version FROM namespace_versions WHERE namespace = ?')

/** Values go from the library to the page as the text that they are stored as, never parsed between. */
export function rowText({ key, value, version }: StoredRow): string {
  return `{"key":${JSON.stringify(key)},"value":${value},"version":${JSON.stringify(version)}}`
}

export function listText(version: string | null, rows: readonly StoredRow[]): string {
  return `{"version":${JSON.stringify(version)},"rows":[${rows.map(rowText).join(',')}]}`
}
