// Moving backgrounds from the service's catalog. No catalog can be read yet.
import type { MotionBackground } from '../../common/bridge-api.ts'
import type { LibraryHandle } from '../../common/storage-types.ts'

export interface MotionLibrary {
  list(): Promise<MotionBackground[]>
  download(id: unknown): Promise<void>
}

async function unreachable(): Promise<never> {
  throw new Error('无法读取在线背景。请联网后重试。')
}

export function createDesktopMotionLibrary(_library: LibraryHandle, _serviceOrigin: string): MotionLibrary {
  return { list: unreachable, download: unreachable }
}
