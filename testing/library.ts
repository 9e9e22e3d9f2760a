// A library of its own for a test, in a temporary directory, and the bridge object through which a page
// saves its preferences there.
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { LibraryHandle } from '../common/storage-types.ts'
import { createStorage } from '../desktop/storage-host.ts'

export interface TestLibrary {
  library: LibraryHandle
  /** Closes the library and removes its directory. */
  remove(): void
}

export function createTestLibrary(): TestLibrary {
  const directory = mkdtempSync(join(tmpdir(), 'library-'))
  const library = createStorage({ directory })
  return {
    library,
    remove() {
      library.close()
      rmSync(directory, { recursive: true, force: true })
    },
  }
}

/** A page script: like the bridge's, its save returns when the library has answered. */
export const preferenceBridge = `
  window.localPreferences = {
    save(key, value) {
      const request = new XMLHttpRequest()
      request.open('POST', '/storage', false)
      request.setRequestHeader('Content-Type', 'application/json')
      request.send(JSON.stringify({ action: 'preference', space: 'preferences', key, value }))
      return request.status === 200 ? { ok: true } : { ok: false, ...JSON.parse(request.responseText) }
    },
  }`
