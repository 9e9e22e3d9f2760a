// Loads the pictures of score pages into an LRU cache of decoded ones, shared by all stages of the page.

import type { ScorePage } from '../common/frames/hymn.ts'
import { t } from '../common/i18n.ts'
import { element } from '../common/ui-actions.ts'
import { readScore } from '../hymns/scores.ts'

const cacheBytes = 64 * 1024 * 1024
const cacheEntries = 12
const readTimeoutMs = 8000
const downloadRequiredStatus = 428

export interface ScoreLoadOptions {
  signal?: AbortSignal
  /** Makes the picture cacheable; an edited score has another revision. */
  revision?: string
  /** Reads a cached picture again. */
  retry?: boolean
  /** Takes only what lies on this machine, without a download. */
  localOnly?: boolean
}

interface CacheEntry {
  /** Decoded pixels and file; 0 while it loads. */
  bytes: number
  /** Loads that wait for the picture or copy it. */
  users: number
  /** No longer in the cache: the last user frees it. */
  detached: boolean
  address?: string
  picture: Promise<HTMLImageElement>
}

class DownloadRequired extends Error {}

/** In order of use, oldest first. */
const cache = new Map<string, CacheEntry>()

function release(entry: CacheEntry): void {
  entry.detached = true
  if (entry.users || !entry.address) return
  URL.revokeObjectURL(entry.address)
  entry.address = undefined
}

function trimCache(): void {
  let bytes = [...cache.values()].reduce((sum, entry) => sum + entry.bytes, 0)
  for (const [key, entry] of cache) {
    if (bytes <= cacheBytes && cache.size <= cacheEntries) return
    cache.delete(key)
    bytes -= entry.bytes
    release(entry)
  }
}

async function readPicture(page: ScorePage, localOnly: boolean, signal?: AbortSignal): Promise<Blob | undefined> {
  if (!page.localScore) return page.image ? readScore(page.image) : undefined
  const path = [page.scoreBook ?? 'supplement', page.localScore].map(encodeURIComponent).join('/')
  const timeout = AbortSignal.timeout(readTimeoutMs)
  const answer = await fetch(`./local-hymns/${path}${localOnly ? '?local=1' : ''}`, {
    signal: signal ? AbortSignal.any([timeout, signal]) : timeout,
  })
  if (localOnly && answer.status === downloadRequiredStatus) throw new DownloadRequired()
  if (!answer.ok) throw new Error(`Score page answered ${answer.status}`)
  return answer.blob()
}

async function decodePicture(entry: CacheEntry, file: Blob | undefined): Promise<HTMLImageElement> {
  if (!file) throw new Error('Missing score page')
  entry.address = URL.createObjectURL(file)
  const picture = element('img')
  picture.src = entry.address
  await picture.decode()
  entry.bytes = picture.naturalWidth * picture.naturalHeight * 4 + file.size
  trimCache()
  return picture
}

/** The cached entry, now the newest one, or a new one that starts to load. */
function openEntry(page: ScorePage, { signal, revision, retry, localOnly = false }: ScoreLoadOptions): CacheEntry {
  const key = revision && !localOnly ? JSON.stringify([revision, page]) : undefined
  const cached = key === undefined ? undefined : cache.get(key)
  if (key !== undefined && cached) {
    cache.delete(key)
    if (!retry) {
      cache.set(key, cached)
      return cached
    }
    release(cached)
  }
  const entry = { bytes: 0, users: 0, detached: key === undefined } as CacheEntry
  // Others may wait for a cached picture: one caller's signal must not end its load.
  entry.picture = readPicture(page, localOnly, key === undefined ? signal : undefined).then(file =>
    decodePicture(entry, file),
  )
  if (key !== undefined) {
    cache.set(key, entry)
    trimCache()
    entry.picture.catch(() => {
      if (cache.get(key) === entry) cache.delete(key)
      release(entry)
    })
  }
  return entry
}

async function drawPicture(page: ScorePage, label: string, options: ScoreLoadOptions): Promise<HTMLElement> {
  const entry = openEntry(page, options)
  entry.users++
  try {
    const picture = (await entry.picture).cloneNode() as HTMLImageElement
    options.signal?.throwIfAborted()
    picture.alt = label
    await picture.decode()
    return picture
  } finally {
    entry.users--
    if (entry.detached) release(entry)
  }
}

async function drawPdfPage(page: number, label: string): Promise<HTMLElement> {
  const { renderPdfPage } = await import('../hymns/hymn-pdf.ts')
  const canvas = await renderPdfPage(page)
  canvas.setAttribute('role', 'img')
  canvas.setAttribute('aria-label', label)
  return canvas
}

export const isScoreError = (page: Element): boolean => page.classList.contains('hymn-score-error')

/** The element of one score page; a page that cannot be shown gives a message in its place. */
export async function loadScore(
  page: ScorePage,
  title: string,
  index: number,
  options: ScoreLoadOptions = {},
): Promise<HTMLElement> {
  const label = `${title}${t(' · 谱页 ')}${index + 1}`
  try {
    options.signal?.throwIfAborted()
    return page.pdfPage ? await drawPdfPage(page.pdfPage, label) : await drawPicture(page, label, options)
  } catch (error) {
    const message = element('p', 'hymn-score-error', t('无法读取第 {0} 张谱页。', [index + 1]))
    if (error instanceof DownloadRequired) message.dataset.downloadRequired = 'true'
    return message
  }
}
