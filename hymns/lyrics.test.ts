/*
 * Checks the lyric model from stored records to screens: cleaning a style, recognising credits and
 * language pairs, labelling sections, cutting them into pages, and finding a page or a name again
 * after the words were corrected. The tests pass plain records to the functions, most of them as
 * tables of input and expected result. Labels are expected in Chinese, so the test that switches
 * the language has to switch it back.
 */
import { expect, onTestFinished, test } from 'vitest'
import type { LyricStyle } from '../common/frames/hymn.ts'
import { speak } from '../testing/language.ts'
import {
  alternatesLanguages,
  carryNotes,
  isLyricCredit,
  lyricPages,
  lyricSections,
  lyricStyle,
  sameLyricPage,
  selectedLyricPage,
} from './lyrics.ts'

const lines = (count: number): string[] => Array.from({ length: count }, (_, index) => `line ${index + 1}`)

test('a style is complete and within its bounds, whatever was stored', () => {
  const standard = lyricStyle()
  expect(standard).toMatchObject({ background: '#152b36', titleColor: '#ffffff', lines: 6, secondarySize: 80 })
  expect(lyricStyle(null)).toEqual(standard)
  // Numbers are clamped, not refused: an empty text reads as 0 and becomes 1, while 'many' is no
  // number and takes the default 6. A size of 200 becomes 160, which the missing primarySize then
  // inherits. An unknown primaryFont becomes sans-serif instead of falling back to the font beside
  // it.
  const cases: [stored: Record<string, unknown>, clean: Partial<LyricStyle>][] = [
    [{ lines: 0 }, { lines: 1 }],
    [{ lines: 6.5 }, { lines: 7 }],
    [{ lines: 12.5 }, { lines: 12 }],
    [{ lines: '3' }, { lines: 3 }],
    [{ lines: 'many' }, { lines: 6 }],
    [{ lines: '' }, { lines: 1 }],
    [
      { size: 200, secondarySize: 40 },
      { size: 160, primarySize: 160, secondarySize: 50 },
    ],
    [{ background: '#ABCDEF' }, { background: '#abcdef' }],
    [
      { background: '#abc', titleColor: 'red', color: '#fff2d5' },
      { background: '#152b36', titleColor: '#fff2d5' },
    ],
    [{ font: 'kai' }, { primaryFont: 'kai' }],
    [{ font: 'kai', primaryFont: 'abc' }, { primaryFont: 'sans-serif' }],
  ]
  for (const [stored, clean] of cases) expect(lyricStyle(stored), JSON.stringify(stored)).toMatchObject(clean)
})

test('credit lines are known by their opening word and colon', () => {
  const credits = [' 作词：某人', '词、曲: 某人', 'Music: someone', '版权：', '詞：某人', '작사: 아무개']
  // Near misses: another word before the colon, no colon at all, or a line that merely begins with
  // 曲.
  const lyrics = ['词曲作者：某人', '作词 某人', 'Words & Music: someone', '曲中有光']
  expect(credits.filter(isLyricCredit)).toEqual(credits)
  expect(lyrics.filter(isLyricCredit)).toEqual([])
})

test('a song in two languages is known by its alternating lines', () => {
  // The first song passes because its marker line and its closing credit are dropped before the
  // lines are paired. One section out of step is enough for false: 阿们 Amen has Chinese letters, so
  // it can't be a translation. A song without sections is false too.
  const cases: [sections: string[][], isBilingual: boolean][] = [
    [
      [
        ['恩典奇妙', 'Amazing grace', '瞎眼得见', 'Was blind'],
        ['【副歌】', '主啊', 'O Lord', 'Words: Newton'],
      ],
      true,
    ],
    [[['나 같은 죄인', 'Amazing grace']], true],
    [
      [
        ['恩典奇妙', 'Amazing grace'],
        ['哈利路亚 Hallelujah', '阿们 Amen'],
      ],
      false,
    ],
    [[['恩典奇妙', '瞎眼得见', 'Amazing grace', 'Was blind']], false],
    [[['恩典奇妙', 'Amazing grace', '瞎眼得见']], false],
    [[['Amazing grace', 'How sweet']], false],
    [[], false],
  ]
  for (const [sections, isBilingual] of cases) {
    const frame = { sections: sections.map(lines => ({ label: '', lines })) }
    expect(alternatesLanguages(frame), JSON.stringify(sections)).toBe(isBilingual)
  }
})

test('sections lose their marker line and hidden credits, and take the best label', () => {
  // A cue label beats the marker, and the marker beats the section's own label. The marker line
  // goes even where its name isn't used, but just the first line counts as one. Empty brackets are
  // no marker and stay as words.
  const sections = [
    { label: 'own', lines: ['【副歌】', 'a', '【副歌】'] },
    { cueLabel: '桥段', lines: ['【副歌】', 'a'] },
    { lines: ['【】', '作曲：某人'] },
    { lines: [] },
  ]
  expect(lyricSections({ sections, lyricCredits: { text: '某人', hideCreditLines: true } })).toMatchObject([
    { label: '副歌', lines: ['a', '【副歌】'] },
    { label: '桥段', lines: ['a'] },
    { label: '第 3 段', lines: ['【】'] },
    { label: '第 4 段', lines: [] },
  ])
  expect(lyricSections({ slides: [{ lines: ['a'] }] })).toHaveLength(1)
})

test('the name of a section is content, the same in every language', () => {
  speak('en')
  // Runs even if an expectation fails; otherwise later tests would meet English labels.
  onTestFinished(() => speak('zh-CN'))
  const sections = ['第 1 节', '副歌', ''].map(label => ({ label, lines: [] }))
  expect(lyricSections({ sections }).map(({ label }) => label)).toEqual(['第 1 节', '副歌', 'Section 3'])
})

test('a song is cut into screens that never mix sections', () => {
  // The first section holds nothing but its marker, so it gives no screen, yet it still counts:
  // the refrain has sectionIndex 1 and the last section is called 第 3 段. Nine lines at four a
  // screen make 4, 4 and 1.
  const sections = [{ lines: ['【引子】'] }, { label: '副歌', lines: lines(9), stageNote: 'slow' }, { lines: lines(4) }]
  const pages = lyricPages({ sections, lyricStyle: { lines: 4 } })
  expect(pages.map(({ label, lines }) => [label, lines.length])).toEqual([
    ['副歌 · 1/3', 4],
    ['副歌 · 2/3', 4],
    ['副歌 · 3/3', 1],
    ['第 3 段', 4],
  ])
  expect(pages[1]).toMatchObject({ sectionIndex: 1, part: 1, screenLabel: '副歌 · 第 2/3 屏', stageNote: 'slow' })
  // In a bilingual song the limit counts pairs: five lines at one pair a screen make 2, 2 and 1.
  const bilingual = lyricPages({ sections: [{ lines: lines(5) }], lyricStyle: { lines: 1, bilingual: true } })
  expect(bilingual.map(page => page.lines.length)).toEqual([2, 2, 1])
})

test('only a whole number within the song selects a screen', () => {
  const song = { sections: [{ lines: lines(2) }] }
  expect(selectedLyricPage({ ...song, lyricPage: 0 })?.lines).toEqual(lines(2))
  // The song has a single screen, so 1 is already past its end. The text '0' is not converted.
  for (const lyricPage of ['0', 0.5, 1, -1, undefined] as number[]) {
    expect(selectedLyricPage({ ...song, lyricPage })).toBeUndefined()
  }
})

test('a changed song goes on at the screen with the same words', () => {
  const chorus = ['哈利路亚', '赞美不停', '从今时', '直到永远']
  const first = ['清晨的光', '照亮山岗', '万物苏醒', '向你歌唱']
  const second = ['风雨之中', '你是磐石', '长夜里', '你仍同在']
  const song = (lyricStyle: Partial<LyricStyle>, ...stanzas: string[][]) => ({
    sections: stanzas.map(lines => ({ lines })),
    lyricStyle,
  })
  const former = { ...song({ lines: 4 }, first, chorus, second, chorus), lyricPage: 3 }
  const cases: [change: string, song: ReturnType<typeof song>, page: number][] = [
    ['a word before', song({ lines: 4 }, first, chorus, second.with(3, '你仍在'), chorus), 3],
    ['its own first word', song({ lines: 4 }, first, chorus, second, chorus.with(0, '哈利路')), 3],
    ['a stanza more at the start', song({ lines: 4 }, ['引子'], first, chorus, second, chorus), 4],
    ['a stanza more at the end', song({ lines: 4 }, first, chorus, second, chorus, first), 3],
    ['a stanza less', song({ lines: 4 }, first, second, chorus), 2],
    ['fewer lines a screen', song({ lines: 2 }, first, chorus, second, chorus), 6],
    ['all other words', song({ lines: 4 }, ['阿们']), 0],
  ]
  for (const [change, changed, page] of cases) expect(sameLyricPage(former, changed), change).toBe(page)
  expect(sameLyricPage({ ...former, lyricPage: undefined }, former), 'as one text').toBeUndefined()
})

/** Sections in one text: lines with a slash between them, and a name behind a colon. */
const sectionsOf = (text: string) =>
  text.split(' ').map((section, index) => {
    // A section without a colon gets no cueLabel at all. Underscores stand for spaces, since a
    // space parts the sections.
    const [lines = '', name] = section.split(':')
    return { label: `第 ${index + 1} 节`, lines: lines.split('/'), cueLabel: name?.replaceAll('_', ' ') }
  })

// Names follow equal words first; a rewritten section takes the name at its place only while the
// number of sections is unchanged. So x inherits 桥段 in 'b a x', but nothing in 'a x b'. A
// filled-in number is dropped where it matches its place, so 第 2 段 is kept as a name on the first
// section.
test.each([
  ['one more at the beginning', 'a:主歌 b:副歌', 'x a b', '- 主歌 副歌'],
  ['one more in the middle', 'a:主歌 b:副歌', 'a x b', '主歌 - 副歌'],
  ['one more at the end', 'a:主歌 b:副歌', 'a b x', '主歌 副歌 -'],
  ['one less', 'a:主歌 b:副歌 c:桥段', 'a c', '主歌 桥段'],
  ['in another order', 'a:主歌 b:副歌 c:桥段', 'c a b', '桥段 主歌 副歌'],
  ['a refrain has a name of its own each time', 'a r:一 b r:二', 'a x r b r', '- - 一 - 二'],
  ['the first of two equal refrains is corrected', 'a r:一 b r:二', 'a x b r', '- 一 - 二'],
  ['the first of two refrains becomes equal to the second', 'a x:一 b r:二', 'a r b r', '- 一 - 二'],
  ['all words are others', 'a:主歌 b:副歌', 'x y', '主歌 副歌'],
  ['one is corrected, two change places', 'a:主歌 b:副歌 c:桥段', 'b a x', '副歌 主歌 桥段'],
  ['two are joined', 'a:主歌 b:副歌 c:桥段', 'a/b c', '- 桥段'],
  ['numbers that were filled in', 'a:第_1_段 b:Section_2 c:3절 d:第_4_节', 'x a b c d', '- - - - -'],
  ['names that look like numbers', 'a:第_2_段 b:第_2_段副歌 c:2', 'x a b c', '- 第_2_段 第_2_段副歌 2'],
])('sections keep their names: %s', (_, former, corrected, names) => {
  const { sections } = carryNotes(sectionsOf(former), sectionsOf(corrected))
  // The dash stands for a missing name and for one emptied because it was a number.
  expect(sections.map(({ cueLabel }) => cueLabel?.replaceAll(' ', '_') || '-').join(' ')).toBe(names)
})
