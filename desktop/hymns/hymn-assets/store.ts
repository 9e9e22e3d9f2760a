// The object store that has the score pages: its address in the settings, and the download of one page.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { HostRequest } from '../../host-request.ts'
import { errorMessage } from '../../storage-error.ts'
import type { ImageExtension, ScorePage } from './routes.ts'

const settingsFile = 'hymn-oss.json'
const downloadTimeoutMs = 12_000
const maximumPageBytes = 32 * 1024 * 1024

type StoreSettings = Record<string, unknown>

function readSettings(path: string): StoreSettings {
  try {
    return JSON.parse(readFileSync(path, 'utf8').replace(/^\uFEFF/, ''))
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return {}
    throw new Error(`无法读取 OSS 配置 ${path}`)
  }
}

function storeAddress({ domain, prefix }: StoreSettings): string | undefined {
  if (!domain) return undefined
  const url = URL.parse(String(domain).includes('://') ? String(domain) : `https://${domain}`)
  if (url?.protocol !== 'https:' || url.href !== `${url.origin}/`) {
    throw new Error('OSS 域名需要是 HTTPS 域名，目录请填写在 prefix。')
  }
  const segments = String(prefix ?? '')
    .split('/')
    .filter(Boolean)
  if (segments.some(segment => segment === '.' || segment === '..')) throw new Error('OSS 路径前缀格式有误。')
  return [url.origin, ...segments.map(encodeURIComponent), ''].join('/')
}

/**
 * Where the store has its folders, ending in a slash; nothing when none is set up or the settings are faulty.
 * Those of a content pack come first, then the shipped ones, the user's own and the environment go over them.
 */
export function readStoreAddress(
  importedSettings: string | undefined,
  root: string,
  configDirectory: string | undefined,
): string | undefined {
  const { HANXING_OSS_DOMAIN: domain, HANXING_OSS_PREFIX: prefix } = process.env
  try {
    const imported: StoreSettings = importedSettings === undefined ? {} : JSON.parse(importedSettings)
    const shipped = readSettings(join(root, settingsFile))
    return storeAddress({
      ...imported,
      // The program ships without a store of its own, and then its folder says nothing against the pack's.
      ...(shipped.domain || !imported.domain ? shipped : {}),
      ...(configDirectory !== undefined && readSettings(join(configDirectory, settingsFile))),
      ...(domain !== undefined && { domain }),
      ...(prefix !== undefined && { prefix }),
    })
  } catch (error) {
    console.error(errorMessage(error))
    return undefined
  }
}

/** Of the first twelve bytes. */
const signatures: Record<ImageExtension, RegExp> = {
  jpg: /^ffd8ff/,
  png: /^89504e470d0a1a0a/,
  gif: /^47494638/,
  webp: /^52494646.{8}57454250/,
}

/** The store's own answer, before its body is read. */
export function requestPage(request: HostRequest, address: string, page: ScorePage, method: string): Promise<Response> {
  return request(address + page.path, { method, signal: AbortSignal.timeout(downloadTimeoutMs) })
}

/** The picture of the answer; fails when it is not of the kind that the page's name says. */
export async function readPicture(answer: Response, { extension }: ScorePage): Promise<Buffer<ArrayBuffer>> {
  const chunks: Uint8Array[] = []
  let size = 0
  for await (const chunk of answer.body ?? []) {
    size += chunk.length
    // Leaving the loop ends the download.
    if (size > maximumPageBytes) throw new Error('The score page is too big')
    chunks.push(chunk)
  }
  const picture = Buffer.concat(chunks)
  if (!signatures[extension].test(picture.toString('hex', 0, 12))) throw new Error('Not the picture asked for')
  return picture
}
