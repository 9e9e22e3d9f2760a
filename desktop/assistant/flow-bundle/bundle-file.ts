// The file of a bundle: eight letters, the length of the manifest, the manifest, and the attachments back to back.
// A written one is complete or isn't there; of a read one everything is checked before a record comes of it.

import { createHash } from 'node:crypto'
import { type FileHandle, open } from 'node:fs/promises'
import { dirname } from 'node:path'
import type { LibraryHandle } from '../../../common/storage-types.ts'
import { writeWhole } from '../../whole-file.ts'
import { type BundleManifest, bundleLimit, encodeManifest, manifestLimit, validateManifest } from './bundle-manifest.ts'

const magic = Buffer.from('LGFLOW01')
const headBytes = magic.byteLength + 4
const largestFile = headBytes + manifestLimit + bundleLimit
/** Read and hashed in some milliseconds. */
const pieceBytes = 4 * 1024 * 1024

async function writeAll(file: FileHandle, bytes: Uint8Array): Promise<void> {
  for (let written = 0; written < bytes.byteLength; ) {
    const { bytesWritten } = await file.write(bytes, written)
    if (bytesWritten === 0) throw new Error('无法写入备播包。')
    written += bytesWritten
  }
}

/** `pass` gets the bytes piece by piece as they arrive. */
async function readAll(
  file: FileHandle,
  length: number,
  pass?: (piece: Uint8Array) => void,
): Promise<Uint8Array<ArrayBuffer>> {
  const bytes = new Uint8Array(length)
  for (let read = 0; read < length; ) {
    const { bytesRead } = await file.read(bytes, read, Math.min(pieceBytes, length - read))
    if (bytesRead === 0) throw new Error('备播包不完整。')
    pass?.(bytes.subarray(read, read + bytesRead))
    read += bytesRead
  }
  return bytes
}

/** Otherwise a stick that is pulled out can have lost the name. Not every system can do it. */
async function flushFolder(path: string): Promise<void> {
  const folder = await open(path).catch(() => undefined)
  await folder?.sync().catch(() => {})
  await folder?.close()
}

export async function writeBundle(
  path: string,
  library: Pick<LibraryHandle, 'assets'>,
  manifest: Readonly<Record<string, unknown>>,
): Promise<void> {
  validateManifest(manifest)
  const text = encodeManifest(manifest)
  const head = Buffer.alloc(headBytes)
  magic.copy(head)
  head.writeUInt32BE(text.byteLength, magic.byteLength)

  await writeWhole(path, async file => {
    await writeAll(file, head)
    await writeAll(file, text)
    for (const { hash, size } of (manifest as BundleManifest).assets) {
      const bytes = await library.assets.read(hash)
      if (bytes?.byteLength !== size) throw new Error('本机素材已更改，请重新检查。')
      await writeAll(file, bytes)
    }
  })
  await flushFolder(dirname(path))
}

function parseManifest(bytes: Uint8Array): BundleManifest {
  try {
    return JSON.parse(new TextDecoder().decode(bytes))
  } catch {
    throw new Error('整场备播包的清单无效。')
  }
}

async function readManifest(file: FileHandle): Promise<BundleManifest> {
  const { size } = await file.stat()
  if (size <= headBytes || size > largestFile) throw new Error('备播包超过本机导入限制。')
  const head = Buffer.from(await readAll(file, headBytes))
  if (!head.subarray(0, magic.byteLength).equals(magic)) throw new Error('请选择岚光投影的整场备播包。')
  const length = head.readUInt32BE(magic.byteLength)
  if (length === 0 || length > manifestLimit) throw new Error('整场备播包的清单无效。')
  const manifest = parseManifest(await readAll(file, length))
  const assetBytes = validateManifest(manifest)
  if (size !== headBytes + length + assetBytes) throw new Error('备播包不完整。')
  return manifest
}

/** The attachments are in the library afterwards. Nothing refers to them yet. */
export async function readBundle(
  path: string,
  library: Pick<LibraryHandle, 'assetSize' | 'storeAsset'>,
): Promise<BundleManifest> {
  const file = await open(path)
  try {
    const manifest = await readManifest(file)
    for (const { hash, size } of manifest.assets) {
      const digest = createHash('sha256')
      const bytes = await readAll(file, size, piece => digest.update(piece))
      if (digest.digest('hex') !== hash) throw new Error('备播包中有文件损坏。')
      if (library.assetSize(hash) !== size) await library.storeAsset(hash, bytes)
    }
    return manifest
  } finally {
    await file.close()
  }
}
