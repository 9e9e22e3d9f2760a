// The cache of downloaded score pages, a folder for each address of the store.
import { createHash } from 'node:crypto'
import { mkdir } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { writeWhole } from '../../whole-file.ts'

export function cacheFolder(directory: string, address: string): string {
  return join(directory, createHash('sha256').update(address).digest('hex'))
}

/** A page that can't be kept is fetched again next time. */
export async function cachePage(path: string, picture: Uint8Array): Promise<void> {
  try {
    await mkdir(dirname(path), { recursive: true })
    await writeWhole(path, file => file.writeFile(picture))
  } catch {
    // The folder may be full or read-only.
  }
}
