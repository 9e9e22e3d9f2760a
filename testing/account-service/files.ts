// The cloud file library: whole files, kept in memory.
import { randomUUID } from 'node:crypto'
import { extname } from 'node:path'
import { Readable } from 'node:stream'
import type { CloudFile, CloudFileList } from '../../common/account-records.ts'
import { type Account, quotaMiB } from './accounts.ts'
import { type Exchange, Refusal, type Routes } from './exchange.ts'

const mebibyte = 1024 * 1024
const presentation = 'application/vnd.openxmlformats-officedocument.presentationml.presentation'

/**
 * Looked up by the ending in lower case, so `Choir.PNG` is `image/png`. Other endings become
 * `application/octet-stream`.
 */
const mimes: Record<string, string> = {
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.webp': 'image/webp',
  '.mp4': 'video/mp4',
  '.m4v': 'video/mp4',
  '.webm': 'video/webm',
  '.mov': 'video/quicktime',
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
  '.m4a': 'audio/mp4',
  '.ogg': 'audio/ogg',
  '.flac': 'audio/flac',
  '.ppt': 'application/vnd.ms-powerpoint',
  '.pptx': presentation,
  '.pdf': 'application/pdf',
}

/**
 * `file.size` is what was announced, `received` what has arrived so far. The two must be equal
 * before the entry becomes `ready`.
 */
interface StoredFile {
  account: Account
  file: CloudFile
  pieces: Uint8Array[]
  received: number
  phase: 'receiving' | 'saving' | 'ready'
}

export function createFiles() {
  const stored = new Map<string, StoredFile>()

  // Makes the entry before any byte is there, so that the upload has an id and shows up as
  // pending. It doesn't count as used space yet.
  function reserve(account: Account, name: string, size: number): StoredFile {
    const mime = mimes[extname(name).toLowerCase()] ?? 'application/octet-stream'
    const file = { id: randomUUID(), name, mime, size, uploaded: Date.now() }
    const reserved: StoredFile = { account, file, pieces: [], received: 0, phase: 'receiving' }
    stored.set(file.id, reserved)
    return reserved
  }

  // Counts first and then compares: with an announced size of 10, pieces of 6 and 5 bytes make 11,
  // and the second is refused without being kept.
  function take(entry: StoredFile, piece: Uint8Array): void {
    entry.received += piece.length
    if (entry.received > entry.file.size) throw new Refusal(400, '文件大小不匹配。')
    entry.pieces.push(piece)
  }

  // The one place where a file's size is added to the account, so it may run only once for an
  // entry. The time of completion replaces that of the reservation and decides the order in the
  // list.
  function finish(entry: StoredFile): void {
    entry.phase = 'ready'
    entry.file.uploaded = Date.now()
    entry.account.fileBytes += entry.file.size
  }

  /** Nobody learns of another account's files. */
  function find({ params, body, account }: Exchange): StoredFile {
    // Comes first, so that somebody who isn't signed in gets the 401 and not a 404.
    const owner = account()
    // Cancel and delete have no colon in their route, which leaves `params` empty; their id comes
    // in the body.
    const entry = stored.get(String(params[0] ?? body.id))
    if (entry?.account !== owner) throw new Refusal(404, '找不到此云端文件，请刷新后重试。')
    return entry
  }

  // Serves cancel and delete alike. For an upload still running, the missing map entry is the sign
  // that it was cancelled.
  function remove(exchange: Exchange): Response {
    const { file, account, phase } = find(exchange)
    stored.delete(file.id)
    // An unfinished file was never added to the used bytes, so taking it off would make the sum
    // too small.
    if (phase === 'ready') account.fileBytes -= file.size
    return Response.json({})
  }

  function list({ account }: Exchange): Response {
    const owner = account()
    const own = [...stored.values()].filter(entry => entry.account === owner)
    // Unfinished uploads are left out of `files` and `usedBytes`, and count with their full
    // announced size in `pendingBytes`.
    const pending = own.filter(({ phase }) => phase !== 'ready')
    const answer: CloudFileList = {
      files: own
        .filter(({ phase }) => phase === 'ready')
        .map(({ file }) => file)
        .sort((a, b) => b.uploaded - a.uploaded),
      quotaMiB,
      usedBytes: owner.fileBytes + owner.documentBytes,
      pendingBytes: pending.reduce((sum, { file }) => sum + file.size, 0),
      documentBytes: owner.documentBytes,
    }
    return Response.json(answer)
  }

  const routes: Routes = {
    'GET file-library': list,
    'GET file-library/status'({ account }) {
      // Called only for its refusal when nobody is signed in; the account itself isn't needed.
      account()
      return Response.json({ available: true, configured: true })
    },
    'POST file-library/prepare'({ body, account }) {
      const owner = account()
      const { name, size } = body
      // Turns away a missing size, a string and a fraction such as 1.5.
      if (typeof name !== 'string' || !Number.isSafeInteger(size)) throw new Refusal(400, '文件传输失败，请重试。')
      const free = quotaMiB * mebibyte - owner.fileBytes - owner.documentBytes
      if ((size as number) > free) throw new Refusal(413, '云端空间已满。')
      const { file } = reserve(owner, name, size as number)
      // `group` is declared further down, which works because this runs only on a request, after
      // `createFiles` has returned. Reading it here lets a test switch the report on or off at any
      // time.
      return Response.json({ id: file.id, uploadProgress: group.reportsProgress })
    },
    async 'PUT file-library/file/:'(exchange) {
      const entry = find(exchange)
      // Other requests are served between the pieces, so progress can be asked for and the upload
      // cancelled while this loop runs.
      for await (const piece of exchange.upload) take(entry, piece)
      // Finds only bodies that are too short; `take` has already refused those that are too long.
      if (entry.received !== entry.file.size) throw new Refusal(400, '文件大小不匹配。')
      // After a cancel this function still holds the entry. Without the check, `finish` would
      // charge the account for a file that can no longer be found or deleted.
      if (!stored.has(entry.file.id)) throw new Refusal(409, '上传已取消。')
      finish(entry)
      return Response.json({ id: entry.file.id })
    },
    'GET file-library/file/:'(exchange) {
      const { file, pieces } = find(exchange)
      // A new stream over the kept pieces for each request, so a file can be fetched repeatedly.
      const body = Readable.toWeb(Readable.from(pieces)) as ReadableStream<Uint8Array>
      return new Response(body, { headers: { 'Content-Length': `${file.size}`, 'Content-Type': file.mime } })
    },
    'GET file-library/upload-progress/:'(exchange) {
      const { received, phase } = find(exchange)
      return Response.json({ received, phase })
    },
    'POST file-library/cancel': remove,
    'POST file-library/delete': remove,
  }

  const group = {
    /** Whether uploads can be followed while they arrive. */
    reportsProgress: true,
    /** Puts a file there without a request. */
    add(account: Account, name: string, bytes: Uint8Array, uploaded = Date.now()): CloudFile {
      // Takes the same steps as an upload, but without the check of the quota. The wanted time is
      // set last, because `finish` writes the present one.
      const entry = reserve(account, name, bytes.length)
      take(entry, bytes)
      finish(entry)
      entry.file.uploaded = uploaded
      return entry.file
    },
    /** What an account has there, the unfinished ones too. */
    names: (account: Account) =>
      [...stored.values()].filter(entry => entry.account === account).map(({ file }) => file.name),
    routes,
  }
  return group
}
