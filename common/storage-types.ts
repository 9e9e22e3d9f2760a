// What pages and host agree on about the library: spaces, records, operations, checks and errors.

export const storageSpaces = [
  'editorDrafts',
  'presentations',
  'slideCloudLinks',
  'countdowns',
  'reminders',
  'hymnSongs',
  'hymnScores',
  'hymnOverrides',
  'mediaLists',
  'mediaFiles',
  'preferences',
] as const

export type StorageSpace = (typeof storageSpaces)[number]

export interface LibraryRow {
  key: string
  value: unknown
  version: string
}

export type LibraryOperation =
  | { space: StorageSpace; key: string; type: 'put' | 'add'; value: unknown }
  | { space: StorageSpace; key: string; type: 'delete' }

/** With a key the record's version is compared, without one the version of the whole space; null: absent. */
export interface VersionCheck {
  space: StorageSpace
  key?: string
  version: string | null
}

export type StorageErrorName = 'StorageError' | 'StorageConflict' | 'ConstraintError' | 'QuotaExceededError'

/** The largest attachment in bytes. */
export const binaryLimit = 110 * 1024 * 1024

/** An attachment inside a stored value; its bytes are kept once for each content hash. */
export interface AssetReference {
  $asset: string
  type: string
  name?: string
  lastModified?: number
}

export function isAssetReference(value: unknown): value is AssetReference {
  return typeof value === 'object' && value !== null && '$asset' in value && typeof value.$asset === 'string'
}

/** SHA-256 of an attachment and of its parts, in lowercase hexadecimal. */
export interface AssetDigests {
  size: number
  whole: string
  parts: string[]
}

/** Reads attachments without holding up the host, however big they are. */
export interface AssetReader {
  read(id: string): Promise<Uint8Array<ArrayBuffer> | undefined>
  digests(id: string, partBytes: number): Promise<AssetDigests | undefined>
}

/** What the other parts of the host use of the opened library. */
export interface LibraryHandle {
  readonly path: string
  readonly directory: string
  /** Runs one request of the page protocol inside the host; fails with a library error. */
  execute(request: unknown): unknown
  /** A batch is stored whole or not at all; `imported` is false when the source was imported before. */
  commit(operations: LibraryOperation[], checks?: VersionCheck[], source?: string): { imported: boolean }
  handle(request: Request): Promise<Response>
  /** The copy's path, or nothing when a library without records was to get its daily copy. */
  backupNow(label?: string): Promise<string | undefined>
  get(space: string, key: string): unknown
  assetSize(id: string): number | undefined
  readAsset(id: string): Uint8Array | undefined
  readonly assets: AssetReader
  importAsset(id: string, bytes: Uint8Array): void
  /** Without holding up the host. The id is the hash of the bytes, which the caller has no longer. */
  storeAsset(id: string, bytes: Uint8Array<ArrayBuffer>): Promise<void>
  close(): void
}

export interface PresentationOutlineSlide {
  title: string
  groupId?: string
  flowPageId?: string
  hasMedia: boolean
  hiddenInShow?: true
  clickToPlay: boolean
  mediaItems?: { name: string; type: 'audio' | 'video'; clickToPlay: boolean }[]
  conversionWarnings?: string[]
  sourceFonts?: string[]
}

export interface PresentationOutline {
  /** The version at which the pages got their ids. */
  flowPageOriginRevision?: string
  groups: unknown[]
  customShows?: unknown[]
  slides: PresentationOutlineSlide[]
}
