// Reads and writes ZIP archives: document packages and PPTX files. Nothing else loads the library behind it.

import { unzipSync, Zip, ZipPassThrough } from 'fflate'

export interface ArchiveEntry {
  name: string
  /** In bytes, the larger of what the entry declares and what it packs: a stored entry gives all that it packs. */
  size: number
}

export interface Archive {
  entries: readonly ArchiveEntry[]
  /** Reads the whole directory each time, and holds all it unpacks: ask for portions of some 64 MB. */
  unpack(names: readonly string[]): Map<string, Uint8Array<ArrayBuffer>>
}

/** Without a message, since the library's own says nothing to an operator: each caller has its sentence. */
const damaged = (cause: unknown) => new Error('', { cause })

/**
 * `judge` sees every entry in the archive's order before anything is unpacked; what it throws ends the reading.
 * A file that is no archive or a damaged one fails without a message.
 */
export function openArchive(bytes: Uint8Array, judge: (entry: ArchiveEntry) => void): Archive {
  const entries: ArchiveEntry[] = []
  let refusal: { reason: unknown } | undefined
  try {
    unzipSync(bytes, {
      filter({ name, size, originalSize }) {
        const entry = { name, size: Math.max(size, originalSize) }
        try {
          judge(entry)
        } catch (reason) {
          refusal = { reason }
          throw reason
        }
        entries.push(entry)
        return false
      },
    })
  } catch (error) {
    throw refusal ? refusal.reason : damaged(error)
  }
  return {
    entries,
    unpack(names) {
      const wanted = new Set(names)
      try {
        const files = unzipSync(bytes, { filter: ({ name }) => wanted.has(name) })
        return new Map(Object.entries(files as Record<string, Uint8Array<ArrayBuffer>>))
      } catch (error) {
        throw damaged(error)
      }
    },
  }
}

export interface ArchiveWriter {
  /** With the file that the bytes are from, the archive refers to it and holds no second copy. */
  add(name: string, bytes: Uint8Array, file?: Blob): void
  finish(): Blob
}

/** Stores the entries as they are, under one date: the same content gives the same bytes every time. */
export function createArchive(): ArchiveWriter {
  const modified = new Date(2020, 0, 1)
  /** Entries leave the page's memory as soon as they are complete. */
  const parts: Blob[] = []
  const pieces: Uint8Array<ArrayBuffer>[] = []
  const zip = new Zip((error, piece) => {
    if (error) throw error
    pieces.push(piece)
  })
  const keep = (bytes?: Uint8Array, file?: Blob) =>
    parts.push(new Blob(pieces.splice(0).map(piece => (file && piece === bytes ? file : piece))))
  return {
    add(name, bytes, file) {
      const entry = new ZipPassThrough(name)
      entry.mtime = modified
      zip.add(entry)
      entry.push(bytes, true)
      keep(bytes, file)
    },
    finish() {
      zip.end()
      keep()
      return new Blob(parts, { type: 'application/zip' })
    },
  }
}
