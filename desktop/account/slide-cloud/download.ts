// Brings a cloud copy to this computer as a document of its own. What is here already stays as it is.
import { createHash, randomUUID } from 'node:crypto'
import { deckDetailsKey } from '../../../common/deck-records.ts'
import { fieldsOf } from '../../../common/unchecked.ts'
import { deckDetails, type StoredDocument } from '../../../slides/deck-details.ts'
import { contentHash, hash, type SlideCloudManifest, validateManifest } from '../slide-cloud-format.ts'
import { chunkSize, isVersion, type Journey, stepText } from './journey.ts'
import { putLink } from './links.ts'

export interface DownloadOptions extends Journey {
  id: unknown
  version: unknown
  /** What it is called here; absent: as in the cloud. */
  title: unknown
}

interface CloudCopy {
  manifest: SlideCloudManifest
  /** The digests of each attachment's chunks. */
  parts: unknown[]
  uploadId: unknown
  updated: number
}

/**
 * Checks the answer to 'restore' before any attachment is fetched. The asked id and version come
 * in unchecked, but isVersion has proved those of the document, so strict equality proves them
 * too. That is why downloadDeck can turn the version into a number later on.
 */
function readCopy(value: unknown, { id, version }: DownloadOptions): CloudCopy {
  const { document, manifest: given, parts, uploadId } = fieldsOf(value)
  validateManifest(given)
  const manifest = given as SlideCloudManifest
  const isAsked = isVersion(document) && document.id === id && document.version === version
  if (!isAsked || manifest.cloudId !== id) throw new Error('云端文档资料不匹配。')
  // fetchAssets pairs attachments and chunk lists by their place, so both lists must be equally
  // long.
  if (!Array.isArray(parts) || parts.length !== manifest.assets.length) throw new Error('云端附件清单不完整。')
  return { manifest, parts, uploadId, updated: document.updated }
}

type Asset = SlideCloudManifest['assets'][number]

async function fetchAsset({ session }: Journey, uploadId: unknown, { hash: id, size }: Asset, digests: unknown) {
  // An attachment of 20 MiB needs ceil(20 / 8) = 3 digests. Checked before the buffer is made and
  // anything is transferred.
  if (!Array.isArray(digests) || digests.length !== Math.ceil(size / chunkSize)) {
    throw new Error('附件分块清单不完整。')
  }
  const bytes = new Uint8Array(size)
  // Hashed with each chunk: at once it would stop the host.
  const whole = createHash('sha256')
  for (const [index, digest] of digests.entries()) {
    const start = index * chunkSize
    const chunk = await session.transfer(uploadId, digest)
    // Each chunk but the last must be full: 20 MiB come as 8, 8 and 4 MiB. A wrong length would
    // leave a gap or run past the buffer.
    const isWhole = chunk.byteLength === Math.min(chunkSize, size - start) && hash(chunk) === digest
    if (!isWhole) throw new Error('下载的附件已损坏，请重试。')
    bytes.set(chunk, start)
    whole.update(chunk)
  }
  if (whole.digest('hex') !== id) throw new Error('下载的附件校验失败。')
  return bytes
}

async function fetchAssets(options: DownloadOptions, { manifest, parts, uploadId }: CloudCopy): Promise<void> {
  const { library, session, report } = options
  const { assets } = manifest
  for (const [index, asset] of assets.entries()) {
    session.active()
    // What is here in the right size is not fetched again, so a second try after a failure goes on
    // with the attachments that are still to come.
    if (library.assetSize(asset.hash) === asset.size) continue
    report(stepText('正在下载附件 {0} / {1}…', index + 1, assets.length))
    const bytes = await fetchAsset(options, uploadId, asset, parts[index])
    session.active()
    await library.storeAsset(asset.hash, bytes)
  }
}

export async function downloadDeck(options: DownloadOptions): Promise<{ deckId: string; title: string }> {
  const { library, session } = options
  const { id, version, title } = options
  const copy = readCopy(await session.control('restore', { id, version }), options)
  await fetchAssets(options, copy)
  session.active()
  const { manifest, updated: synced } = copy
  const deckId = randomUUID()
  const name = typeof title === 'string' && { title }
  // The order counts: a given title replaces that of the cloud, and the new deckId and revision
  // replace whatever the manifest brought. Without a title, false is spread, which adds nothing.
  const deck = { ...manifest.document, ...name, deckId, revision: randomUUID() }
  const details = deckDetails(deck as unknown as StoredDocument)
  // The fingerprint is taken from the deck as it is stored here. Until one side changes, stateOf
  // in links.ts finds the two the same.
  const link = {
    cloudId: manifest.cloudId,
    version: Number(version),
    fingerprint: contentHash(deck),
    synced,
  }
  // Document, details and link go in together, and after the attachments they refer to. A download
  // that fails earlier leaves no document behind.
  library.commit([
    { space: 'presentations', key: deckId, type: 'add', value: deck },
    { space: 'presentations', key: deckDetailsKey(deckId), type: 'add', value: details },
    putLink(session.accountId, deckId, link),
  ])
  return { deckId, title: details.title }
}
