// The catalog of moving backgrounds as the service sends it: one bad entry spoils the whole.
import { fieldsOf } from '../../../common/unchecked.ts'

/**
 * 12,582,912 bytes. As the entry's size later limits the reading of its film, this bounds that
 * download too.
 */
const videoLimit = 12 * 1024 * 1024
export const posterType = 'image/jpeg'

const mostEntries = 40
const longestTitle = 40
const longestPoster = 65_536
const categories = ['festival', 'nature', 'space'] as const

export interface CatalogEntry {
  id: string
  title: string
  /** Of the video in bytes. */
  size: number
  sha256: string
  /** A data address. */
  poster: string
  category: (typeof categories)[number] | 'general'
}

/**
 * The id becomes part of a request path and of a library key, so slashes, dots and colons are kept
 * out.
 */
export const isBackgroundId = (id: unknown): id is string => typeof id === 'string' && /^[a-z0-9-]{1,64}$/.test(id)

/**
 * The title is returned untrimmed, and its length counts the surrounding spaces.
 */
const isTitle = (title: unknown): title is string =>
  typeof title === 'string' && title.trim() !== '' && title.length <= longestTitle

/**
 * The limit applies to the whole text with its prefix, and is tested before the pattern has to run
 * over it.
 */
const isPoster = (poster: unknown): poster is string =>
  typeof poster === 'string' &&
  poster.length <= longestPoster &&
  /^data:image\/jpeg;base64,[A-Za-z0-9+/]+={0,2}$/.test(poster)

function readEntry(value: unknown): CatalogEntry {
  const { id, title, size, sha256, poster, category } = fieldsOf(value)
  const isSize = Number.isInteger(size) && (size as number) >= 1 && (size as number) <= videoLimit
  // Lower case only, because the digest of the film is compared as lower-case hex text.
  const isDigest = typeof sha256 === 'string' && /^[0-9a-f]{64}$/.test(sha256)
  if (!isBackgroundId(id) || !isTitle(title) || !isSize || !isDigest || !isPoster(poster)) {
    throw new Error(`Invalid background ${id}`)
  }
  // Only known fields are taken over. An unknown category such as 'city' becomes 'general' and
  // doesn't spoil the catalog.
  return {
    id,
    title,
    size: size as number,
    sha256,
    poster,
    category: categories.find(known => known === category) ?? 'general',
  }
}

export function readCatalog(value: unknown): CatalogEntry[] {
  const { assets } = (value ?? {}) as { assets?: unknown }
  if (!Array.isArray(assets) || assets.length > mostEntries) throw new Error('Invalid catalog of backgrounds')
  const entries = assets.map(readEntry)
  // Ids key the saved records and the running downloads. Ids a, b, a give a set of 2 for 3
  // entries, which fails.
  if (new Set(entries.map(({ id }) => id)).size < entries.length) throw new Error('Two backgrounds with one id')
  return entries
}
