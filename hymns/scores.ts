// Where the pictures of score pages come from.

import type { ScorePage } from '../common/frames/hymn.ts'
import { storage } from '../common/storage.ts'

/** The stored picture of one score page, or nothing when the library has none. */
export async function readScore(key: string): Promise<Blob | undefined> {
  const picture = await storage.get('hymnScores', key)
  return picture instanceof Blob ? picture : undefined
}

/** The built-in songs of a score hymnal. */
export async function localScoreSongs(_hymnal: string): Promise<{ id: string; sourcePages: ScorePage[] }[]> {
  return []
}
