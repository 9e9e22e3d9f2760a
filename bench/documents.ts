// What the pictures and films of a document cost a save, and how long its package takes.
import type { Page } from 'playwright-core'
import type { DeckDetails } from '../common/frames/presentation.ts'
import type { LibraryHandle } from '../common/storage-types.ts'
import type { PresentationDocument } from '../slides/types.ts'
import { closeBrowser } from '../testing/browser.ts'
import { openDocumentLibrary } from '../testing/document-library.ts'
import type * as Part from '../testing/document-library-part.ts'
import { makePages, storeDocument, storeFile, storeInProgram } from '../testing/documents.ts'
import { createTestLibrary } from '../testing/library.ts'
import { startProgram } from '../testing/program.ts'
import { type Measure, median } from './measure.ts'

/**
 * Exists only in the page that openDocumentLibrary opens, so only the functions given to
 * page.evaluate may use it.
 */
declare const part: typeof Part

const rounds = 9
const exportRounds = 5

/** A document whose pages each have a picture of 10 MB, or none. */
function store(library: LibraryHandle, deckId: string, pages: number, withFiles: boolean): DeckDetails {
  // Filled with its page number, so that no two pages share the same bytes. Files that are known
  // by their hash would otherwise shrink to a single one of 10 MB, and the totals of 100 and 300
  // MB in the names would not hold.
  const picture = (page: number) => storeFile(library, new Uint8Array(10e6).fill(page), 'image/png')
  return storeDocument(library, {
    deckId,
    slides: makePages(pages, page => (withFiles ? { image: picture(page) } : {})),
  })
}

/** Changes a word as the editor does, which holds the document with its files. */
const save = (page: Page, deckId: string) =>
  page.evaluate(async deckId => {
    // Reading the document is not part of the time: the clock starts only when it is in hand and
    // changed.
    const document = (await part.storage.get('presentations', deckId)) as PresentationDocument
    // The clock gives another title in each round, so that no save meets the words that are stored
    // already.
    document.slides[0]!.title = `${performance.now()}`
    const start = performance.now()
    await part.save(document, 1)
    return performance.now() - start
  }, deckId)

export async function measureSaving(): Promise<Measure[]> {
  const { library, remove } = createTestLibrary()
  // Both documents have ten pages, so the pictures are all that sets their times apart.
  store(library, 'files', 10, true)
  store(library, 'bare', 10, false)
  const { page, close } = await openDocumentLibrary(library)
  const times: number[] = []
  const bareTimes: number[] = []
  for (let round = 0; round < rounds; round += 1) {
    // The two take turns within a round, so that a slow spell of the computer falls on both and
    // not on one alone.
    bareTimes.push(await save(page, 'bare'))
    times.push(await save(page, 'files'))
  }
  // The page works on the library, so it is closed before the library is removed.
  await close()
  await closeBrowser()
  remove()
  const name = 'saving a word beside 100 MB of pictures, against the same without files'
  return [{ name, ms: median(times), bareMs: median(bareTimes), limit: 1.5 }]
}

export async function measureExport(): Promise<Measure[]> {
  const program = await startProgram({
    prepare: folders => storeInProgram(folders, library => void store(library, 'files', 30, true)),
  })
  try {
    const page = await program.console()
    // The document is fetched once, before any clock starts. Each round then reads and hashes its
    // 30 pictures one after another for the bare time, and exports the same document after that.
    // The package itself is dropped.
    const times: { ms: number; bareMs: number }[] = await page.evaluate(`(async () => {
      const { storage } = await import('/storage.js')
      const { exportSlidePackage } = await import('/bundles/presentation-package.js')
      const { sourceHash } = await import('/presentations.js')
      const document = await storage.get('presentations', 'files')
      const time = async work => {
        const start = performance.now()
        await work()
        return performance.now() - start
      }
      const times = []
      for (let round = 0; round < ${exportRounds}; round += 1) {
        const bareMs = await time(async () => {
          for (const { image } of document.slides) await sourceHash(await image.arrayBuffer())
        })
        times.push({ ms: await time(() => exportSlidePackage(document)), bareMs })
      }
      return times
    })()`)
    const name = 'exporting 300 MB as a package, against reading and hashing them'
    // Each side has its own median, so the two numbers may come from different rounds.
    const [ms, bareMs] = [median(times.map(({ ms }) => ms)), median(times.map(({ bareMs }) => bareMs))]
    // A package also needs a checksum of its own for each file. Carrying it to another computer takes far longer.
    return [{ name, ms, bareMs, limit: 2.5 }]
  } finally {
    await program.close()
  }
}
