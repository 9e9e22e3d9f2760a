// What the checks have proved: an item that could be played still can, until something is written that it stands on.

import type { CueContent } from '../../../common/flow-records.ts'
import type { StorageSpace } from '../../../common/storage.ts'
import { standsOn } from '../../../stage/stage.ts'
import { given } from '../given.ts'
import type { OutputChecks } from '../options.ts'

type CheckItem = OutputChecks['checkItem']

/** The items by all that they say. */
const proven = new Map<string, CueContent>()
let changes = 0

/** Something to play has been written or deleted. */
export function forgetTouched(space: StorageSpace, key: string): void {
  changes += 1
  for (const [name, item] of proven) if (standsOn(item, space, key)) proven.delete(name)
}

/** Whatever earlier checks have found: the library may have been changed from elsewhere. */
export const checkAnew: CheckItem = async (item, ...how) => {
  const name = JSON.stringify(item)
  const before = changes
  proven.delete(name)
  await given.outputChecks.checkItem(item, ...how)
  // What has changed meanwhile may be what was checked.
  if (changes === before) proven.set(name, item)
}

export const checkOnce: CheckItem = async (item, ...how) => {
  if (!proven.has(JSON.stringify(item))) await checkAnew(item, ...how)
}
