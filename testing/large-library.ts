// The library of a church after some years, or the same with as many entries as have room on the screen. Its files are small: what is
// tried on it costs what lists and records cost.

import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { defaultFlowKey, flowIndexKey, type Shortcut, savedFlowPrefix } from '../common/flow-records.ts'
import type { PresentationFrame } from '../common/frames/presentation.ts'
import type { LibraryHandle, LibraryOperation } from '../common/storage-types.ts'
import type { MediaType } from '../media/records.ts'
import { makePages, storeDocument, storeFile } from './documents.ts'
import { mediaCue, pageCue, passageCue, storeFlow, storeShortcuts } from './flows.ts'
import { countdownTask } from './media.ts'

/**
 * Fills a library with invented songs, media, documents, countdowns and lists, in the amounts that
 * a size gives. storeChurch runs the steps: media and songs gather their own records into commits,
 * while the rest is collected by together and written at the end. Cues and shortcuts point at
 * media and documents by their running numbers, so the ids made in one step must match those used
 * in another. A size with cues or pinned items needs films, sounds and documents to point at.
 */
export interface LibrarySize {
  songs: number
  documents: number
  films: number
  sounds: number
  services: number
  countdowns: number
  pinned: number
  /** In the list that is open after the start. */
  cues: number
}

/** As much as a list shows at a time. */
export const oneScreenful: LibrarySize = {
  songs: 20,
  documents: 20,
  films: 20,
  sounds: 20,
  services: 20,
  countdowns: 20,
  pinned: 20,
  cues: 20,
}

export const fiveYears: LibrarySize = {
  songs: 20_000,
  documents: 2500,
  films: 600,
  sounds: 900,
  services: 400,
  countdowns: 200,
  pinned: 200,
  cues: 120,
}

/** One commit for all that is stored: each by itself would wait for the disk. */
function together(library: LibraryHandle, store: (library: LibraryHandle) => void): void {
  const operations: LibraryOperation[] = []
  const collect: LibraryHandle['commit'] = more => {
    operations.push(...more)
    return { imported: true }
  }
  // The copy differs from the library only in its commit. Reads still go to the real library, so
  // they don't see what has been collected until the commit below.
  store({ ...library, commit: collect })
  library.commit(operations)
}

const range = <T>(count: number, make: (index: number) => T): T[] => Array.from({ length: count }, (_, n) => make(n))

const verse = { label: '第 1 节', lines: ['晨光照亮山岗', '万物向你歌唱', '风雨中你是磐石', '长夜里你仍同在'] }

const songsInHymnal = 1000

/** In hymnals of the church's own. */
function storeSongs(library: LibraryHandle, count: number): void {
  // Rounding up gives the songs of an unfilled hymnal a book too: 20 songs need one book, 20,000
  // need twenty.
  const books = range(Math.ceil(count / songsInHymnal), index => ({
    id: `user-hymnal-${index}`,
    title: `诗集 ${index}`,
  }))
  // Song 1234 comes into user-hymnal-1 as number 235, since numbers start at 1 in each book.
  const songs = range(count, index => {
    const book = books[Math.floor(index / songsInHymnal)]!.id
    const number = `${(index % songsInHymnal) + 1}`
    const [id, title] = [`${book}:${number}`, `颂赞 ${index}`]
    const lyrics = [verse, verse, verse]
    return { id, revision: 'first', book, number, title, source: '', lyrics, scores: { numbered: [], staff: [] } }
  })
  library.commit([
    { space: 'preferences', key: 'hymn-user-books-v1', type: 'put', value: books },
    ...songs.map(value => ({ space: 'hymnSongs', key: value.id, type: 'put', value }) as const),
  ])
}

function storeMedia(library: LibraryHandle, type: MediaType, count: number): void {
  const [name, mimeType] = type === 'audio' ? ['music.mp3', 'audio/mpeg'] : ['clip.mp4', 'video/mp4']
  const bytes = readFileSync(join(import.meta.dirname, 'media', name))
  const operations: LibraryOperation[] = []
  const items = range(count, index => {
    const id = `${type}-${index}`
    const title = type === 'audio' ? `敬拜音乐 ${index}.mp3` : `见证短片 ${index}.mp4`
    // Players pass over what stands behind the content.
    const content = Buffer.concat([bytes, Buffer.from([0, 0, 0, 12]), Buffer.from('free'), Buffer.alloc(4)])
    // The last four bytes hold the running number, which makes the content of each file different.
    // The 12 before "free" is the length of the whole addition: four bytes each for length, name
    // and number.
    content.writeUInt32BE(index, content.length - 4)
    const value = storeFile(library, content, mimeType, title) as Blob & { $asset: string }
    operations.push({ space: 'mediaFiles', key: id, type: 'put', value })
    return { id, title, originalName: title, size: content.length, contentHash: value.$asset }
  })
  const id = `default-${type}`
  // The files' records and the list that names them go in with one commit, so the list is never
  // there without them.
  library.commit([...operations, { space: 'mediaLists', key: id, type: 'put', value: { id, type, items } }])
}

function storeCountdowns(library: LibraryHandle, count: number): void {
  // The running number replaces the id of the shared task, which would otherwise give all of them
  // the same key.
  const tasks = range(count, index => ({ ...countdownTask, id: `${index}`, title: `聚会倒计时 ${index}` }))
  library.commit(tasks.map(value => ({ space: 'countdowns', key: `task:${value.id}`, type: 'put', value })))
}

/** Some are whole books. */
const storeDocuments = (library: LibraryHandle, count: number): PresentationFrame[] =>
  range(count, index => {
    // The last of every 250 documents has 300 pages, the others 6. So 2500 documents include ten
    // long ones, and a screenful of 20 has none.
    const slides = makePages(index % 250 === 249 ? 300 : 6)
    return storeDocument(library, { deckId: `deck-${index}`, title: `主日讲道 ${index}`, slides })
  })

function storeLists(library: LibraryHandle, size: LibrarySize, decks: readonly PresentationFrame[]): void {
  // Odd numbers are films and even ones sounds. The remainder wraps the number round to a file
  // that exists: with 600 films, clip 601 points at video-1.
  const clip = (index: number) =>
    index % 2
      ? mediaCue(`cue-${index}`, 'video', `见证短片 ${index}`, `video-${index % size.films}`)
      : mediaCue(`cue-${index}`, 'audio', `敬拜音乐 ${index}`, `audio-${index % size.sounds}`)
  // The kinds take turns by threes: cue 0 is a clip, cue 1 a verse, cue 2 a page of a document.
  const cues = range(size.cues, index => {
    if (index % 3 === 0) return clip(index)
    if (index % 3 === 1) return passageCue(`cue-${index}`, index, '神爱世人，甚至将他的独生子赐给他们。')
    const deck = decks[index % decks.length]!
    // Cue 8 shows page 3 of a document with 6 pages, as 8 % 6 + 1 = 3. The id from pageCue is
    // replaced so that all cues are numbered alike.
    return { ...pageCue(deck, (index % deck.pages) + 1), id: `cue-${index}` }
  })
  storeFlow(library, cues)
  const services = range(size.services, index => ({ id: `${savedFlowPrefix}${index}`, name: `第 ${index + 1} 周主日` }))
  // No name is passed, so storeFlow leaves the index alone. Within together it would read the
  // stored index each time and miss the entries collected before; the whole index is therefore
  // written once below.
  for (const { id } of services) storeFlow(library, cues.slice(0, 20), { id })
  const flows = [{ id: defaultFlowKey, name: '本场流程' }, ...services]
  library.commit([{ space: 'preferences', key: flowIndexKey, type: 'put', value: { flows, activeId: defaultFlowKey } }])
  storeShortcuts(
    library,
    range(size.pinned, index => ({ ...clip(index), id: `pinned-${index}` }) as Shortcut),
  )
}

export function storeChurch(library: LibraryHandle, size: LibrarySize): void {
  storeMedia(library, 'audio', size.sounds)
  storeMedia(library, 'video', size.films)
  storeSongs(library, size.songs)
  // The inner library hides the outer one, so that these steps collect their writes. The documents
  // are stored first, as an argument, because the lists need their frames.
  together(library, library => {
    storeCountdowns(library, size.countdowns)
    storeLists(library, size, storeDocuments(library, size.documents))
  })
}
