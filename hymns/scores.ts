// Reads what ships of the hymnals, and the pictures of score pages. Consoles and outputs both do.

import type { LyricSection, ScorePage } from '../common/frames/hymn.ts'
import { storage } from '../common/storage.ts'
import type { BuiltInSong } from './records.ts'

const readTimeoutMs = 6000

/** The stored picture of one score page, or nothing when the library has none. */
export async function readScore(key: string): Promise<Blob | undefined> {
  const picture = await storage.get('hymnScores', key)
  return picture instanceof Blob ? picture : undefined
}

interface ScoreIndex {
  entries: {
    number: string
    title: string
    pages: string[]
    revision?: string
    scoreTitle?: string
    credits?: string
  }[]
}

/** `data/hymn-lyrics.json`: the words of all hymnals, by song id. */
interface LyricsFile {
  songs: Record<string, LyricSection[]>
  lowCoverage?: string[]
  reviewed?: string[]
  /** What the words of a song were compared with. */
  onlineReviewed?: Record<string, string>
}

interface BuiltInLyrics {
  songs: Record<string, LyricSection[]>
  lowCoverage: ReadonlySet<string>
  reviewed: ReadonlySet<string>
  onlineReviewed: Record<string, string>
}

/** Big, so all hymnals of the page share one request. */
let lyrics: Promise<BuiltInLyrics> | undefined

async function readLyrics(): Promise<BuiltInLyrics> {
  try {
    const answer = await fetch('./data/hymn-lyrics.json', { signal: AbortSignal.timeout(readTimeoutMs) })
    if (!answer.ok) throw new Error(`The lyrics answered ${answer.status}`)
    const { songs, lowCoverage, reviewed, onlineReviewed = {} }: LyricsFile = await answer.json()
    if (!songs) throw new Error('The lyrics file has no songs')
    return { songs, lowCoverage: new Set(lowCoverage), reviewed: new Set(reviewed), onlineReviewed }
  } catch {
    // The songs are worth listing without their words; the next hymnal asks again.
    lyrics = undefined
    return { songs: {}, lowCoverage: new Set(), reviewed: new Set(), onlineReviewed: {} }
  }
}

function builtInSong(book: string, entry: ScoreIndex['entries'][number], words: BuiltInLyrics): BuiltInSong {
  const { number, title, scoreTitle, credits, pages, revision = `${book}-local-score-1` } = entry
  const id = `${book}:${number}`
  const lyrics = words.songs[id] ?? []
  return {
    id,
    revision,
    book,
    number,
    title,
    scoreTitle,
    credits,
    source: '',
    lyrics,
    scores: { numbered: [], staff: [] },
    sourcePages: pages.map((localScore): ScorePage => ({ localScore, scoreBook: book })),
    lyricsFromScore: lyrics.length > 0,
    lyricsReviewed: words.reviewed.has(id),
    lyricsOnlineSource: words.onlineReviewed[id],
    lyricsMayBeIncomplete: words.lowCoverage.has(id),
  }
}

/** The built-in songs of a hymnal, in the order of its index; none when it has no index. */
export async function localScoreSongs(book: string, { signal }: { signal?: AbortSignal } = {}): Promise<BuiltInSong[]> {
  lyrics ??= readLyrics()
  const words = lyrics
  const answer = await fetch(`./local-hymns/${book}.json`, { signal: signal ?? AbortSignal.timeout(readTimeoutMs) })
  if (answer.status === 404) return []
  if (!answer.ok) throw new Error(`The hymnal ${book} answered ${answer.status}`)
  const { entries }: ScoreIndex = await answer.json()
  // The words have a limit of their own, and a hymnal doesn't fail for them.
  const found = await words
  signal?.throwIfAborted()
  return entries.map(entry => builtInSong(book, entry, found))
}
