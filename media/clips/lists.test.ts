/*
 * Lists five files one after another in a browser page, then reads the library that answered the
 * page's requests to compare its entries with its stored files. The calls share that library, so
 * their order counts: later answers depend on the entry that the first call left there.
 */
import { afterAll, expect, test } from 'vitest'
import { openPart } from '../../testing/browser.ts'
import { createTestLibrary } from '../../testing/library.ts'
import type { MediaList } from '../records.ts'
import type * as lists from './lists.ts'

declare const part: typeof lists

const { library, remove } = createTestLibrary()
afterAll(remove)

test('a content stands in its list once, whoever lists it, and each id that plays it has its file', async () => {
  const { page, errors, close } = await openPart('media/clips/lists.ts', {
    handle: request => library.handle(request),
  })
  const ids = await page.evaluate(async () => {
    const film = new File(['film'], '见证.mp4', { type: 'video/mp4' })
    const list = (media: lists.NewMedia) => part.listMedia('video', media)
    const cue = await list({ id: 'cue', title: '见证', file: film })
    const picked = await list({ title: film.name, file: film })
    // A reference brings its hash along, so nothing is hashed; 'later' gets a stored file but no
    // entry of its own.
    const later = await list({ id: 'later', title: '见证', file: cue!.file })
    // With no file given and none stored under the id there is no hash, so nothing is written.
    const missing = await list({ id: 'missing', title: '没有' })
    const other = await list({ id: 'other', title: '见证', file: new File(['another film'], '见证.mp4') })
    return [cue, picked, later, missing, other].map(listed => listed?.item.id)
  })
  expect(ids).toEqual(['cue', 'cue', 'cue', undefined, 'other'])
  const { items } = library.get('mediaLists', 'default-video') as MediaList
  expect(items).toMatchObject([
    { id: 'cue', title: '见证', contentHash: expect.stringMatching(/^[\da-f]{64}$/) },
    { id: 'other', title: '见证（2）' },
  ])
  expect(library.execute({ action: 'keys', space: 'mediaFiles' })).toEqual(['cue', 'later', 'other'])
  // A cue whose film was removed and imported anew still plays.
  const isListed = (id: string) => page.evaluate(id => part.isListed('video', id), id)
  // 'later' is no entry's id; only the hash of its stored file leads to 'cue'.
  expect(await Promise.all(['cue', 'later', 'missing'].map(isListed))).toEqual([true, true, false])
  expect(errors).toEqual([])
  await close()
})
