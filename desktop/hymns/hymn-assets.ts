// Serves the hymnals' own files. Score pages that are not on this machine come from an object store, where one
// is set up, and are kept.
import { readFile, stat } from 'node:fs/promises'
import { join } from 'node:path'
import type { HostRequest } from '../host-request.ts'
import { cacheFolder, cachePage } from './hymn-assets/cache.ts'
import { type HymnAsset, hymnAsset, type ScorePage } from './hymn-assets/routes.ts'
import { readPicture, readStoreAddress, requestPage } from './hymn-assets/store.ts'

export interface HymnAssetOptions {
  /** The application directory. */
  root: string
  /** May hold settings of the object store that go over the shipped ones. */
  configDirectory?: string
  cacheDirectory: string
  request: HostRequest
  /** Texts of an installed content pack, by their path in the application directory. */
  importedFiles?: Readonly<Record<string, string>>
}

/** Answers nothing for a path that is not one of its own. */
export type HymnAssetLoader = (
  path: string,
  method: string,
  options: { localOnly: boolean },
) => Promise<Response | undefined>

const failure = (status: number): Response => new Response(null, { status })

/** Fails when the file can't be read. */
async function answerFile(path: string, type: string, method: string): Promise<Response> {
  if (method === 'GET') return new Response(await readFile(path), { headers: { 'Content-Type': type } })
  const { size } = await stat(path)
  return new Response(null, { headers: { 'Content-Type': type, 'Content-Length': String(size) } })
}

function answerText(text: string, type: string, method: string): Response {
  const headers = { 'Content-Type': type, 'Content-Length': String(Buffer.byteLength(text)) }
  return new Response(method === 'GET' ? text : null, { headers })
}

export function createHymnAssetLoader(options: HymnAssetOptions): HymnAssetLoader {
  const { root, configDirectory, cacheDirectory, request, importedFiles = {} } = options
  const storeAddress = readStoreAddress(importedFiles['hymn-oss.json'], root, configDirectory)
  /** Fetched pages that are still being written: the hall doesn't wait until a virus scanner lets go of them. */
  const arriving = new Map<string, { picture: Buffer<ArrayBuffer>; kept: Promise<void> }>()

  async function download(address: string, page: ScorePage, type: string, method: string): Promise<Response> {
    try {
      const answer = await requestPage(request, address, page, method)
      if (!answer.ok) {
        await answer.body?.cancel()
        return failure(answer.status === 404 ? 404 : 502)
      }
      if (method === 'HEAD') return new Response(null, { headers: { 'Content-Type': type } })
      const picture = await readPicture(answer, page)
      // Without either header a body that broke off passes for a whole one: it is shown, but not kept.
      if (answer.headers.has('content-length') || answer.headers.has('transfer-encoding')) {
        const kept = cachePage(join(cacheFolder(cacheDirectory, address), page.path), picture)
        arriving.set(page.path, { picture, kept: kept.then(() => void arriving.delete(page.path)) })
      }
      return new Response(picture, { headers: { 'Content-Type': type } })
    } catch {
      return failure(502)
    }
  }

  async function answer({ file, type, page }: HymnAsset, method: string, localOnly: boolean): Promise<Response> {
    const text = importedFiles[file]
    if (text !== undefined) return answerText(text, type, method)
    try {
      return await answerFile(join(root, file), type, method)
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'ENOENT') return failure(500)
    }
    if (!page || !storeAddress) return failure(404)
    const fresh = arriving.get(page.path)
    // Who asks what lies on this machine wants to know that it stays there.
    if (localOnly) await fresh?.kept
    else if (fresh && method === 'GET') return new Response(fresh.picture, { headers: { 'Content-Type': type } })
    try {
      return await answerFile(join(cacheFolder(cacheDirectory, storeAddress), page.path), type, method)
    } catch {
      return localOnly ? failure(428) : download(storeAddress, page, type, method)
    }
  }

  return async (path, method, { localOnly }) => {
    const asset = hymnAsset(path)
    if (!asset) return undefined
    return method === 'GET' || method === 'HEAD' ? answer(asset, method, localOnly) : failure(405)
  }
}
