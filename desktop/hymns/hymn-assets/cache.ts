// Keeps downloaded score pages, a folder for each address of the store.
import { createHash, randomUUID } from 'node:crypto'
import { mkdir, open, rename, rm } from 'node:fs/promises'
import { dirname, join } from 'node:path'

export function cacheFolder(directory: string, address: string): string {
  return join(directory, createHash('sha256').update(address).digest('hex'))
}

/** A page that can't be kept is fetched again next time. */
export async function cachePage(path: string, picture: Uint8Array): Promise<void> {
  const unfinished = `${path}.${randomUUID()}.tmp`
  try {
    await mkdir(dirname(path), { recursive: true })
    const file = await open(unfinished, 'wx')
    try {
      await file.writeFile(picture)
      // Otherwise a power cut can leave an empty file under the page's name, which would be served for ever.
      await file.sync()
    } finally {
      await file.close()
    }
    await rename(unfinished, path)
  } catch {
    await rm(unfinished, { force: true }).catch(() => {})
  }
}
