/*
 * Runs the package module in a browser page and checks it from outside: documents go out through
 * the export, come back through the import, and archives put together by hand have to be refused
 * with an exact sentence. One page is opened before the tests and shared by them. Bytes cross
 * between Node and the browser as arrays of numbers, because page.evaluate serializes what it
 * passes. Both helpers turn a thrown error into its message, so a test compares a refusal like any
 * other value.
 */
import { createHash } from 'node:crypto'
import { unzipSync, type Zippable, zipSync } from 'fflate'
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import type { PresentationDocument, Slide } from '../slides/types.ts'
import { openPart } from '../testing/browser.ts'
import { makePages } from '../testing/documents.ts'
import type * as Part from './presentation-package.ts'

/**
 * Declared for the callbacks of page.evaluate, which run in the browser. The import above is a
 * type only, so nothing of the module is loaded here.
 */
declare const part: typeof Part

let page: Page

beforeAll(async () => {
  page = (await openPart('presentations/presentation-package.ts')).page
})

const text = (value: string) => new TextEncoder().encode(value)
const hash = (bytes: Uint8Array) => createHash('sha256').update(bytes).digest('hex')
/**
 * Predicts the name of an entry from its content. Other bytes stored under such a name make the
 * reader's comparison fail.
 */
const assetOf = (bytes: Uint8Array) => `assets/${hash(bytes)}.bin`

/** The package's bytes, or the refusal. `files` puts pictures into the first pages, equal numbers equal ones. */
function exportDocument(document: Partial<PresentationDocument>, files: number[] = []): Promise<number[] | string> {
  return page.evaluate(
    async ([given, files]) => {
      // A copy made by the serialization, so the changes below don't reach the object of the test.
      const document = given as PresentationDocument
      // Keyed by size: [500, 600, 500] makes two blobs, and pages 1 and 3 get the same one. Blobs
      // have to be made here, in the browser.
      const pictures = new Map(
        files.map(size => [size, new Blob([new Uint8Array(size).fill(7)], { type: 'image/png' })]),
      )
      // Needs at least as many slides as files; a missing slide throws outside the try and fails
      // the test itself.
      files.forEach((size, index) => {
        document.slides[index]!.image = pictures.get(size)!
      })
      const film = new File(['film'], '见证.mp4', { type: 'video/mp4', lastModified: 1000 })
      if (files.length) document.slides[0]!.media = { type: 'video', name: '见证', blob: film }
      try {
        return [...new Uint8Array(await (await part.exportSlidePackage(document)).arrayBuffer())]
      } catch (error) {
        return (error as Error).message
      }
    },
    [document, files] as const,
  )
}

const importPackage = (bytes: Uint8Array | number[]) =>
  page.evaluate(
    async bytes => {
      const steps: string[] = []
      try {
        const document = await part.importSlidePackage(Uint8Array.from(bytes), { progress: step => steps.push(step) })
        // Page by page, the image before the film. The expected list of files depends on this
        // order.
        const files = document.slides
          .flatMap(slide => [slide.image, slide.media?.blob])
          .filter(file => file instanceof Blob)
        // A plain Blob has neither name nor date, so pictures give undefined for both.
        const described = files.map(async file => {
          const { name, lastModified } = file as File
          return [file.type, file.size, name, lastModified]
        })
        // Whether two places hold one object can only be told in the browser. In the first test
        // these are the pictures of pages 1 and 3; without files it is true as well.
        return { document, steps, files: await Promise.all(described), isShared: files[0] === files.at(-1) }
      } catch (error) {
        return (error as Error).message
      }
    },
    [...bytes],
  )

test('a document comes back with its files, and gives the same bytes every time', async () => {
  const document = { deckId: 'a', revision: 'b', sourceHash: 'c', title: '活水的江河', slides: makePages(3) }
  const bytes = await exportDocument(document, [500, 600, 500])
  expect(await exportDocument({ ...document, revision: 'other' }, [500, 600, 500])).toEqual(bytes)

  const pictures = [500, 600].map(size => new Uint8Array(size).fill(7))
  // Four places, but three assets: the picture of page 3 has the bytes of the first. They are
  // expected in the order of their first use, with the document last.
  const entries = [pictures[0]!, text('film'), pictures[1]!].map(assetOf)
  expect(Object.keys(unzipSync(Uint8Array.from(bytes as number[])))).toEqual([...entries, 'document.json'])

  expect(await importPackage(bytes as number[])).toMatchObject({
    document: { title: '活水的江河', slides: makePages(3).map(({ title }) => ({ title })) },
    steps: ['正在读取文档包…', ...[1, 2, 3].map(count => `正在核对素材 ${count}…`)],
    files: [
      ['image/png', 500, undefined, undefined],
      ['video/mp4', 4, '见证.mp4', 1000],
      ['image/png', 600, undefined, undefined],
      ['image/png', 500, undefined, undefined],
    ],
    isShared: true,
  })
  // toMatchObject lets additional fields pass, so the keys are compared exactly to show that the
  // identity is gone.
  const { document: imported } = (await importPackage(bytes as number[])) as { document: object }
  expect(Object.keys(imported).sort()).toEqual(['slides', 'title'])
})

test('what no computer could read again is not exported', async () => {
  // With the document at depth 0 and importSource at 1, the 40 arrays reach depth 40 and the
  // number inside them 41, one beyond the limit.
  const deep = (depth: number): unknown => (depth ? [deep(depth - 1)] : 1)
  const slides = makePages(1)
  expect(await exportDocument({ title: '长'.repeat(81), slides })).toBe('文档资料无效：请确认名称和页数（1–500 页）。')
  expect(await exportDocument({ title: 'a', slides: makePages(501) })).toBe(
    '文档资料无效：请确认名称和页数（1–500 页）。',
  )
  expect(await exportDocument({ title: 'a', slides, importSource: deep(40) })).toBe(
    '文档内容过于复杂，请拆分为多份后导出。',
  )
  // The reader takes any record with this key for a reference to a file, so content can't have one
  // of its own.
  expect(await exportDocument({ title: 'a', slides, importSource: { $hxAsset: 'x' } })).toBe('文档包含不支持的字段。')
  expect(await exportDocument({ title: 'a', slides }, [101 * 1024 * 1024])).toBe('文档包内单个素材不能超过 100 MB。')
})

test('a package that is damaged, forged or of another kind is refused with its reason', async () => {
  const picture = text('picture')
  const asset = assetOf(picture)
  // `head` comes last to replace format or version, while `more` comes first and can't replace the
  // document.
  const write = (document: unknown, more: Zippable = {}, head: object = {}) =>
    zipSync({
      ...more,
      'document.json': text(JSON.stringify({ format: 'hanxing-slides', version: 1, document, ...head })),
    })
  const withPicture = (image: unknown, more?: Zippable) =>
    write({ title: 'a', slides: [{ ...makePages(1)[0], image } as Slide] }, more)
  // Written as text, because in an object literal `__proto__` sets the prototype and
  // JSON.stringify would leave it out. JSON.parse makes it a key like others.
  const own = '{"title":"a","slides":[{"title":"","body":"","theme":"","layout":"","__proto__":{"image":1}}]}'
  const cases: [Uint8Array, string][] = [
    [text(''), '请选择不超过 512 MB 的岚光投影文档包。'],
    [text('%PDF-1.7'), '无法打开文档包：文件损坏，请重新导出。'],
    [write({}, { 'assets/a.bin': picture }), '无法打开文档包：文档包内部文件无效。'],
    [write({}, { '../evil': picture }), '无法打开文档包：文档包内部文件无效。'],
    [zipSync({ 'document.json': new Uint8Array(9 * 1024 * 1024) }), '无法打开文档包：文档包解压后过大。'],
    [zipSync({ [asset]: picture }), '不是岚光投影文档包，请选择 .hxslides 文件。'],
    [zipSync({ 'document.json': text('{') }), '文档包的页面资料损坏，请重新导出。'],
    [write({}, {}, { format: 'other' }), '不是岚光投影文档包。'],
    [write({}, {}, { version: 2 }), '此文档包版本暂不支持，请升级软件后再导入。'],
    [withPicture({ $hxAsset: asset, type: 'image/png' }), '文档包缺少素材，请重新导出。'],
    [withPicture({ $hxAsset: asset, type: 'x'.repeat(201) }, { [asset]: picture }), '文档包素材说明无效。'],
    [
      withPicture({ $hxAsset: asset, type: 'image/png' }, { [asset]: text('forged') }),
      '文档包素材校验失败，请重新复制或导出。',
    ],
    [
      zipSync({ 'document.json': text(`{"format":"hanxing-slides","version":1,"document":${own}}`) }),
      '文档包包含不支持的字段。',
    ],
    [write({ title: 'a', slides: [] }), '文档资料无效：请确认名称和页数（1–500 页）。'],
    [withPicture('no picture'), '第 1 页资料不完整，请重新导出文档包。'],
  ]
  // A package that is accepted by mistake fails here too, since an object is never equal to the
  // sentence.
  for (const [bytes, reason] of cases) expect(await importPackage(bytes)).toBe(reason)
})
