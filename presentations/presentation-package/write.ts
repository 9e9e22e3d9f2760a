// Writes a document as a package.

import { t } from '../../common/i18n.ts'
import { validateSlideDocument } from '../../slides/slide-objects.ts'
import type { PresentationDocument } from '../../slides/types.ts'
import { type ArchiveWriter, createArchive } from '../archive.ts'
import { sourceHash } from '../pages.ts'
import {
  assetEntry,
  createNodeCounter,
  documentEntry,
  type PackageOptions,
  type PackedAsset,
  packageFormat,
  packageLimits,
  packageVersion,
  unsafeKeys,
  withoutIdentity,
} from './format.ts'

/** Packs each content once, and reads each file object once. */
function createAssetPacker(
  archive: ArchiveWriter,
  progress: PackageOptions['progress'],
): (file: Blob) => Promise<PackedAsset> {
  const entries = new Map<Blob, string>()
  const packed = new Set<string>()
  const roomForAssets = packageLimits.bytes - packageLimits.documentBytes
  let packedBytes = 0

  async function pack(file: Blob): Promise<string> {
    if (file.size > packageLimits.assetBytes) throw new Error(t('文档包内单个素材不能超过 100 MB。'))
    const bytes = new Uint8Array(await file.arrayBuffer())
    const entry = assetEntry(await sourceHash(bytes))
    if (packed.has(entry)) return entry
    if (packedBytes + bytes.length > roomForAssets || packed.size >= packageLimits.assets) {
      throw new Error(t('文档包素材过多或超过 512 MB，请拆分后导出。'))
    }
    archive.add(entry, bytes, file)
    packed.add(entry)
    packedBytes += bytes.length
    progress?.(t('正在打包素材 {0}…', [packed.size]))
    return entry
  }

  return async file => {
    const entry = entries.get(file) ?? (await pack(file))
    entries.set(file, entry)
    const asset = { $hxAsset: entry, type: file.type }
    return file instanceof File ? { ...asset, name: file.name, lastModified: file.lastModified } : asset
  }
}

/** The document as JSON can hold it, its files packed on the way. */
function createRecordPacker(packAsset: (file: Blob) => Promise<PackedAsset>) {
  const count = createNodeCounter()
  return async function packValue(value: unknown, depth = 0): Promise<unknown> {
    if (!count(depth)) throw new Error(t('文档内容过于复杂，请拆分为多份后导出。'))
    if (typeof value !== 'object' || value === null) return value
    if (value instanceof Blob) return packAsset(value)
    if (Array.isArray(value)) {
      const items: unknown[] = []
      for (const item of value) items.push(await packValue(item, depth + 1))
      return items
    }
    const record: Record<string, unknown> = {}
    for (const [key, field] of Object.entries(value)) {
      if (unsafeKeys.has(key) || key === '$hxAsset') throw new Error(t('文档包含不支持的字段。'))
      if (field !== undefined) record[key] = await packValue(field, depth + 1)
    }
    return record
  }
}

/** The same document gives the same bytes every time. */
export async function exportSlidePackage(
  document: PresentationDocument,
  { progress }: PackageOptions = {},
): Promise<Blob> {
  validateSlideDocument(document)
  const archive = createArchive()
  const packValue = createRecordPacker(createAssetPacker(archive, progress))
  const content = await packValue(withoutIdentity(document))
  const text = JSON.stringify({ format: packageFormat, version: packageVersion, document: content })
  const bytes = new TextEncoder().encode(text)
  if (bytes.length > packageLimits.documentBytes) throw new Error(t('文档文字资料过大，请拆分后导出。'))
  progress?.(t('正在生成文档包…'))
  archive.add(documentEntry, bytes)
  const file = archive.finish()
  if (file.size > packageLimits.bytes) throw new Error(t('文档包超过 512 MB，请拆分后导出。'))
  return file
}
