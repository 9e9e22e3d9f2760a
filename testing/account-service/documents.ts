// Cloud copies of documents: manifests with their versions, and the chunks of their attachments.
import { createHash, randomUUID } from 'node:crypto'
import { buffer } from 'node:stream/consumers'
import type { CloudDocument, CloudDocumentVersion } from '../../common/account-records.ts'
import { type SlideCloudManifest, validateManifest } from '../../desktop/account/slide-cloud-format.ts'
import { type Account, quotaMiB } from './accounts.ts'
import { type Exchange, Refusal, type Routes } from './exchange.ts'

const mebibyte = 1024 * 1024

/**
 * One attempt to save a document, from `prepare` to `finish`. `parts` lists the digests of the
 * chunks, and `bytes` is what the upload will count against the quota.
 */
interface Upload {
  account: Account
  manifest: SlideCloudManifest
  parts: string[][]
  bytes: number
  /** Of the finished upload: it gets the same answer again. */
  finished?: CloudDocumentVersion
}

interface Copy {
  account: Account
  uploadId: string
  /** Nothing once it is deleted; its id is never used again. */
  document: CloudDocument | undefined
}

const outdated = () => new Refusal(409, '云端文档已有更新的版本。')

export function createDocuments() {
  const copies = new Map<string, Copy>()
  // Entries stay after `finish`, because `restore` reads the manifest and parts of a copy from the
  // upload that made it.
  const uploads = new Map<string, Upload>()
  const chunks = new Map<string, Buffer>()

  // The account's id is part of the key, so equal content is shared between one person's documents
  // but not between two people.
  const chunkKey = ({ id }: Account, digest: unknown) => `${id}:${digest}`
  // A digest that occurs several times is asked for once, and one that came with an earlier upload
  // of the same account not at all.
  const missingOf = ({ account, parts }: Upload) =>
    [...new Set(parts.flat())].filter(digest => !chunks.has(chunkKey(account, digest)))

  // An unknown id and somebody else's upload get the same 404.
  function findUpload(id: unknown, owner: Account): Upload {
    const upload = uploads.get(String(id))
    if (upload?.account !== owner) throw new Refusal(404, '找不到此云端文件，请刷新后重试。')
    return upload
  }

  /** The copy in exactly this version; nobody learns of another account's. */
  function findCopy({ body, account }: Exchange): Copy & { document: CloudDocument } {
    const owner = account()
    const copy = copies.get(String(body.id))
    if (copy?.account !== owner || copy.document?.version !== body.version) throw outdated()
    return copy as Copy & { document: CloudDocument }
  }

  // A copy at version 3 takes a manifest based on 3 and refuses one based on 2. An id not seen
  // before needs base 0. A deleted copy has no version left, so no number matches it.
  function checkBase({ account, manifest }: Upload): void {
    const { cloudId, baseVersion } = manifest
    const copy = copies.get(cloudId)
    const isNewest = copy ? copy.account === account && copy.document?.version === baseVersion : baseVersion === 0
    if (!isNewest) throw outdated()
  }

  function store(uploadId: string, upload: Upload): CloudDocumentVersion {
    const { account, manifest, bytes } = upload
    const { title, slides } = manifest.document as { title: string; slides: unknown[] }
    // Has to be read before the `set` below replaces it; for a first version there is none.
    const { document: old } = copies.get(manifest.cloudId) ?? {}
    const answer = { id: manifest.cloudId, version: manifest.baseVersion + 1, updated: Date.now() }
    copies.set(manifest.cloudId, { account, uploadId, document: { ...answer, title, pages: slides.length, bytes } })
    // Adds only the difference: a copy that grows from 300 to 500 bytes adds 200.
    account.documentBytes += bytes - (old?.bytes ?? 0)
    return answer
  }

  const routes: Routes = {
    'GET slide-cloud'({ account }) {
      const owner = account()
      // Deleted copies are still in the map, but have no document; the empty array makes `flatMap`
      // drop them.
      const documents = [...copies.values()].flatMap(copy => (copy.account === owner && copy.document) || [])
      const cloudStorage = { usedBytes: owner.fileBytes + owner.documentBytes, quotaMiB }
      return Response.json({ documents: documents.sort((a, b) => b.updated - a.updated), cloudStorage })
    },
    'POST slide-cloud/prepare'({ body, account }) {
      const owner = account()
      const { manifest, parts } = body as { manifest: SlideCloudManifest; parts: string[][] }
      const upload: Upload = { account: owner, manifest, parts, bytes: validateManifest(manifest) }
      // Refuses an outdated base before any chunk is sent. `finish` asks again, as another upload
      // may have been finished by then.
      checkBase(upload)
      // Filling the quota exactly is allowed. The version to be replaced still counts here, since
      // its bytes are taken off only in `store`.
      if (owner.fileBytes + owner.documentBytes + upload.bytes > quotaMiB * mebibyte) {
        throw new Refusal(413, '云端空间已满。')
      }
      const id = randomUUID()
      uploads.set(id, upload)
      return Response.json({ id, missing: missingOf(upload) })
    },
    async 'PUT slide-cloud/:/:'({ params: [id, digest], upload: body, account }) {
      const { account: owner } = findUpload(id, account())
      const bytes = await buffer(body)
      // Chunks are found by their digest alone, so content that doesn't match it must not be
      // stored.
      if (createHash('sha256').update(bytes).digest('hex') !== digest) throw new Refusal(400, '文件传输失败，请重试。')
      chunks.set(chunkKey(owner, digest), bytes)
      return Response.json({})
    },
    'POST slide-cloud/finish'({ body, account }) {
      const upload = findUpload(body.id, account())
      // A client that lost the answer may ask again: it gets the stored one, and neither the
      // version nor the used bytes grow a second time.
      if (!upload.finished) {
        if (missingOf(upload).length) throw new Refusal(400, '文件传输失败，请重试。')
        checkBase(upload)
        upload.finished = store(String(body.id), upload)
      }
      return Response.json(upload.finished)
    },
    'POST slide-cloud/restore'(exchange) {
      const { document, uploadId } = findCopy(exchange)
      // The upload's id goes out with the answer, since the chunks are then fetched under it one
      // by one.
      const { manifest, parts } = uploads.get(uploadId)!
      return Response.json({ document, manifest, parts, uploadId })
    },
    'GET slide-cloud/:/:'({ params: [id, digest], account }) {
      const { account: owner } = findUpload(id, account())
      const bytes = chunks.get(chunkKey(owner, digest))
      if (!bytes) throw new Refusal(404, '找不到此云端文件，请刷新后重试。')
      return new Response(new Uint8Array(bytes), { headers: { 'Content-Length': `${bytes.length}` } })
    },
    'POST slide-cloud/delete'(exchange) {
      const copy = findCopy(exchange)
      copy.account.documentBytes -= copy.document.bytes
      // Keeps the entry without its document instead of removing it. Were it gone, `checkBase`
      // would take the id for a new one and accept base 0.
      copies.set(copy.document.id, { ...copy, document: undefined })
      return Response.json({})
    },
  }

  return { routes }
}
