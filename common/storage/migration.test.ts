/*
 * Runs `importEntries` against a test library, with `fetch` replaced by its handler, and checks
 * which records arrive, which part names are recorded and which entries are only logged.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { createTestLibrary } from '../../testing/library.ts'
import { type Entry, importEntries } from './migration.ts'

const { library, remove } = createTestLibrary()

afterEach(() => {
  vi.restoreAllMocks()
  remove()
})

test('older data beyond the limits of one request moves in, but for what the library can never take', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const film = new File(['x'], 'film.mp4')
  // Matched by identity, so the upload must pass on this very File as its body.
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (address, options) =>
    options?.body === film
      ? new Response('{}', { status: 413 })
      : library.handle(new Request(new URL(String(address), 'hanxing://app/'), options)),
  )
  const many = Array.from({ length: 50_001 }, (_, index): Entry => ({ space: 'countdowns', key: `${index}`, value: 1 }))
  // The byte limit is 24,117,248: two texts of 13 million need separate requests, and 25 million
  // never fits.
  const texts = [13, 13, 25].map(
    (size, index): Entry => ({ space: 'hymnScores', key: `${index}`, value: 'x'.repeat(size * 1e6) }),
  )
  // An earlier attempt broke off after its first part.
  library.commit([], [], 'legacy:a:1')
  await importEntries('legacy:a', [...many, ...texts, { space: 'mediaFiles', key: 'film', value: film }])

  const keys = (space: string) => library.execute({ action: 'keys', space }) as string[]
  expect([keys('countdowns').length, keys('hymnScores'), keys('mediaFiles')]).toEqual([50_001, ['0', '1'], []])
  // Part 1 is taken, so 50,000 countdowns go as part 2, the last one with score 0 as part 3, and
  // score 1 under the bare name.
  expect(library.execute({ action: 'status' })).toMatchObject({
    migrations: ['legacy:a', 'legacy:a:1', 'legacy:a:2', 'legacy:a:3'],
  })
  expect(log.mock.calls.map(call => call.slice(1))).toEqual([
    ['hymnScores', '2'],
    ['mediaFiles', 'film'],
  ])
})
