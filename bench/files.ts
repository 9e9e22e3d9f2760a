// What files and play orders in the library cost the pages that have no need of them, and how soon a film that
// one window holds is in another.
import type { Page } from 'playwright-core'
import { startProgram } from '../testing/program.ts'
import { type Measure, median } from './measure.ts'

/**
 * Only a type: the module itself is loaded in the page, from /storage.js.
 */
type Client = typeof import('../common/storage.ts')

const rounds = 15
const filmRounds = 7

/** Runs in the page with its library client. */
function inPage<T, A>(page: Page, work: (client: Client, argument: A) => Promise<T>, argument: A): Promise<T> {
  // The function is sent as its source text, so it can use nothing from this module, and whatever
  // it needs must come in as the argument. The argument travels as JSON; undefined becomes the
  // bare word undefined, which is still a valid argument.
  return page.evaluate(`import('/storage.js').then(client => (${work})(client, ${JSON.stringify(argument)}))`)
}

/** A record with so many videos of 20 MB, or with as many entries without a file. */
const createList = (page: Page, withFiles: boolean) =>
  inPage(
    page,
    async ({ storage }, withFiles) => {
      const createFilm = (index: number) =>
        new File([new Uint8Array(20e6).fill(index)], `${index}.mp4`, { type: 'video/mp4' })
      // Six entries of 20 MB make 120 MB in one record. Without files the record has the same
      // entries and titles.
      const entries = Array.from({ length: 6 }, (_, index) => ({
        title: `Film ${index}`,
        file: withFiles ? createFilm(index) : undefined,
      }))
      // The flag becomes part of the key, so files-true and files-false lie side by side, and
      // renameEntry finds each by the same rule.
      await storage.write(access => access.put('mediaLists', `files-${withFiles}`, { entries }))
    },
    withFiles,
  )

/**
 * Times one change of a title from reading the record to the end of the write. Reading and putting
 * happen inside one write, so the list put back is the one just read.
 */
const renameEntry = (page: Page, withFiles: boolean) =>
  inPage(
    page,
    async ({ storage }, withFiles) => {
      const key = `files-${withFiles}`
      const start = performance.now()
      await storage.write(async access => {
        // The read asks for the record without its files, since a new title has no need of their
        // bytes.
        const list = (await access.get('mediaLists', key, { files: false })) as { entries: { title: string }[] }
        // The start time in the title makes every renaming a real change, also in later rounds.
        list.entries[0]!.title = `Film ${start}`
        access.put('mediaLists', key, list)
      })
      return performance.now() - start
    },
    withFiles,
  )

async function timeRenaming(page: Page): Promise<Measure> {
  const times: number[] = []
  const bareTimes: number[] = []
  await createList(page, true)
  await createList(page, false)
  // Both records exist before the first round and are renamed by turns, so both sides meet the
  // same state of the library.
  for (let round = 0; round < rounds; round += 1) {
    bareTimes.push(await renameEntry(page, false))
    times.push(await renameEntry(page, true))
  }
  const name = 'renaming an entry beside six videos of 20 MB, against the same without files'
  return { name, ms: Math.min(...times), bareMs: Math.min(...bareTimes), limit: 1.5 }
}

/** The console holds the film as the library gave it. */
const holdFilm = (page: Page, bytes: number) =>
  inPage(
    page,
    async ({ storage }, bytes) => {
      const film = new File([new Uint8Array(bytes).fill(7)], 'film.mp4', { type: 'video/mp4' })
      await storage.write(access => access.put('mediaFiles', `film-${bytes}`, film))
      // Reads the film back and keeps it on the window, so the page goes on holding what the
      // library returned and not only the file it made itself.
      Object.assign(window, { [`film-${bytes}`]: await storage.get('mediaFiles', `film-${bytes}`) })
    },
    bytes,
  )

/** In a page that has only begun, until the film's last byte can be read. */
async function fetchFilm(page: Page, bytes: number): Promise<number> {
  // A reload drops everything the page had loaded, so no round can profit from a film fetched in
  // an earlier one.
  await page.reload()
  return inPage(
    page,
    async ({ storage }, bytes) => {
      const start = performance.now()
      const film = (await storage.get('mediaFiles', `film-${bytes}`)) as File
      // Asks for the last byte only. This shows that the end of the film can be read without
      // timing a copy of all its bytes.
      await film.slice(-1).arrayBuffer()
      return performance.now() - start
    },
    bytes,
  )
}

/**
 * One page holds both films while the other fetches them. Only the other is reloaded; reloading
 * the first would drop the films it holds.
 */
async function timeFilm(page: Page, other: Page): Promise<Measure> {
  const [long, short] = [100e6, 100e3]
  await holdFilm(page, long)
  await holdFilm(page, short)
  const times: number[] = []
  const bareTimes: number[] = []
  for (let round = 0; round < filmRounds; round += 1) {
    bareTimes.push(await fetchFilm(other, short))
    times.push(await fetchFilm(other, long))
  }
  const name = 'a film of 100 MB from one window to another, beyond one of 100 kB'
  // The short film costs the same steps with hardly any bytes, so the difference is what the size
  // of the long one adds.
  return { name, ms: median(times) - median(bareTimes), limit: 200 }
}

/**
 * Stores 80 play orders of 60 cues, 4800 in all, in a single write. Each cue carries the title and
 * the 60 reveal counts of its deck again, which makes the records large.
 */
const storePlayOrders = (page: Page) =>
  inPage(
    page,
    async ({ storage }) => {
      const deck = { title: '主日敬拜', pages: 60, revealCounts: Array(60).fill(3), hiddenPages: [7, 21] }
      const createCue = (deckId: string, page: number) => ({
        id: `hanxing-assistant-document-v1:${deckId}:${crypto.randomUUID()}`,
        kind: 'presentation',
        title: `第 ${page} 页 神爱世人，甚至将他的独生子赐给他们`,
        state: { kind: 'presentation', deckId, revision: crypto.randomUUID(), ...deck, page, step: 1 },
        pageKey: crypto.randomUUID(),
        documentGroup: { id: crypto.randomUUID(), name: '讲道' },
      })
      await storage.write(access => {
        for (let order = 0; order < 80; order += 1) {
          const deckId = crypto.randomUUID()
          const liveQueue = Array.from({ length: 60 }, (_, index) => createCue(deckId, index + 1))
          access.put('preferences', `hanxing-assistant-document-v1:${deckId}`, { liveQueue, liveQueueVersion: 1 })
        }
      })
    },
    undefined,
  )

/** Another copy of the client starts as in a new page; the preferences are the last that it asks for. */
async function timePreferences(page: Page): Promise<number> {
  const times: number[] = []
  for (let round = 0; round < rounds; round += 1) {
    // The changing query makes a new address, so the browser runs the module again instead of
    // returning the loaded one. Clearing the timings first leaves only the requests of this import
    // to search. The entry sought ends in /storage, which the script's own address does not.
    const time = await page.evaluate<number>(`(async () => {
      performance.clearResourceTimings()
      await import('/storage.js?' + performance.now())
      return performance.getEntriesByType('resource').findLast(({ name }) => name.endsWith('/storage')).duration
    })()`)
    times.push(time)
  }
  return Math.min(...times)
}

/**
 * The time without play orders has to be taken first, because nothing removes them again once they
 * are stored.
 */
async function timeStart(page: Page, other: Page): Promise<Measure> {
  const bareMs = await timePreferences(other)
  await storePlayOrders(page)
  const name = "the preferences at a page's start with 80 play orders of 60 pages, against none"
  return { name, ms: await timePreferences(other), bareMs, limit: 1.5 }
}

export async function measureFiles(): Promise<Measure[]> {
  const program = await startProgram()
  try {
    const page = await program.console()
    // Opens the projection window, which supplies the second page that the film and the
    // preferences are measured in.
    await page.evaluate(() => window.projectionWindowControl.show())
    const [output] = await program.outputs(1)
    // The measures run one after another in this order. The play orders come last, so they do not
    // weigh on the renaming or the film.
    return [await timeRenaming(page), await timeFilm(page, output!), await timeStart(page, output!)]
  } finally {
    // Runs also when a measure throws, so the program does not stay open.
    await program.close()
  }
}
