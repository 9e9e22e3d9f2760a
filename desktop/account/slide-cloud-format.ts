// How a slide document travels to the cloud: the manifest with its portable copy, and the rules that both
// sides' manifests pass.
import { createHash } from 'node:crypto'
import { fieldsOf } from '../../common/unchecked.ts'
import { documentFault } from '../../slides/document-rules.ts'
import { findAssets, measureAssets } from '../travelling-assets.ts'

export const format = 'languang-slide-cloud-v1'

const mebibyte = 1024 * 1024
const assetLimit = 2000
const assetsByteLimit = 512 * mebibyte
const manifestByteLimit = 8 * mebibyte

/** A presentation document as its record, of which the cloud's part knows little. */
export type CloudDeck = Record<string, unknown>

export interface SlideCloudManifest {
  format: string
  cloudId: string
  /** The cloud version that the document was built on; 0 for a new copy. */
  baseVersion: number
  document: CloudDeck
  assets: { hash: string; size: number }[]
}

export const hash = (bytes: Uint8Array): string => createHash('sha256').update(bytes).digest('hex')

export const uuid = (value: unknown): value is string => typeof value === 'string' && /^[0-9a-f-]{36}$/.test(value)

/** Hashes of all attachments that stand anywhere inside a value. */
export const references = (value: unknown): Set<string> =>
  findAssets(value, {
    deepestLevel: 40,
    valueLimit: 250_000,
    faults: { size: '文档内容过于复杂。', reference: '文档附件引用无效。', member: '文档包含无效字段。' },
  })

/** Without what belongs to this computer; the rest is shared with the record. */
function withoutLocal(document: CloudDeck): CloudDeck {
  const { deckId, revision, sourceHash, liveQueue, liveQueueVersion, ...rest } = document
  return rest
}

export const portable = (document: CloudDeck): CloudDeck => structuredClone(withoutLocal(document))

export const contentHash = (document: CloudDeck): string => hash(Buffer.from(JSON.stringify(withoutLocal(document))))

function checkDocument(document: CloudDeck): void {
  const fault = documentFault(document)
  if (fault?.part === 'name') throw new Error('云端文档名称或页数无效。')
  if (['deckId', 'revision', 'liveQueue'].some(name => Object.hasOwn(document, name))) {
    throw new Error('云端文档包含本机运行状态。')
  }
  if (fault?.part === 'ratio') throw new Error('文档比例无效。')
  if (fault) throw new Error('云端页面资料不完整。')
}

/** The size of all attachments; fails with the first rule that the manifest breaks. */
export function validateManifest(manifest: unknown): number {
  const { format: given, cloudId, baseVersion, document, assets } = fieldsOf(manifest)
  if (given !== format || !uuid(cloudId) || !Number.isSafeInteger(baseVersion) || Number(baseVersion) < 0) {
    throw new Error('云端文档编号或版本无效。')
  }
  checkDocument(fieldsOf(document))
  const named = references(document)
  if (!Array.isArray(assets) || assets.length > assetLimit) throw new Error('文档附件清单无效。')
  const total = measureAssets(assets, named, {
    byteLimit: assetsByteLimit,
    faults: { entry: '文档附件大小或指纹无效。', total: '文档超过 512 MB 或缺少附件。' },
  })
  if (Buffer.byteLength(JSON.stringify(manifest)) > manifestByteLimit) throw new Error('文档清单过大。')
  return total
}
