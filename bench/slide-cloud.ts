// What copies of documents on their way to the cloud cost the rest: a setting that a page saves meanwhile.
import { randomBytes } from 'node:crypto'
import { finished } from 'node:stream/promises'
import type { Page } from 'playwright-core'
import type { SlideCloudLink } from '../common/account-records.ts'
import type { LibraryHandle } from '../common/storage-types.ts'
import type { Routes } from '../testing/account-service/exchange.ts'
import { makePages, storeDocument, storeFile } from '../testing/documents.ts'
import { type Measure, median, openSignedIn } from './measure.ts'

/**
 * Fills a library with one document of large films and many small linked ones, opens a signed-in
 * page on it, and has the page save a preference again and again while the host works. Each round
 * notes the longest wait at rest, during an upload and during a listing. The median at rest is
 * taken off the other two, so a result may be close to zero or even negative.
 */
const rounds = 5
const attachments = 4
const attachmentMib = 100
const linkedDocuments = 60
const pagesOfEach = 100
const waitLimitMs = 100

/**
 * Pads to twelve digits, so 7 ends in 000000000007. Number 0 is the document with the films and
 * also the id that the service answers with; the linked documents therefore count from 1.
 */
const deckIdOf = (number: number) => `00000000-0000-4000-8000-${`${number}`.padStart(12, '0')}`

/** The service takes everything again in each round, and keeps nothing of it. */
const routes: Routes = {
  'POST slide-cloud/prepare': ({ body }) =>
    Response.json({ id: deckIdOf(0), missing: (body.parts as string[][]).flat() }),
  async 'PUT slide-cloud/:/:'({ upload }) {
    // Reads the body to its end and drops it. An earlier answer could end the upload before all
    // its bytes were sent.
    await finished(upload.resume())
    return Response.json({})
  },
  'POST slide-cloud/finish': () => Response.json({ id: deckIdOf(0), version: 1, updated: 0 }),
}

function storeFilms(library: LibraryHandle): void {
  // Each call draws 100 MiB of new random bytes, so no two films share their content.
  const film = () => storeFile(library, randomBytes(attachmentMib * 2 ** 20), 'video/mp4')
  storeDocument(library, { deckId: deckIdOf(0), slides: makePages(attachments, () => ({ media: film() }) as object) })
}

function storeLinked(library: LibraryHandle): void {
  const link: SlideCloudLink = { cloudId: deckIdOf(0), version: 1, fingerprint: '' }
  for (let number = 1; number <= linkedDocuments; number += 1) {
    const deckId = deckIdOf(number)
    const text = '神爱世人，甚至将他的独生子赐给他们。'.repeat(20)
    storeDocument(library, { deckId, slides: makePages(pagesOfEach, () => ({ body: text })) })
    library.commit([{ space: 'slideCloudLinks', key: `1:${deckId}`, type: 'put', value: link }])
  }
}

/** The longest wait of a saved preference, one after another, while the host does what it is asked. */
const longestWait = (page: Page, action?: 'upload' | 'list'): Promise<number> =>
  page.evaluate(
    async ({ action, deckId }) => {
      const quietMs = 2000
      let isDone = false
      const work = action
        ? window.slideCloudControl.call(action, { deckId }).then(answer => {
            // A refused action has to fail the measure; otherwise the short wait beside it would
            // pass for a result.
            if (!answer.ok) throw new Error(answer.message)
          })
        : new Promise(done => setTimeout(done, quietMs))
      // The flag is set after a failure too, or the loop below would never end. The error itself
      // surfaces at the `await` after the loop.
      const ended = work.finally(() => {
        isDone = true
      })
      let longest = 0
      while (!isDone) {
        const start = performance.now()
        // The start time doubles as the value, so each save brings a new one.
        window.localPreferences.save('hanxing-bench', String(start))
        longest = Math.max(longest, performance.now() - start)
        // Gives the thread back between saves; without a pause the host's answer could not be
        // handled and the flag would stay unset.
        await new Promise(next => setTimeout(next, 5))
      }
      await ended
      return longest
    },
    { action, deckId: deckIdOf(0) },
  )

export async function measureDocumentCopies(): Promise<Measure[]> {
  const store = (library: LibraryHandle) => {
    storeFilms(library)
    storeLinked(library)
  }
  const { page, close } = await openSignedIn(store, { routes })
  try {
    const without: number[] = []
    const uploading: number[] = []
    const listing: number[] = []
    for (let round = 0; round < rounds; round += 1) {
      without.push(await longestWait(page))
      uploading.push(await longestWait(page, 'upload'))
      listing.push(await longestWait(page, 'list'))
    }
    // With medians of 12 ms during uploads and 3 ms at rest, 9 ms is reported.
    const beyond = (waits: number[]) => ({ ms: median(waits) - median(without), limit: waitLimitMs })
    const wait = 'the longest wait of a saved preference'
    return [
      {
        name: `${wait} while ${attachments} attachments of ${attachmentMib} MiB upload, beyond without`,
        ...beyond(uploading),
      },
      { name: `${wait} while ${linkedDocuments} linked documents are compared, beyond without`, ...beyond(listing) },
    ]
  } finally {
    // Also runs when a round throws, so that a failed upload does not leave the page open.
    await close()
  }
}
