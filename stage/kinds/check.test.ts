/*
 * Runs the readiness check of cue items in a browser page and compares the message and cause of a
 * refusal, or the lack of both. Stored files come from a temporary library, while score requests
 * meet a handler that has one page at hand and offers the others only as downloads. Results are
 * turned into plain objects or words inside the page before they come back to the test.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { AssetReference } from '../../common/storage-types.ts'
import { openPart, type PartPage } from '../../testing/browser.ts'
import { storeFile } from '../../testing/documents.ts'
import { createTestLibrary } from '../../testing/library.ts'
import type * as kinds from './index.ts'

/**
 * Exists only in the browser page, so it may be used solely inside evaluate.
 */
declare const part: typeof kinds

/** A picture of one pixel; only this page of the hymnal lies on the machine. */
const pixel = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

const { library, remove } = createTestLibrary()
let opened: PartPage

beforeAll(async () => {
  opened = await openPart('stage/kinds/index.ts', {
    handle(request) {
      const { url } = request
      if (url.includes('/storage')) return library.handle(request)
      if (!url.includes('/local-hymns/')) return undefined
      // 1.png is answered either way. 2.png gets 428 as long as the request is limited to this
      // machine, and the picture once downloads are allowed.
      if (url.includes('1.png') || !url.includes('local=1')) return new Response(pixel)
      return new Response(null, { status: 428 })
    },
  })
})
afterAll(async () => {
  // The page goes first, since its requests are served from the library that is then removed.
  await opened.close()
  remove()
})

const score = (...files: string[]) => files.map(localScore => ({ localScore, scoreBook: 'book' }))
const hymn = (format: string, sections: unknown[]) => ({ kind: 'hymn', title: 'Song', state: { format, sections } })

// A case without a failure must pass. The kind toString is a name that plain objects inherit, so a
// careless lookup would find a function for it.
test.each([
  { name: 'lyrics with words', item: hymn('lyrics', [{ lines: [' '] }, { lines: ['Holy'] }]) },
  {
    name: 'lyrics of blank lines',
    item: hymn('lyrics', [{ lines: [' ', ''] }]),
    failure: '指定的歌词或谱式已不可用。',
  },
  { name: 'a score without pages', item: hymn('staff', []), failure: '指定的歌词或谱式已不可用。' },
  { name: 'a score on this machine', item: hymn('staff', score('1.png', '1.png')) },
  {
    name: 'a score whose second page is elsewhere',
    item: hymn('staff', score('1.png', '2.png')),
    failure: '歌谱需要联网下载。',
    cause: 'download-score',
  },
  { name: 'the same with downloads allowed', item: hymn('staff', score('1.png', '2.png')), download: true },
  { name: 'a quick page without a picture', item: { kind: 'quick-page', state: {} } },
  {
    name: 'a quick page whose picture is gone',
    item: { kind: 'quick-page', state: { imageId: 'x' } },
    failure: '临时页的图片无法读取。',
  },
  {
    name: 'a countdown without its wallpaper',
    item: { kind: 'countdown', task: { background: 'file' } },
    failure: '找不到本机素材。',
  },
  { name: 'an unknown kind', item: { kind: 'toString' }, failure: '没有匹配内容。' },
])('$name', async ({ item, download, failure, cause }) => {
  const result = await opened.page.evaluate(
    ({ item, download }) =>
      part.checkReadinessItem(item as never, new AbortController().signal, { download }).then(
        () => ({}),
        ({ message, cause }: Error) => ({ failure: message, cause }),
      ),
    { item, download },
  )
  // Undefined fields count as absent here, so the empty object of a passed check equals a case
  // that names no failure.
  expect(result).toEqual({ failure, cause })
})

test('a picture of the cue’s own stands in for one that the library has lost', async () => {
  const check = (bytes: Uint8Array) =>
    opened.page.evaluate(
      file => {
        // The library has no picture x, so the outcome rests on the file given with the cue.
        const state = { title: '', text: '', imageId: 'x' }
        const { signal } = new AbortController()
        return part.checkReadinessItem({ kind: 'quick-page', title: '', state, file }, signal).then(
          () => 'readable',
          () => 'refused',
        )
      },
      storeFile(library, bytes, 'image/png') as unknown as AssetReference,
    )
  expect(await check(pixel)).toBe('readable')
  // Stored under the type of a picture, these bytes are refused all the same: being present isn't
  // enough, they must be readable.
  expect(await check(Buffer.from('no picture'))).toBe('refused')
})
