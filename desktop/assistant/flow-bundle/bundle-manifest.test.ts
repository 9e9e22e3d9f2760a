/*
 * Holds validateManifest to its limits from both sides, and assetReferences to its order. The
 * helpers build parts that fit together: `create` gives a small manifest that passes, and a row
 * replaces just the lists it is about. The first table expects the summed size of the attachments,
 * the second the message of a broken rule. Validation stops at the first fault, so a row has to
 * leave everything checked before its own rule intact, or it would see another message.
 */
import { expect, test } from 'vitest'
import { assetReferences, type BundleManifest, validateManifest } from './bundle-manifest.ts'

const mebibyte = 1024 * 1024
/**
 * Sixty-four hexadecimal digits, the length of a SHA-256 in hex: id(1) is sixty-three zeros and a
 * 1.
 */
const id = (number: number) => number.toString(16).padStart(64, '0')
const file = (number: number) => ({ $asset: id(number), type: 'video/mp4' })
const slide = { title: '页', body: '', theme: 'dark', layout: 'title' }
const slides = (count: number) => Array(count).fill(slide)

/**
 * `pages` is both what the details claim and the number of slides. A row that gives its own
 * document has to keep the two equal, unless that is the rule it breaks. `as never` lets
 * incomplete parts stand in typed lists.
 */
const deck = (pages = 2, document: object = { title: '讲道', slides: slides(pages) }) =>
  ({ key: 'deck:1', details: { title: '讲道', pages }, document }) as never
/**
 * The number ties the key to the attachment: film(2) is `film-2` and refers to id(2), so `assets`
 * needs an entry for it.
 */
const film = (number = 1) => ({ key: `film-${number}`, title: '短片', asset: file(number), kind: 'video' }) as const
const cue = (fields: object) => ({ title: '项目', temporary: false, ...fields }) as never
const filmCue = cue({ kind: 'video', mediaId: 'film-1' })
const countdown = (task: object) =>
  cue({ kind: 'countdown', task: { title: '会前', timing: 'duration', seconds: 60, ...task } })
/**
 * The 60 seconds of `countdown` stay in the task, but with the timing `clock` only the time of day
 * is checked.
 */
const clock = (clock: string) => countdown({ timing: 'clock', clock })

/**
 * `more` replaces whole lists and merges nothing. Media that refer to other files therefore need
 * their own `assets`, as `films` gives them.
 */
const create = (more: Partial<Record<keyof BundleManifest, unknown>> = {}): BundleManifest =>
  ({
    format: 'languang-flow-v1',
    title: '主日',
    cues: [filmCue],
    decks: [deck()],
    media: [film()],
    assets: [{ hash: id(1), size: 5 }],
    ...more,
  }) as BundleManifest

/** So many lists, one inside the other, with a number in the innermost. */
const nest = (levels: number): unknown => (levels ? [nest(levels - 1)] : 1)
/**
 * Counts from 1, so `film-1` is among them and the cue that `create` puts in still finds its film.
 */
const films = (count: number, size: number) => ({
  media: Array.from({ length: count }, (_, index) => film(index + 1)),
  assets: Array.from({ length: count }, (_, index) => ({ hash: id(index + 1), size })),
})

// The rows stand on the limits. 32 files of 64 MiB make exactly 2048 MiB. In nest(76) the
// outermost list is at depth 3 and the number at 79, the last level allowed.
test.each([
  ['1500 cues', create({ cues: Array(1500).fill(filmCue) })],
  ['500 pages', create({ decks: [deck(500)] })],
  [
    'a document kept as PDF',
    create({ decks: [deck(9, file(1))], cues: [cue({ kind: 'presentation', deck: 'deck:1', page: 9 })] }),
  ],
  [
    'an announcement with a long first line',
    create({ decks: [deck(1, { title: '报'.repeat(120), slides: slides(1) })] }),
  ],
  ['a document that has nothing but its pages', create({ decks: [deck(2, { slides: [{}, { body: '正文' }] })] })],
  ['the times of a day', create({ cues: [clock('07:30'), clock('23:59')] })],
  // The cue stands at depth 2.
  ['values 79 levels deep', create({ cues: [filmCue, cue({ kind: 'video', mediaId: 'film-1', extra: nest(76) })] })],
  ['2 GiB of attachments', create(films(32, 64 * mebibyte))],
])('%s may travel', (_, manifest) => {
  // The sum matters beyond the check: readManifest compares it with the real length of the file.
  expect(validateManifest(manifest)).toBe(manifest.assets.reduce((sum, { size }) => sum + size, 0))
})

const listFault = '整场备播包的清单无效。'
const deckFault = '备播包文档资料不完整。'
const assetFault = '备播包文件大小或指纹无效。'
const completeFault = '备播包超出大小限制或缺少附带文件。'
const taskFault = '备播包的倒计时或附带素材不完整。'

// Most rows go one step past a limit: nest(77) puts its number at depth 80, and 20 files of 103
// MiB make 2060 MiB although each is small enough by itself. The `__proto__` row needs JSON.parse,
// which makes it an own member; in an object literal it would set the prototype and leave nothing
// to find.
test.each([
  ['nothing', null, listFault],
  ['another format', create({ format: 'languang-flow-v2' }), listFault],
  ['a blank title', create({ title: ' \u3000' }), listFault],
  ['no cue', create({ cues: [] }), listFault],
  ['1501 cues', create({ cues: Array(1501).fill(filmCue) }), listFault],
  ['501 pages', create({ decks: [deck(501)] }), deckFault],
  ['a document without a name', create({ decks: [deck(1, { title: ' ', slides: slides(1) })] }), deckFault],
  ['a page too few', create({ decks: [deck(2, { title: '讲道', slides: slides(1) })] }), deckFault],
  ['a page that is nothing', create({ decks: [deck(1, { title: '讲道', slides: [null] })] }), deckFault],
  ['a page with an object as its title', create({ decks: [deck(1, { slides: [{ title: {} }] })] }), deckFault],
  ['a broken group', create({ decks: [deck(1, { title: '讲道', slides: [slide], groups: {} })] }), deckFault],
  ['the same document twice', create({ decks: [deck(), deck()] }), deckFault],
  ['a file of another kind', create({ media: [{ ...film(), kind: 'font' }] }), '备播包媒体资料无效。'],
  ['a song', create({ cues: [cue({ kind: 'hymn' })] }), '备播包包含此版本不能使用的流程项。'],
  ['a kind that every object has', create({ cues: [cue({ kind: 'toString' })] }), '备播包包含此版本不能使用的流程项。'],
  [
    'a group of a missing document',
    create({ cues: [cue({ kind: 'video', mediaId: 'film-1', flowDocument: { id: 'g', title: 'g', deck: 'x' } })] }),
    '备播包的文档分组无效。',
  ],
  [
    'a page past the end',
    create({ cues: [cue({ kind: 'presentation', deck: 'deck:1', page: 3 })] }),
    '备播包缺少流程中的文档页。',
  ],
  ['a film as a sound', create({ cues: [cue({ kind: 'audio', mediaId: 'film-1' })] }), '备播包缺少流程中的音视频。'],
  [
    'a film as a picture',
    create({ cues: [cue({ kind: 'quick-page', state: { kind: 'quick-page', imageId: 'film-1' } })] }),
    '备播包缺少临时页图片。',
  ],
  ['a countdown with an object as its text', create({ cues: [countdown({ text: {} })] }), taskFault],
  ['24:00', create({ cues: [clock('24:00')] }), taskFault],
  ['7:30', create({ cues: [clock('7:30')] }), taskFault],
  ['no seconds', create({ cues: [countdown({ seconds: 0 })] }), taskFault],
  ['a background without its file', create({ cues: [countdown({ background: 'file' })] }), taskFault],
  [
    'values 80 levels deep',
    create({ cues: [cue({ kind: 'video', mediaId: 'film-1', extra: nest(77) })] }),
    '备播包资料层级过深。',
  ],
  [
    'a reference that says more',
    create({ media: [{ ...film(), asset: { ...file(1), size: 5 } }] }),
    '备播包的文件引用无效。',
  ],
  [
    'a field that changes objects',
    create({ cues: [JSON.parse('{"title":"a","kind":"video","mediaId":"film-1","__proto__":{}}')] }),
    '备播包包含无效字段。',
  ],
  ['the same attachment twice', create({ assets: Array(2).fill({ hash: id(1), size: 5 }) }), assetFault],
  ['an empty attachment', create({ assets: [{ hash: id(1), size: 0 }] }), assetFault],
  ['an attachment too large', create({ assets: [{ hash: id(1), size: 110 * mebibyte + 1 }] }), assetFault],
  ['a missing attachment', create({ assets: [] }), completeFault],
  ['an attachment of nobody', create({ assets: films(2, 5).assets }), completeFault],
  ['more than 2 GiB', create(films(20, 103 * mebibyte)), completeFault],
])('%s is refused', (_, manifest, message) => {
  // Given a string, toThrow accepts any message that contains it.
  expect(() => validateManifest(manifest)).toThrow(message)
})

test('attachments are found in the order in which they stand', () => {
  // The reference in `b` comes first although its number is higher, and its repetition in `d` adds
  // nothing. Inspection lists the attachments in this order, and writeBundle lays down their bytes
  // in the order of that list.
  expect([...assetReferences({ b: [file(3)], a: { c: file(1) }, d: file(3) })]).toEqual([id(3), id(1)])
})
