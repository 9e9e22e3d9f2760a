// Moving backgrounds for slides: the service's catalog, cached for times without a network, and the films and posters
// that were fetched once. Nobody needs to have signed in.
import { createHash } from 'node:crypto'
import type { MotionBackground } from '../../common/bridge-api.ts'
import { isAssetReference, type LibraryHandle } from '../../common/storage-types.ts'
import type { HostRequest } from '../host-request.ts'
import { readBytes, release, unconfigured } from './account-client.ts'
import { type CatalogEntry, isBackgroundId, posterType, readCatalog } from './motion-library/catalog.ts'

const catalogKey = 'motion-background-catalog'
const catalogLimit = 1024 * 1024
/**
 * A catalog counts as fresh for this long after acceptedAt. Accepted at time t, it is returned
 * from the library until t + 299,999 ms, and at t + 300,000 ms the service is asked again.
 */
const catalogTimeoutMs = 5000
const catalogLifeMs = 5 * 60_000
const videoTimeoutMs = 25_000
const mostDownloads = 2

export interface MotionLibrary {
  list(): Promise<MotionBackground[]>
  download(id: unknown): Promise<void>
}

type Library = Pick<LibraryHandle, 'get' | 'commit' | 'assetSize' | 'storeAsset'>

const recordKey = (id: string) => `motion-background:${id}`
const digestOf = (bytes: Uint8Array) => createHash('sha256').update(bytes).digest('hex')

function breakOff(): never {
  throw new Error('下载动态背景失败，请检查网络后重试。')
}

/** The answer's bytes, of which there may be no more than the limit. */
async function readAnswer(answer: Response, limit: number): Promise<Uint8Array<ArrayBuffer>> {
  // A missing Content-Length reads as 0 and an unreadable one as NaN, and neither exceeds the
  // limit. That is why readBytes gets the limit as well. A refused answer is released before the
  // throw, since nobody will read its body.
  if (!answer.ok || !answer.body || Number(answer.headers.get('Content-Length')) > limit) {
    await release(answer)
    throw new Error('无法读取动态背景，请检查网络后重试。')
  }
  // A stream that breaks off gets the network message through breakOff, while a result without
  // bytes gets the message about the size below.
  const bytes = await readBytes(answer, limit).catch(breakOff)
  if (!bytes) throw new Error('动态背景文件大小不符。')
  return bytes
}

export function createDesktopMotionLibrary(
  library: Library,
  serviceOrigin: string,
  request: HostRequest,
  now: () => number = Date.now,
): MotionLibrary {
  // Running downloads by background id. A second request for the same id waits for the same
  // promise, and the size of the map is what mostDownloads limits.
  const downloads = new Map<string, Promise<void>>()
  let asking: Promise<CatalogEntry[]> | undefined
  // Kept in memory only, so the first list of each new instance asks the service even if the
  // library holds a catalog.
  let acceptedAt = 0

  /** Only what was accepted once is stored. */
  const storedCatalog = () => library.get('preferences', catalogKey) as CatalogEntry[] | undefined

  function ask(path: string, timeoutMs: number): Promise<Response> {
    // Throws before any promise exists. Both callers are async functions, so it still reaches
    // their callers as a rejection.
    if (!serviceOrigin) throw unconfigured()
    return request(`${serviceOrigin}${path}`, { signal: AbortSignal.timeout(timeoutMs) }).catch(breakOff)
  }

  async function askCatalog(stored: CatalogEntry[] | undefined): Promise<CatalogEntry[]> {
    try {
      const bytes = await readAnswer(await ask('/api/motion-backgrounds?v=2', catalogTimeoutMs), catalogLimit)
      const entries = readCatalog(JSON.parse(new TextDecoder().decode(bytes)))
      // The commit comes before the time is set: if it fails, the catalog isn't taken for fresh.
      library.commit([{ space: 'preferences', key: catalogKey, type: 'put', value: entries }])
      acceptedAt = now()
      return entries
    } catch (error) {
      // An old catalog is better than none. acceptedAt stays as it was, so the next list tries the
      // service again. Without a stored catalog, a missing service origin keeps its own error and
      // the other failures share one message.
      if (stored) return stored
      throw serviceOrigin ? new Error('无法读取在线背景。请联网后重试。') : error
    }
  }

  async function readBackgrounds(): Promise<CatalogEntry[]> {
    const stored = storedCatalog()
    if (stored && now() - acceptedAt < catalogLifeMs) return stored
    // Callers that arrive during a request share it. It is cleared on success and failure alike,
    // otherwise one failed answer would be handed out for good.
    asking ??= askCatalog(stored).finally(() => {
      asking = undefined
    })
    return asking
  }

  /** The film and its poster are here, and are those of the catalog. */
  function isSaved({ id, sha256, size }: CatalogEntry): boolean {
    const record = library.get('preferences', recordKey(id))
    // Without a record both parts come out undefined. Once the catalog names another sha256 for
    // the id, the film of the old record no longer counts as saved.
    const { video, poster } = (record ?? {}) as { video?: unknown; poster?: unknown }
    return (
      isAssetReference(video) &&
      video.$asset === sha256 &&
      library.assetSize(sha256) === size &&
      isAssetReference(poster) &&
      Boolean(library.assetSize(poster.$asset))
    )
  }

  async function fetchVideo({ id, sha256, size }: CatalogEntry): Promise<Uint8Array<ArrayBuffer>> {
    // The size from the catalog doubles as the reading limit: a longer film is refused while it is
    // read, a shorter one by the comparison below.
    const bytes = await readAnswer(await ask(`/motion-backgrounds/${id}/${sha256}.mp4`, videoTimeoutMs), size)
    if (bytes.byteLength !== size || digestOf(bytes) !== sha256) throw new Error('动态背景校验失败，请重新下载。')
    return bytes
  }

  async function fetchBackground(entry: CatalogEntry): Promise<void> {
    const video = await fetchVideo(entry)
    // What follows the first comma is the base64 text; isPoster has checked the part before it.
    const poster = Buffer.from(entry.poster.slice(entry.poster.indexOf(',') + 1), 'base64')
    const posterId = digestOf(poster)
    // Both assets are stored before the record that refers to them. If a step fails, no new record
    // is written, isSaved stays false, and a later try starts over.
    await library.storeAsset(entry.sha256, video)
    await library.storeAsset(posterId, poster)
    const value = {
      video: { $asset: entry.sha256, type: 'video/mp4' },
      poster: { $asset: posterId, type: posterType },
    }
    library.commit([{ space: 'preferences', key: recordKey(entry.id), type: 'put', value }])
  }

  return {
    async list() {
      const entries = await readBackgrounds()
      return entries.map(entry => {
        // readCatalog sets a category on each entry, so the default matters only for a stored
        // entry without one.
        const { id, title, poster, category = 'general' } = entry
        return { id, title, poster, category, cached: isSaved(entry) }
      })
    },
    async download(id) {
      if (!isBackgroundId(id)) throw new Error('动态背景编号无效。')
      // A stored catalog of whatever age will do here; the service is asked only if there is none.
      const entry = (storedCatalog() ?? (await readBackgrounds())).find(entry => entry.id === id)
      if (!entry) throw new Error('找不到此动态背景，请刷新后重试。')
      if (isSaved(entry)) return
      let download = downloads.get(id)
      if (!download) {
        // Only a new id meets this limit. With two films under way a third is refused, but a
        // repeated request for one of the two waits along with it.
        if (downloads.size >= mostDownloads) throw new Error('已有背景正在下载，请稍后重试。')
        // The removal runs after the promise has settled, thus after the line below has entered
        // it.
        download = fetchBackground(entry).finally(() => downloads.delete(id))
        downloads.set(id, download)
      }
      await download
    },
  }
}
