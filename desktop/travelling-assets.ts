// The attachments of records that travel to other computers: which ones a record names, and whether those that come
// with it are the same. Outside data passes here, so a record is also held to what records may look like at all.
import { binaryLimit } from '../common/storage-types.ts'
import { fieldsOf, isRecord } from '../common/unchecked.ts'
import { isAssetId } from './storage-batch.ts'

export interface RecordRules {
  /** Counted from the value itself, which stands at 0. */
  deepestLevel: number
  /** All texts, numbers, lists and objects together. */
  valueLimit?: number
  /** What is told of a record that breaks them. */
  faults: { size: string; reference: string; member: string }
}

const referenceMembers = new Set(['$asset', 'type', 'name', 'lastModified'])
/** Names that would change an object's nature once somebody copies it member by member. */
const unsafeMembers = new Set(['__proto__', 'prototype', 'constructor'])

/** The ids of the attachments that stand anywhere inside a value, in the order in which they are met. */
export function findAssets(value: unknown, rules: RecordRules): Set<string> {
  const { deepestLevel, valueLimit = Number.POSITIVE_INFINITY, faults } = rules
  const found = new Set<string>()
  let count = 0

  function visit(value: unknown, level: number): void {
    count += 1
    if (count > valueLimit || level > deepestLevel) throw new Error(faults.size)
    if (Array.isArray(value)) {
      for (const member of value) visit(member, level + 1)
      return
    }
    if (!isRecord(value)) return
    const names = Object.keys(value)
    if (Object.hasOwn(value, '$asset')) {
      const { $asset } = value
      if (!isAssetId($asset) || !names.every(name => referenceMembers.has(name))) throw new Error(faults.reference)
      found.add($asset)
      return
    }
    for (const name of names) {
      if (unsafeMembers.has(name)) throw new Error(faults.member)
      visit(value[name], level + 1)
    }
  }

  visit(value, 0)
  return found
}

export interface AssetRules {
  /** Of all together. */
  byteLimit: number
  faults: { entry: string; total: string }
}

/** The bytes of all listed attachments, if they are exactly those that the record names. */
export function measureAssets(
  list: readonly unknown[],
  named: ReadonlySet<string>,
  { byteLimit, faults }: AssetRules,
): number {
  const listed = new Set<string>()
  let total = 0
  for (const asset of list) {
    const { hash, size } = fieldsOf(asset)
    const isSized = Number.isInteger(size) && Number(size) >= 1 && Number(size) <= binaryLimit
    if (!isAssetId(hash) || listed.has(hash) || !isSized) throw new Error(faults.entry)
    listed.add(hash)
    total += Number(size)
  }
  const isComplete = listed.size === named.size && [...listed].every(hash => named.has(hash))
  if (total > byteLimit || !isComplete) throw new Error(faults.total)
  return total
}
