// Whether a sound or a film plays here. Decoding takes a while, so each is tried only once.

import { checkMediaFile } from '../../media/clips.ts'
import type { MediaType } from '../../media/records.ts'

/** What has proved itself in this page, by its content. */
const playable = new Set<string>()

export async function checkClip(
  type: MediaType,
  hash: string | undefined,
  read: () => Promise<Blob | undefined>,
  signal: AbortSignal,
): Promise<void> {
  const name = `${type} ${hash}`
  if (playable.has(name)) return
  await checkMediaFile(type, await read(), signal)
  if (hash) playable.add(name)
}
