// What the playback assistant adds to a push, and what files cost its lists.
import { randomBytes } from 'node:crypto'
import type { CDPSession, Page } from 'playwright-core'
import type { DeckDetails } from '../common/frames/presentation.ts'
import type { ScriptureFrame } from '../common/frames/scripture.ts'
import type { LibraryHandle } from '../common/storage-types.ts'
import { type ConsoleParts, openExposed } from '../testing/console-parts.ts'
import { makePages, storeDocument, storeFile, storeInProgram } from '../testing/documents.ts'
import { mediaCue, passageCue, storeFlow } from '../testing/flows.ts'
import { startProgram } from '../testing/program.ts'
import { click, type Measure, median, openHall, timePress } from './measure.ts'

/**
 * Exists in the page, not in the process of the bench: use it only inside functions that the page
 * runs.
 */
declare const parts: ConsoleParts

const rounds = 20
const cues = 300
const filmBytes = 20e6
const films = 6
const documents = 9
const pages = 300
/**
 * 200 MB over 300 pages makes about 667 kB for a picture.
 */
const pictureBytes = 200e6 / pages

/**
 * The page is free when no delivery is pending and the next button can be pressed. Without this
 * wait a press could meet a disabled button, or its time could include the rest of the former
 * push.
 */
const isFree = (page: Page) =>
  page.waitForFunction(
    () => !parts.outputState.pendingDelivery && !document.querySelector<HTMLButtonElement>('#assistant-next')!.disabled,
  )

/**
 * Each round times both ways of sending in turn on the same page, so a slow spell of the machine
 * touches both. With 20 rounds, 300 cues are enough for every press to find a next one.
 */
export async function measureSteps(): Promise<Measure[]> {
  const { program, page } = await openHall(library => {
    storeFlow(
      library,
      Array.from({ length: cues }, (_, index) =>
        passageCue(`cue-${index}`, index + 1, '神爱世人，甚至将他的独生子赐给他们。'),
      ),
    )
  })
  try {
    const times: number[] = []
    const pushTimes: number[] = []
    await page.click('#mode-bible')
    for (let round = 0; round < rounds; round++) {
      await isFree(page)
      times.push(await timePress(page, click('#assistant-next')))
      await isFree(page)
      // Puts the passage that was just sent into the preview and draws it at once, so that the
      // push button sends the same content as the step it is compared with.
      await page.evaluate(() => {
        const { groups = [], ranges = [] } = parts.outputState.sent as ScriptureFrame
        Object.assign(parts.panelState.preview, { groups, ranges })
        parts.drawNow()
      })
      pushTimes.push(await timePress(page, click('#push')))
    }
    const name = `the next of ${cues} passages until three screens have answered, against the push button`
    return [{ name, ms: median(times), bareMs: median(pushTimes), limit: 1.3 }]
  } finally {
    // The program is closed even when a press fails, so the measures after it don't share the
    // machine with it.
    await program.close()
  }
}

/** A program with the records, for the work on its lists. */
async function withLibrary<T>(store: (library: LibraryHandle) => void, work: (page: Page) => Promise<T>): Promise<T> {
  const program = await startProgram({ exposed: true, prepare: folders => storeInProgram(folders, store) })
  try {
    const page = await openExposed(program)
    await page.evaluate(() => parts.consoleState.liveAssistant!.ready)
    // The `await` matters: without it `finally` would close the program while the work still runs
    // in its page.
    return await work(page)
  } finally {
    await program.close()
  }
}

/**
 * Both runs use six cues with the same titles and differ only in the stored files. Random bytes
 * give each film a content of its own. Every round makes the list one page longer, in the same way
 * for both runs.
 */
async function timeChanges(withFiles: boolean): Promise<number> {
  const store = (library: LibraryHandle) => {
    const list = Array.from({ length: films }, (_, index) => {
      const file = withFiles ? storeFile(library, randomBytes(filmBytes), 'video/mp4', 'film.mp4') : undefined
      return mediaCue(`film-${index}`, 'video', 'Film', undefined, { file } as object)
    })
    storeFlow(library, list)
  }
  const times = await withLibrary(store, page =>
    page.evaluate(async rounds => {
      const times: number[] = []
      for (let round = 0; round < rounds; round++) {
        const start = performance.now()
        await parts.consoleState.liveAssistant!.add({
          kind: 'quick-page',
          title: 'Page',
          state: { title: '', text: '' },
        })
        times.push(performance.now() - start)
      }
      return times
    }, rounds),
  )
  return median(times)
}

async function readHeapMb(session: CDPSession): Promise<number> {
  // Garbage is collected first, so the figure holds only what the page still refers to.
  await session.send('HeapProfiler.collectGarbage')
  return (await session.send('Runtime.getHeapUsage')).usedSize / 1e6
}

/** Each document is opened for the first time. They share their pictures. */
async function measureDocuments(): Promise<Measure[]> {
  // Filled by `store` while the program is being prepared, thus before the work below goes through
  // it.
  const decks: DeckDetails[] = []
  const store = (library: LibraryHandle) => {
    // Stored once and used by all nine documents: the disk holds 200 MB of pictures, not 1.8 GB.
    // Page numbers begin at 1, hence the `- 1` for the index.
    const pictures = Array.from({ length: pages }, () => storeFile(library, randomBytes(pictureBytes), 'image/jpeg'))
    for (let index = 0; index < documents; index++) {
      const slides = makePages(pages, number => ({ backgroundImage: pictures[number - 1] }))
      decks.push(storeDocument(library, { deckId: `deck-${index}`, slides }))
    }
  }
  return withLibrary(store, async page => {
    const session = await page.context().newCDPSession(page)
    const before = await readHeapMb(session)
    const times: number[] = []
    const bareTimes: number[] = []
    for (const deck of decks) {
      const [time, bareTime] = await page.evaluate(async deck => {
        // The import is built from a string, so that the page resolves the path at its own server
        // and no tool of the bench tries to.
        const { storage }: typeof import('../common/storage.ts') = await new Function("return import('/storage.js')")()
        const assistant = parts.consoleState.liveAssistant!
        // The id of the first item tells which document is listed. From `deck-0` to `deck-8` no id
        // is contained in another, so the former list can't pass for the new one.
        const isListed = () => assistant.items()[0]?.id.includes(deck.deckId)
        const bareStart = performance.now()
        // Reads the record alone first, without its files, to learn the time that is later taken
        // off.
        await storage.get('presentations', deck.deckId, { files: false })
        const start = performance.now()
        assistant.context(deck)
        while (!isListed()) await new Promise(resolve => setTimeout(resolve))
        return [performance.now() - start, start - bareStart] as const
      }, deck)
      times.push(time)
      bareTimes.push(bareTime)
    }
    // Taken after all nine documents were opened, so it is the growth of the page over the whole
    // run, not for one document.
    const mb = (await readHeapMb(session)) - before
    const name = `a document of ${pages} pages with pictures of 200 MB`
    return [
      { name: `${name} in the list, beyond reading its record`, ms: median(times) - median(bareTimes), limit: 50 },
      { name: `${name}: what the page holds more than before`, mb, limit: 30 },
    ]
  })
}

export async function measureLists(): Promise<Measure[]> {
  const bareMs = await timeChanges(false)
  const name = 'changing a list with six films of 20 MB, against the same list without files'
  // The parts are evaluated one after the other, so only one program runs at a time.
  return [{ name, ms: await timeChanges(true), bareMs, limit: 1.5 }, ...(await measureDocuments())]
}
