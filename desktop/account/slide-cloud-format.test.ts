/*
 * Checks the rules for slide manifests without a network or a library. The helpers build a small
 * valid manifest and change it in the point that a case is about. One table holds manifests that
 * validateManifest must accept, several of them exactly at a limit, the next those it must refuse,
 * each with its message. The last test compares the portable copy, the attachment references and
 * the fingerprint of one document with and without its local fields.
 */
import { expect, test } from 'vitest'
import { contentHash, portable, references, type SlideCloudManifest, validateManifest } from './slide-cloud-format.ts'

const mebibyte = 1024 * 1024
const slide = { title: '标题', body: '', theme: 'dark', layout: 'title' }
/**
 * A well-formed hash for each number: id(10) is 63 zeros and an 'a'.
 */
const id = (number: number) => number.toString(16).padStart(64, '0')
const picture = (number: number) => ({ $asset: id(number), type: 'image/png' })

/**
 * Changes to the document are merged into the default one, while the second argument replaces
 * whole fields of the manifest, so a document given there would displace the first.
 */
const create = (document: object = {}, more: Partial<SlideCloudManifest> = {}): SlideCloudManifest => ({
  format: 'languang-slide-cloud-v1',
  cloudId: '6c84fb90-12c4-41e1-840d-7b25c5ee775a',
  baseVersion: 0,
  document: { title: '活水的江河', slides: [slide], ...document },
  assets: [],
  ...more,
})

/**
 * Each attachment is both listed and shown in the document, because a manifest in which the two
 * differ is refused.
 */
const withAssets = (...sizes: number[]) =>
  create(
    { media: sizes.map((_, index) => picture(index)) },
    { assets: sizes.map((size, n) => ({ hash: id(n), size })) },
  )

/** The given number of objects, one inside the other. */
const nest = (levels: number): unknown => (levels ? { inner: nest(levels - 1) } : 'text')

/** Its JSON text has the given length. */
function createLong(bytes: number): SlideCloudManifest {
  // Measured with an empty speaker, so the key and its quotes are already counted. Each 'x' then
  // adds one byte: a text of 200 bytes that should have 1000 gets 800 of them.
  const manifest = create({ speaker: '' })
  manifest.document.speaker = 'x'.repeat(bytes - Buffer.byteLength(JSON.stringify(manifest)))
  return manifest
}

// Five attachments of 100 MiB and one of 12 MiB make exactly 512 MiB; the next table adds one byte
// to the last.
test.each([
  ['500 pages', create({ slides: Array(500).fill(slide) })],
  [
    'a name of 80 characters, an empty format and an old source',
    create({ title: 'x'.repeat(80), aspectRatio: '', sourceHash: 'a' }),
  ],
  ['values 40 levels deep', create({ speaker: nest(39) })],
  ['2000 attachments', withAssets(...Array(2000).fill(1))],
  ['512 MiB of attachments', withAssets(...Array(5).fill(100 * mebibyte), 12 * mebibyte)],
  ['a manifest of 8 MiB', createLong(8 * mebibyte)],
])('%s may travel', (_, manifest) => {
  // The result is the sum of the listed sizes, and 0 for a manifest without attachments.
  expect(validateManifest(manifest)).toBe(manifest.assets.reduce((sum, { size }) => sum + size, 0))
})

// The first broken rule decides the message, so a row must break no earlier one. The prototype row
// goes through JSON.parse because that creates a real member named __proto__, where an object
// literal would set the prototype instead.
test.each([
  ['nothing', undefined, '云端文档编号或版本无效。'],
  ['a negative version', create({}, { baseVersion: -1 }), '云端文档编号或版本无效。'],
  ['another kind of id', create({}, { cloudId: '../../me' }), '云端文档编号或版本无效。'],
  ['501 pages', create({ slides: Array(501).fill(slide) }), '云端文档名称或页数无效。'],
  ['a blank name', create({ title: ' \u3000\n' }), '云端文档名称或页数无效。'],
  ['a name of 81 characters', create({ title: 'x'.repeat(81) }), '云端文档名称或页数无效。'],
  ['a revision', create({ revision: 'a' }), '云端文档包含本机运行状态。'],
  ['an empty page', create({ slides: [slide, null] }), '云端页面资料不完整。'],
  ['a page without body', create({ slides: [{ ...slide, body: undefined }] }), '云端页面资料不完整。'],
  ['an unknown format', create({ aspectRatio: '21:9' }), '文档比例无效。'],
  ['a text 41 levels deep', create({ speaker: nest(40) }), '文档内容过于复杂。'],
  ['250,000 values', create({ speaker: Array(250_000).fill(0) }), '文档内容过于复杂。'],
  ['a reference with its size', create({ logo: { ...picture(1), size: 1 } }), '文档附件引用无效。'],
  ['a hash in capitals', create({ logo: { $asset: 'A'.repeat(64) } }), '文档附件引用无效。'],
  ['a prototype', create({ slides: [{ ...slide, look: JSON.parse('{"__proto__":{}}') }] }), '文档包含无效字段。'],
  ['2001 attachments', withAssets(...Array(2001).fill(1)), '文档附件清单无效。'],
  ['an empty attachment', withAssets(0), '文档附件大小或指纹无效。'],
  ['an attachment over 110 MiB', withAssets(110 * mebibyte + 1), '文档附件大小或指纹无效。'],
  ['a hash listed twice', create({}, { assets: Array(2).fill({ hash: id(1), size: 1 }) }), '文档附件大小或指纹无效。'],
  [
    'an attachment that no page shows',
    create({}, { assets: [{ hash: id(1), size: 1 }] }),
    '文档超过 512 MB 或缺少附件。',
  ],
  ['a missing attachment', create({ logo: picture(1) }), '文档超过 512 MB 或缺少附件。'],
  [
    'a byte over 512 MiB',
    withAssets(...Array(5).fill(100 * mebibyte), 12 * mebibyte + 1),
    '文档超过 512 MB 或缺少附件。',
  ],
  ['a byte over 8 MiB of text', createLong(8 * mebibyte + 1), '文档清单过大。'],
])('%s stays here', (_, manifest, message) => {
  expect(() => validateManifest(manifest)).toThrow(new Error(message))
})

test('the fingerprint is that of the content alone, and the copy never touches the record', () => {
  // Picture 2 stands here twice and before picture 1, so the references below show that each hash
  // comes once, in the order of its first appearance.
  const content = create({ logo: picture(2), again: [picture(1), picture(2)] }).document
  const local = { deckId: 'a', revision: 'b', sourceHash: 'c', liveQueue: [{ id: 1 }], liveQueueVersion: 3 }
  // The fingerprint is taken from JSON text, in which the order of members counts. Without the
  // local fields the rest stands in the same order as in content.
  const document = { ...local, ...content }
  expect(portable(document)).toEqual(content)
  // The spread above shares logo with content, so only a deep copy gives another object.
  expect(portable(document).logo).not.toBe(content.logo)
  expect([...references(document)]).toEqual([id(2), id(1)])
  expect(contentHash(document)).toBe(contentHash(content))
  // A field that isn't one of the five local ones changes the fingerprint, even with an empty
  // object as its value.
  expect(contentHash({ ...content, importSource: {} })).not.toBe(contentHash(content))
})
