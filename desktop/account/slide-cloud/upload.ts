// Sends a document to the cloud as a new version: only what the service does not hold yet.
import type { CloudDocumentVersion, SlideCloudLink } from '../../../common/account-records.ts'
import type { LibraryHandle } from '../../../common/storage-types.ts'
import { fieldsOf } from '../../../common/unchecked.ts'
import type { AccountError, TransferSession } from '../account-client.ts'
import {
  type CloudDeck,
  contentHash,
  format,
  portable,
  references,
  type SlideCloudManifest,
  validateManifest,
} from '../slide-cloud-format.ts'
import { chunkSize, type Journey, readVersion, stepText } from './journey.ts'
import { newLink, putLink, readLink } from './links.ts'

export interface UploadOptions extends Journey {
  deckId: string
  deck: CloudDeck
  /** Makes a separate copy in place of a new version. */
  fork: boolean
}

export function createManifest(library: LibraryHandle, deck: CloudDeck, link: SlideCloudLink) {
  const document = portable(deck)
  const manifest: SlideCloudManifest = {
    format,
    cloudId: link.cloudId,
    baseVersion: link.version,
    document,
    // The rules refuse an attachment without a size: it is missing.
    assets: Array.from(references(document), hash => ({ hash, size: library.assetSize(hash) ?? 0 })),
  }
  return { manifest, bytes: validateManifest(manifest) }
}

/** Stands before anything is sent, so that a second try continues the first. */
function storeNewLink({ library, session, deckId }: UploadOptions): SlideCloudLink {
  const { accountId, active } = session
  const stored = readLink(library, accountId, deckId)
  const link = newLink()
  active()
  // The document belongs to its old copy until the new one is finished.
  library.commit([putLink(accountId, deckId, stored ? { ...stored, pendingFork: link } : link)])
  return link
}

function chooseLink(options: UploadOptions): SlideCloudLink {
  const { library, session, deckId, fork } = options
  const stored = readLink(library, session.accountId, deckId)
  // A copy that was never finished becomes the new one.
  const unfinished = stored?.pendingFork ?? (stored?.version === 0 ? stored : undefined)
  return (fork ? unfinished : stored) ?? storeNewLink(options)
}

type Assets = SlideCloudManifest['assets']

async function hashChunks({ library, session }: UploadOptions, assets: Assets): Promise<string[][]> {
  const lists: string[][] = []
  for (const { hash, size } of assets) {
    session.active()
    const digests = await library.assets.digests(hash, chunkSize)
    if (digests?.size !== size || digests.whole !== hash) throw new Error('本机附件不完整，请重新导入素材。')
    lists.push(digests.parts)
  }
  return lists
}

interface Reservation {
  id: unknown
  missing: Set<unknown>
}

async function reserve(
  session: TransferSession,
  manifest: SlideCloudManifest,
  parts: string[][],
): Promise<Reservation> {
  const { id, missing } = fieldsOf(await session.control('prepare', { manifest, parts }))
  return { id, missing: new Set(Array.isArray(missing) ? missing : []) }
}

async function sendChunks(
  { library, session, report }: UploadOptions,
  { id, missing }: Reservation,
  assets: Assets,
  parts: string[][],
): Promise<void> {
  const total = missing.size
  let count = 0
  for (const [index, { hash, size }] of assets.entries()) {
    const chunks = parts[index]!
    if (!chunks.some(digest => missing.has(digest))) continue
    const bytes = await library.assets.read(hash)
    if (bytes?.byteLength !== size) throw new Error('本机素材已变化，请重试。')
    for (const [place, digest] of chunks.entries()) {
      // The same chunk may stand in several places.
      if (!missing.delete(digest)) continue
      count += 1
      report(stepText('正在上传附件 {0} / {1}…', count, total))
      await session.transfer(id, digest, bytes.subarray(place * chunkSize, (place + 1) * chunkSize))
    }
  }
}

/** Without an answer nobody knows whether the new version stands. Asked again, the service tells. */
async function finish(session: TransferSession, id: unknown): Promise<CloudDocumentVersion> {
  const ask = () => session.control('finish', { id })
  const answer = await ask().catch((error: AccountError) => {
    if (error.status !== 0) throw error
    return ask()
  })
  return readVersion(answer)
}

export async function uploadDeck(options: UploadOptions): Promise<CloudDocumentVersion> {
  const { library, session, report, deckId, deck, fork } = options
  const { manifest } = createManifest(library, deck, chooseLink(options))
  const { assets } = manifest
  report('正在检查文档附件…')
  const parts = await hashChunks(options, assets)
  const reservation = await reserve(session, manifest, parts).catch((error: AccountError) => {
    if (!fork || error.status !== 409) throw error
    // The unfinished copy stands after all, or has been deleted: only its answer never came here.
    const { cloudId, version: baseVersion } = storeNewLink(options)
    return reserve(session, { ...manifest, cloudId, baseVersion }, parts)
  })
  await sendChunks(options, reservation, assets, parts)
  report('正在保存云端版本…')
  const answer = await finish(session, reservation.id)
  const { id: cloudId, version, updated: synced } = answer
  library.commit([putLink(session.accountId, deckId, { cloudId, version, fingerprint: contentHash(deck), synced })])
  return answer
}
