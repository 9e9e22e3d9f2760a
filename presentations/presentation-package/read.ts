// Reads a package. It comes from anywhere, so nothing in it is taken on trust.

import { t } from '../../common/i18n.ts'
import { validateSlideDocument } from '../../slides/slide-objects.ts'
import type { PresentationDocument } from '../../slides/types.ts'
import { type Archive, type ArchiveEntry, openArchive } from '../archive.ts'
import { sourceHash } from '../pages.ts'
import {
  assetPattern,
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

/** How much is unpacked at a time. */
const portionBytes = 64 * 1024 * 1024
const typeLengthLimit = 200

type Fields = Record<string, unknown>

/** A file's place in the document, to be filled once its bytes are at hand. */
interface Slot {
  /**
   * Part of the copy, not of the parsed JSON, so filling the slot completes the document that is
   * returned.
   */
  holder: Fields
  key: string
  asset: PackedAsset
}

/** Refuses an archive by what its entries declare, before anything is unpacked. */
function createJudge(): (entry: ArchiveEntry) => void {
  // Both totals belong to one archive; every archive needs a judge of its own.
  let entries = 0
  let bytes = 0
  return ({ name, size }) => {
    const isDocument = name === documentEntry
    entries += 1
    // The additional one is the document: 10,001 entries pass, one more is refused.
    if (entries > packageLimits.assets + 1 || !(isDocument || assetPattern.test(name))) {
      throw new Error(t('文档包内部文件无效。'))
    }
    // Six assets of 90 MB pass one by one, but the sixth brings the sum to 540 MB, above the 512
    // allowed.
    bytes += size
    const limit = isDocument ? packageLimits.documentBytes : packageLimits.assetBytes
    if (size > limit || bytes > packageLimits.bytes) throw new Error(t('文档包解压后过大。'))
  }
}

/** The archive's own failures say nothing to an operator. */
function unpacking<T>(read: () => T): T {
  try {
    // Only for synchronous work: a promise returned from here would fail after the try has ended.
    return read()
  } catch (error) {
    // The judge's refusals pass through here as well, which puts the general sentence before
    // theirs.
    const reason = (error instanceof Error && error.message) || t('文件损坏，请重新导出。')
    throw new Error(t('无法打开文档包：{0}', [reason]), { cause: error })
  }
}

function readContent(archive: Archive): unknown {
  const bytes = unpacking(() => archive.unpack([documentEntry])).get(documentEntry)
  if (!bytes) throw new Error(t('不是岚光投影文档包，请选择 .hxslides 文件。'))
  let text: Partial<{ format: unknown; version: unknown; document: unknown }> | null
  try {
    // `fatal` makes malformed UTF-8 throw instead of turning into replacement characters, so it is
    // refused like broken JSON.
    text = JSON.parse(new TextDecoder('utf-8', { fatal: true }).decode(bytes))
  } catch (error) {
    throw new Error(t('文档包的页面资料损坏，请重新导出。'), { cause: error })
  }
  // The JSON may be just `null`, which the optional access refuses here; below, `text` is an
  // object or at least a value with fields.
  if (text?.format !== packageFormat) throw new Error(t('不是岚光投影文档包。'))
  if (text.version !== packageVersion) throw new Error(t('此文档包版本暂不支持，请升级软件后再导入。'))
  return text.document
}

function readAsset(given: Fields, entries: ReadonlySet<string>): PackedAsset {
  const { $hxAsset, type, name, lastModified } = given
  // Being an entry isn't enough, as document.json is one too; the pattern leaves only assets.
  if (typeof $hxAsset !== 'string' || !assetPattern.test($hxAsset) || !entries.has($hxAsset)) {
    throw new Error(t('文档包缺少素材，请重新导出。'))
  }
  const isNamed = typeof name === 'string'
  if (typeof type !== 'string' || type.length > typeLengthLimit || !(isNamed || name === undefined)) {
    throw new Error(t('文档包素材说明无效。'))
  }
  const asset = { $hxAsset, type }
  // A missing or unreadable date becomes 0, since a File without one would take the time of the
  // import. Without a name the date is dropped.
  return isNamed ? { ...asset, name, lastModified: Number(lastModified) || 0 } : asset
}

/** Copies the content field by field; the places of its files stay empty until they are filled. */
function copyContent(content: unknown, entries: ReadonlySet<string>): { holder: Fields; slots: Slot[] } {
  // One counter for the whole walk, so the limit holds for all branches together.
  const count = createNodeCounter()
  const slots: Slot[] = []
  function copyInto(holder: Fields, key: string, value: unknown, depth: number): void {
    if (!count(depth)) throw new Error(t('文档包内容过于复杂。'))
    holder[key] = value
    if (typeof value !== 'object' || value === null) return
    if (Object.hasOwn(value, '$hxAsset')) {
      // Keeps the field's place among its neighbours until fillSlots sets it. Other fields of the
      // reference are not copied.
      holder[key] = undefined
      slots.push({ holder, key, asset: readAsset(value as Fields, entries) })
      return
    }
    // For arrays the names below are indexes as text, and setting them lets the array grow.
    const copy = (Array.isArray(value) ? [] : {}) as Fields
    holder[key] = copy
    for (const [name, field] of Object.entries(value)) {
      // Has to come before the copying: assigning to `__proto__` would change the prototype of the
      // copy instead of adding a field.
      if (unsafeKeys.has(name)) throw new Error(t('文档包包含不支持的字段。'))
      copyInto(copy, name, field, depth + 1)
    }
  }
  // Gives the document itself a holder, so that the walk treats it like any other field.
  const holder: Fields = {}
  copyInto(holder, 'document', content, 0)
  return { holder, slots }
}

function* portionsOf(entries: readonly ArchiveEntry[]): Generator<string[]> {
  let names: string[] = []
  let bytes = 0
  for (const { name, size } of entries) {
    // Sizes of 40, 30 and 100 MB give three portions: 40 + 30 is above 64, and an asset larger
    // than a portion goes alone. Without the check of `names` a large first asset would yield an
    // empty portion.
    if (names.length && bytes + size > portionBytes) {
      yield names
      names = []
      bytes = 0
    }
    names.push(name)
    bytes += size
  }
  if (names.length) yield names
}

/** Unpacks the assets and proves each by its name. */
async function readAssets(
  archive: Archive,
  wanted: ReadonlySet<string>,
  progress: PackageOptions['progress'],
): Promise<Map<string, Blob>> {
  const assets = new Map<string, Blob>()
  // Entries that no slot refers to are never unpacked.
  for (const names of portionsOf(archive.entries.filter(({ name }) => wanted.has(name)))) {
    for (const [name, bytes] of unpacking(() => archive.unpack(names))) {
      const [, hash] = assetPattern.exec(name) ?? []
      if ((await sourceHash(bytes)) !== hash) throw new Error(t('文档包素材校验失败，请重新复制或导出。'))
      // Without a type, because references with different types may share these bytes.
      assets.set(name, new Blob([bytes]))
      progress?.(t('正在核对素材 {0}…', [assets.size]))
    }
  }
  return assets
}

/** Equal references become one file object, so that it is stored and decoded once. */
function fillSlots(slots: readonly Slot[], assets: ReadonlyMap<string, Blob>): void {
  const files = new Map<string, Blob>()
  for (const { holder, key, asset } of slots) {
    const { $hxAsset, type, name, lastModified } = asset
    // readAsset builds the fields in one fixed order, so equal references give equal text. The
    // same bytes under another name or type become a separate file.
    const identity = JSON.stringify(asset)
    // Always found: readAsset accepted only names of entries, and readAssets has unpacked each one
    // wanted.
    const bytes = assets.get($hxAsset)!
    const file =
      files.get(identity) ??
      (name === undefined ? new Blob([bytes], { type }) : new File([bytes], name, { type, lastModified }))
    files.set(identity, file)
    holder[key] = file
  }
}

/** The document has neither id nor revision yet. */
export async function importSlidePackage(
  file: Blob | Uint8Array,
  { progress }: PackageOptions = {},
): Promise<PresentationDocument> {
  const size = file instanceof Blob ? file.size : file.length
  // Checked before the file is read into memory; an empty one is refused with the same sentence.
  if (!size || size > packageLimits.bytes) throw new Error(t('请选择不超过 512 MB 的岚光投影文档包。'))
  progress?.(t('正在读取文档包…'))
  const bytes = file instanceof Blob ? new Uint8Array(await file.arrayBuffer()) : file
  const archive = unpacking(() => openArchive(bytes, createJudge()))
  const entries = new Set(archive.entries.map(({ name }) => name))
  const { holder, slots } = copyContent(readContent(archive), entries)
  const wanted = new Set(slots.map(({ asset }) => asset.$hxAsset))
  fillSlots(slots, await readAssets(archive, wanted, progress))
  const { document } = holder
  // Has to follow fillSlots, since until then the places of the files are undefined.
  validateSlideDocument(document)
  return withoutIdentity(document)
}
