// Answers every request of the pages to their private origin: the library, the hymn assets, files from
// the cloud, and the program's own files from a fixed list.
import { createHash } from 'node:crypto'
import { readFile } from 'node:fs/promises'
import { extname, join } from 'node:path'
import type { LibraryHandle } from '../common/storage-types.ts'
import type { FileLibrary } from './account/file-library.ts'
import { isServedFile } from './app-files.ts'
import { privateOrigin } from './application.ts'
import type { HymnAssetLoader } from './hymns/hymn-assets.ts'

/** Paths whose content need not be a shipped file: the loader is asked first and may answer nothing. */
export interface ContentRoute {
  paths: RegExp
  load: HymnAssetLoader
}

export interface RouterOptions {
  applicationDirectory: string
  library: Pick<LibraryHandle, 'handle'>
  fileLibrary: Pick<FileLibrary, 'serve'>
  contentRoutes: readonly ContentRoute[]
}

export const hymnPaths = /^(?:local-hymns\/|data\/hymn-|assets\/hymn-import\.xlsx$)/

const contentTypes: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.txt': 'text/plain; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.map': 'application/json; charset=utf-8',
  '.jpg': 'image/jpeg',
  '.png': 'image/png',
  '.woff2': 'font/woff2',
  '.ttf': 'font/ttf',
  '.xlsx': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
}

const importLink = /^\/cloud-library-file\/([0-9a-f-]{36})$/

/** What a page may load and ask at all, and never send as a form: all of it comes from here. */
const generalPolicy = "default-src 'self' blob: data:; style-src 'self' 'unsafe-inline'; form-action 'none'"

/**
 * The pages hold a bridge to files and account. Should foreign markup ever get into one, none of its scripts runs: only
 * the program's own files do, and what stands in the page as it was shipped. Nor does the markup reach another server.
 */
function contentPolicy(page: Buffer): string {
  // The browser reads a script with these line ends, whatever an editor has written.
  const text = page.toString().replaceAll('\r\n', '\n')
  const digests = [...text.matchAll(/<script(?: type="module")?>(.*?)<\/script>/gs)].map(
    ([, script = '']) => ` 'sha256-${createHash('sha256').update(script).digest('base64')}'`,
  )
  return `${generalPolicy}; script-src 'self'${digests.join('')}; object-src 'none'; base-uri 'none'`
}

function notFound(): Response {
  return new Response('Not found', { status: 404, headers: { 'Content-Type': 'text/plain; charset=utf-8' } })
}

export function createRouter(options: RouterOptions): (request: Request) => Promise<Response> {
  const { applicationDirectory, library, fileLibrary, contentRoutes } = options

  async function serveFile(path: string): Promise<Response> {
    try {
      const bytes = await readFile(join(applicationDirectory, path))
      const type = extname(path)
      const headers = new Headers({ 'Content-Type': contentTypes[type] ?? 'application/octet-stream' })
      if (type === '.html') headers.set('Content-Security-Policy', contentPolicy(bytes))
      return new Response(bytes, { headers })
    } catch (error) {
      console.error('无法读取程序文件', error)
      return notFound()
    }
  }

  return async request => {
    const { protocol, host, pathname, searchParams } = new URL(request.url)
    // Such an address may come without a path, which means its root.
    const path = pathname || '/'
    if (`${protocol}//${host}` !== privateOrigin) return notFound()

    const token = importLink.exec(path)?.[1]
    if (token && request.method === 'GET') return fileLibrary.serve(token)

    if (path === '/storage' || path === '/storage/asset') {
      const origin = request.headers.get('Origin')
      return origin === null || origin === privateOrigin ? library.handle(request) : new Response(null, { status: 403 })
    }

    const assetPath = path.slice(1) || 'index.html'
    for (const { paths, load } of contentRoutes) {
      if (!paths.test(assetPath)) continue
      const content = await load(assetPath, request.method, { localOnly: searchParams.get('local') === '1' })
      if (content) return content
    }
    return isServedFile(assetPath) ? serveFile(assetPath) : notFound()
  }
}
