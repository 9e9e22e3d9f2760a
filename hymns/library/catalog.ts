// Loads the hymnals that ship and the library's own songs, edits and hymnals.
import { interfaceErrorMessage } from '../../common/i18n.ts'
import { storage } from '../../common/storage.ts'
import type { BuiltInSong, HymnOverride, HymnSong, Song, UserHymnal } from '../records.ts'
import { localScoreSongs } from '../scores.ts'
import type { Given, HymnCalls } from './area.ts'
import { isBuiltInBook, localScoreBooks } from './hymnals.ts'
import { inNumberOrder } from './songs.ts'
import { countWrites, userBooksKey } from './store.ts'

interface LocalLibrary {
  songs: HymnSong[]
  overrides: HymnOverride[]
  userBooks: UserHymnal[]
  /** The page's writes when the reading began. */
  writes: number
}

/** One hymnal after another: all together they would hold up page and host. */
async function readSongs(): Promise<HymnSong[]> {
  const hymnals = new Set((await storage.keys('hymnSongs')).map(key => key.slice(0, key.indexOf(':') + 1) || key))
  const songs: unknown[][] = []
  for (const hymnal of hymnals) songs.push(await storage.all('hymnSongs', hymnal, { files: false }))
  return songs.flat() as HymnSong[]
}

async function readLibrary(): Promise<LocalLibrary> {
  const writes = countWrites()
  const [songs, overrides, userBooks] = await Promise.all([
    readSongs(),
    storage.all('hymnOverrides', undefined, { files: false }),
    storage.get('preferences', userBooksKey),
  ])
  return { songs, overrides, userBooks: userBooks ?? [], writes } as LocalLibrary
}

export function createCatalog(area: Given<'state' | 'replaceSelected' | 'render'>): Pick<HymnCalls, 'load' | 'loaded'> {
  const { state } = area
  /** By hymnal. One that cannot be read again keeps the songs that it had. */
  const builtInSongs = new Map<string, BuiltInSong[]>()
  let newest = 0

  function showCatalog(storedSongs: Song[]): void {
    const songs = new Map<string, Song>()
    for (const book of localScoreBooks) for (const song of builtInSongs.get(book) ?? []) songs.set(song.id, song)
    // A stored song takes the place of the built-in one.
    for (const song of storedSongs) songs.set(song.id, song)
    state.songs = inNumberOrder(songs.values())
    state.catalogReady = true
    const selected = state.selected && songs.get(state.selected.id)
    if (selected) area.replaceSelected(selected)
    else area.render()
  }

  /** The stored songs that the catalog shows. */
  const shownStoredSongs = () => state.songs.filter(({ sourcePages }) => !sourcePages)

  /** Gives the songs of known hymnals. */
  function takeLibrary({ songs, overrides, userBooks }: LocalLibrary): Song[] {
    state.libraryMessage = ''
    state.userBooks = new Map(userBooks.map(book => [book.id, book]))
    if (state.savedUserBook && state.userBooks.has(state.savedUserBook)) state.chosenBook = state.savedUserBook
    state.savedUserBook = undefined
    state.overrides = new Map(overrides.map(override => [override.id, override]))
    return songs.filter(({ book }) => isBuiltInBook(book) || state.userBooks.has(book))
  }

  async function readHymnals(): Promise<Map<string, BuiltInSong[] | undefined>> {
    const answers = await Promise.allSettled(localScoreBooks.map(book => localScoreSongs(book)))
    return new Map(
      answers.map((answer, index) => [
        localScoreBooks[index]!,
        answer.status === 'fulfilled' ? answer.value : undefined,
      ]),
    )
  }

  async function run(isNewest: () => boolean): Promise<void> {
    const reading = readInTurn(isNewest)
    const hymnals = await readHymnals()
    if (!isNewest()) return
    for (const [book, songs] of hymnals) if (songs) builtInSongs.set(book, songs)
    state.unavailableBooks = new Set([...hymnals].filter(([, songs]) => !songs).map(([book]) => book))
    if (!state.catalogReady) showCatalog([])

    let library = await reading
    // What was saved meanwhile must not be taken back.
    while (library && library.writes !== countWrites()) library = await readInTurn(isNewest)
    if (!isNewest()) return
    showCatalog(library ? takeLibrary(library) : shownStoredSongs())
  }

  async function readInTurn(isNewest: () => boolean): Promise<LocalLibrary | undefined> {
    try {
      return await readLibrary()
    } catch (error) {
      if (!isNewest()) return undefined
      state.libraryMessage = interfaceErrorMessage(error, '无法读取本机导入的诗歌及修改，请刷新后重试。')
      area.render()
      return undefined
    }
  }

  /** An overtaken load shows nothing and ends with the one that overtook it. */
  function load(): Promise<void> {
    const turn = ++newest
    const isNewest = () => turn === newest
    const loading = run(isNewest).then(() => (isNewest() ? undefined : state.loading))
    state.loading = loading
    return loading
  }

  return { load, loaded: () => state.loading ?? load() }
}
