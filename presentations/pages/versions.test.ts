/*
 * Checks how a page of a former version is found again in the newest one. The stage's library
 * holds both versions: the former is stored first and then kept under its snapshot key beside the
 * second. Each row of the table changes a few fields of the former state and has `findNewestPage`
 * look it up inside the browser page. Lookups there are cached, so the last test takes another
 * document.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { deckSnapshotKey } from '../../common/deck-records.ts'
import type { PresentationFrame } from '../../common/frames/presentation.ts'
import { makePages, storeDocument } from '../../testing/documents.ts'
import type * as Part from '../../testing/presentation-part.ts'
import { openStage, type TestStage } from '../../testing/presentation-stage.ts'

declare const part: typeof Part

let stage: TestStage
let former: PresentationFrame

/** A page was put before the others, the first one was removed, the third one got a line and the fourth was hidden. */
beforeAll(async () => {
  // With a count of 2 the slice takes 3 characters: two lines and the break between them.
  const lines = (count: number) => ({ reveal: true, body: '一\n二\n三\n四'.slice(0, 2 * count - 1) })
  stage = await openStage(library => {
    former = storeDocument(library, {
      slides: makePages(4, page => (page === 3 ? lines(2) : {})),
    })
    // Read before the second version takes this key, or the former pages could not be learned any
    // more.
    const value = library.get('presentations', 'deck')
    const [added] = makePages(1, () => ({ flowPageId: 'added' }))
    // The added page fills the place of the removed one, so pages 2 to 4 keep their numbers.
    const [, second, third, fourth] = makePages(4, page => (page === 3 ? lines(3) : { hiddenInShow: page === 4 }))
    storeDocument(library, { revision: 'second', slides: [added!, second!, third!, fourth!] })
    library.commit([{ space: 'presentations', key: deckSnapshotKey('deck'), type: 'put', value }])
  })
})
afterAll(() => stage.close())

// In the custom show page 1 is gone, so [2, 1, 3] becomes [2, 3] and page 3 goes from position 2
// to 1.
test.each([
  ['a page that was moved', { page: 2 }, undefined, { page: 2, step: 1 }],
  ['the last line of a page', { page: 3, step: 2 }, undefined, { page: 3, step: 3 }],
  ['a page of a version that is gone, by its key', { page: 1, revision: 'gone' }, 'page-3', { page: 3, step: 1 }],
  ['the same without a key', { page: 3, revision: 'gone' }, undefined, undefined],
  ['a page that was removed', { page: 1 }, undefined, undefined],
  ['a page that was hidden', { page: 4 }, undefined, undefined],
  [
    'a page of a custom show',
    { page: 3, showId: 'show', showPages: [2, 1, 3], showPosition: 2 },
    undefined,
    { page: 3, showId: 'show', showPages: [2, 3], showPosition: 1 },
  ],
  ['a page of the newest version', { page: 2, revision: 'second' }, undefined, undefined],
])('%s', async (_, place, key, expected) => {
  const found = await stage.page.evaluate(([page, key]) => part.findNewestPage(page, key), [
    { ...former, ...place },
    key,
  ] as const)
  if (expected) expect(found?.state).toMatchObject({ revision: 'second', ...expected })
  else expect(found).toBeUndefined()
})

// The key is given because the former version isn't stored for this document. One request fails;
// the second lookup asks again because a failed read is dropped from the cache.
test('a document that could not be read once is read again', async () => {
  storeDocument(stage.library, { deckId: 'other', revision: 'second', slides: makePages(1) })
  const find = () => stage.page.evaluate(page => part.findNewestPage(page, 'page-1'), { ...former, deckId: 'other' })
  await stage.page.route('**/storage', route => route.abort(), { times: 1 })
  await expect(find()).rejects.toThrow()
  expect(await find()).toMatchObject({ state: { revision: 'second', page: 1 } })
})
