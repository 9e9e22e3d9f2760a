// Service-flow bundles: a whole flow with its documents and media in one file.
// No flow can be made yet, so there is none to inspect and no bundle to read.
import type { FlowInspection } from '../../common/bridge-api.ts'
import type { LibraryHandle } from '../../common/storage-types.ts'

export interface FlowOptions {
  /** Scripture and hymn cues may travel too. */
  allowSpecial: boolean
}

/** What a bundle says of its content; only the functions here look into it. */
export type FlowManifest = Readonly<Record<string, unknown>>

export async function inspectFlow(
  _library: LibraryHandle,
  _id: unknown,
  _options: FlowOptions,
): Promise<FlowInspection & { manifest: FlowManifest }> {
  throw new Error('无效的本场流程。')
}

export async function writeBundle(
  _path: string,
  _library: LibraryHandle,
  _manifest: FlowManifest,
  _options: FlowOptions,
): Promise<void> {
  throw new Error('无效的本场流程。')
}

export async function readBundle(_path: string, _library: LibraryHandle, _options: FlowOptions): Promise<FlowManifest> {
  throw new Error('此版本还不能读取备播包。')
}

export async function importFlow(
  _library: LibraryHandle,
  _manifest: FlowManifest,
  _options: FlowOptions,
): Promise<{ id: string; name: string; count: number }> {
  throw new Error('此版本还不能读取备播包。')
}
