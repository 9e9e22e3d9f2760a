import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { deckDetailsKey } from '../../common/deck-records.ts'
import type { SlideMediaItem } from '../../slides/types.ts'
import { makePages, storeDocument, storeFile } from '../../testing/documents.ts'
import type * as Part from '../../testing/presentation-part.ts'
import { openStage, type TestStage } from '../../testing/presentation-stage.ts'

declare const part: typeof Part

const filmFile = resolve(import.meta.dirname, '../../testing/media/film.mp4')

let stage: TestStage

beforeAll(async () => {
  stage = await openStage(library => {
    const media = (blob: Blob): SlideMediaItem => ({ type: 'video', name: 'film', blob })
    const film = storeFile(library, readFileSync(filmFile), 'video/mp4')
    const broken = storeFile(library, Buffer.from('no film'), 'video/mp4')
    storeDocument(library, {
      slides: makePages(3, page => (page === 2 ? { media: media(film), additionalMedia: [media(broken)] } : {})),
    })
    const put = (key: string, value: unknown) => ({ space: 'presentations' as const, key, type: 'put' as const, value })
    library.commit([
      put(deckDetailsKey('deleted'), { deleted: true }),
      put(deckDetailsKey('lost'), { kind: 'presentation', deckId: 'lost', title: 'fax.pdf', page: 1, pages: 1 }),
    ])
  })
})
afterAll(() => stage.close())

const check = (deckId: string, page: number, options = {}) =>
  stage.page.evaluate(
    async ([deckId, page, options]) => {
      const { signal } = new AbortController()
      return part.checkPresentation(deckId, page, signal, options).then(
        () => 'fine',
        (error: Error) => [error.message, error.cause].filter(Boolean).join(', '),
      )
    },
    [deckId, page, options] as const,
  )

test.each([
  ['a page', 'deck', 1, { revision: 'first', checkMedia: true }, 'fine'],
  ['its film', 'deck', 2, { checkMedia: true }, 'fine'],
  ['a film that does not play', 'deck', 2, { checkMedia: true, mediaIndex: 1 }, '本机无法解码这个文件。'],
  ['a film that nobody asks about', 'deck', 2, { mediaIndex: 1 }, 'fine'],
  ['an older revision', 'deck', 1, { revision: 'other' }, '文档版本已更新。, update'],
  ['a page that is gone', 'deck', 4, {}, '该页已移除，请重新选择。'],
  ['a deleted document', 'deleted', 1, {}, '演示文件已不在文件列表中。'],
  ['an unknown document', 'none', 1, {}, '演示文件已不在文件列表中。'],
  ['a PDF that is gone', 'lost', 1, {}, '找不到演示文件。'],
])('%s', async (_, deckId, page, options, expected) => {
  expect(await check(deckId, page, options)).toBe(expected)
})

test('the signal ends a check that waits for the library', async () => {
  const release = stage.hold('presentation-page')
  const reason = await stage.page.evaluate(async () => {
    const limit = new AbortController()
    const checked = part.checkPresentation('deck', 1, limit.signal)
    limit.abort('too late')
    return checked.catch(reason => reason)
  })
  release()
  expect(reason).toBe('too late')
})
