// The content pack: one file with the Bible texts and hymnals of an installation that ships without them.
import { hash } from 'node:crypto'
import { open } from 'node:fs/promises'
import { join } from 'node:path'
import type { ContentRoute } from '../router.ts'

/** What a pack holds, by the path in the application directory. */
export const contentAssets = [
  'data/cuvs.txt',
  'data/cuvt.txt',
  'data/nkrv.txt',
  'data/hymn-lyrics.json',
  'tmp/pdfs/new/index.json',
  'tmp/pdfs/supplement/index.json',
  'tmp/pdfs/choruses/index.json',
  'tmp/pdfs/praise1218/index.json',
  'tmp/pdfs/canaan/index.json',
  'tmp/pdfs/yage/index.json',
  'hymn-oss.json',
] as const

type Texts = Readonly<Record<string, string>>

/** In packs of an earlier release, and no longer used. */
const retiredAsset = 'data/kjv.txt'
const maximumBytes = 40 * 1024 * 1024

async function readWhole(path: string): Promise<string> {
  const file = await open(path)
  try {
    const { size } = await file.stat()
    if (size < 1 || size > maximumBytes) throw new Error('No pack has this size')
    const content = Buffer.allocUnsafe(size)
    for (let filled = 0; filled < size; ) {
      const { bytesRead } = await file.read(content, filled, size - filled, filled)
      if (bytesRead === 0) throw new Error('The pack is incomplete')
      filled += bytesRead
    }
    return content.toString()
  } finally {
    await file.close()
  }
}

function readPack(text: string, checksums: Texts): Texts {
  const { format, schema, files } = JSON.parse(text)
  const paths = Object.keys(files).filter(path => path !== retiredAsset)
  if (format !== 'velarion-content' || schema !== 1 || paths.length !== contentAssets.length) {
    throw new Error('Not a pack of this release')
  }
  return Object.fromEntries(
    contentAssets.map(path => {
      const content: unknown = files[path]
      if (typeof content !== 'string' || hash('sha256', content) !== checksums[path]) {
        throw new Error(`${path} is not the text that belongs to this release`)
      }
      return [path, content]
    }),
  )
}

/** The installed pack; a damaged or foreign one counts as none. */
export async function openContentPack(directory: string, checksums: Texts = {}): Promise<{ files: Texts } | undefined> {
  try {
    return { files: readPack(await readWhole(join(directory, 'faith-content.json')), checksums) }
  } catch {
    return undefined
  }
}

/** Answers the Bible texts from the pack alone, whatever lies in the application directory. */
export function packedTexts(files: Texts = {}): ContentRoute {
  return {
    paths: /^data\/(?:cuvs|cuvt|nkrv|niv)\.txt$/,
    async load(path, method) {
      if (method !== 'GET' && method !== 'HEAD') return new Response(null, { status: 405 })
      const text = files[path]
      if (text === undefined) return new Response(null, { status: 404 })
      return new Response(method === 'GET' ? text : null, { headers: { 'Content-Type': 'text/plain; charset=utf-8' } })
    },
  }
}
