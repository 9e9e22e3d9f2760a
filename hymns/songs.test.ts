/*
 * Checks the plain functions behind the song list without a page: search, order and labels, the
 * choice of a format, local edits, and whether two copies are the same song. The tables give a row
 * for each case, and small helpers build songs with just the fields that matter to it. Expected
 * lists are compared in order, so they also fix which song comes first.
 */
import { expect, test } from 'vitest'
import type { HymnFormat, HymnFrame } from '../common/frames/hymn.ts'
import { hymnMessages } from '../common/messages/hymns.ts'
import { findSongs, matchingLine, readQuery, type SearchFilters } from './library/matching.ts'
import { inNumberOrder, songLabel, songMaterial, songRevision } from './library/songs.ts'
import type { HymnOverride, Song } from './records.ts'
import { renameSong, sameSong } from './same-song.ts'

/**
 * The id is split at its colon into book and number, and the title is the id unless `more` gives
 * another.
 */
const song = (id: string, more: Partial<Song> = {}): Song => {
  const [book = '', number = ''] = id.split(':')
  return {
    id,
    revision: 'r',
    book,
    number,
    title: id,
    source: '',
    lyrics: [],
    scores: { numbered: [], staff: [] },
    ...more,
  }
}
/**
 * Two letters of the last line are full-width, so it is found by plain letters only when both are
 * brought to one form.
 */
const lyrics = [{ lines: ['平安如江河', '流过我心田'] }, { lines: ['Ｈe ｌeads me'] }]
/**
 * The song of `yage` stands first, so results that begin with `new:12` prove that the current
 * hymnal goes ahead of the given order. The last title holds a 12 that a search for the number 12
 * must pass over.
 */
const songs = [
  song('yage:12', { title: '奉献所有' }),
  song('new:12', { title: '谷中百合' }),
  song('new:短歌3', { title: '阿们' }),
  song('new:3', { title: '牧者，你我', scoreTitle: 'Good Shepherd', lyrics }),
  song('new:120', { title: '十二使徒 12' }),
]

const all: SearchFilters = { titlesOnly: false, currentBookOnly: false }
// Spaces don't count within a title, so 徒12 finds 十二使徒 12, but punctuation does: 者，你 finds a song
// and 者你 none. Words are searched across line ends, as 江河流过 shows.
test.each<[text: string, found: string[], filters?: Partial<SearchFilters>]>([
  ['12', ['new:12', 'yage:12']],
  [' 第０１２首', ['new:12', 'yage:12']],
  ['12 장', ['new:12', 'yage:12']],
  ['12번', ['new:12', 'yage:12']],
  ['\u200e12\u200b', ['new:12', 'yage:12']],
  ['谷中\u00ad百合\u200b', ['new:12']],
  ['12', ['new:12'], { currentBookOnly: true }],
  ['12', ['new:12', 'yage:12'], { titlesOnly: true }],
  ['短歌03', ['new:短歌3']],
  ['12 使', []],
  ['徒12', ['new:120']],
  ['good SHEP', ['new:3']],
  ['者，你', ['new:3']],
  ['者你', []],
  ['江河流过', ['new:3']],
  ['he leads', ['new:3']],
  ['he leads', [], { titlesOnly: true }],
])('the text %s finds %j', (text, found, filters) => {
  const ids = findSongs(songs, readQuery(text), { ...all, ...filters }, 'new', new Map()).map(({ id }) => id)
  expect(ids).toEqual(found)
})

test('only a line that holds the whole text is shown as its place', () => {
  expect(matchingLine(lyrics, readQuery('he LEADS').key)).toBe('Ｈe ｌeads me')
  // The text runs from the first line into the second, so the song is found although no single
  // line can be quoted.
  expect(matchingLine(lyrics, readQuery('江河流过').key)).toBeUndefined()
})

test('songs stand by their numbers, and those of the appendix have no frame round it', () => {
  // Sorted as text, 10 and 120 would come before 2; the appendix follows the plain numbers.
  const numbers = ['短歌3', '10', '120', '2'].map(number => song(`new:${number}`, { title: '歌名' }))
  expect(inNumberOrder(numbers).map(songLabel)).toEqual([
    '第 2 首 歌名',
    '第 10 首 歌名',
    '第 120 首 歌名',
    '短歌3 歌名',
  ])
})

const pages = [{ localScore: '1-1.png', scoreBook: 'new' }]
const scan = { numbered: [], staff: ['a', 'b'] }
// A score that was asked for gives way to built-in pages, as staff does to numbered in the first
// row, but a staff scan doesn't stand in for a numbered score while there are words. A song with
// nothing ends as empty lyrics.
test.each<[name: string, has: Partial<Song>, asked: HymnFormat, shown: HymnFormat, sections: unknown[]]>([
  ['words and built-in pages', { lyrics, sourcePages: pages }, 'staff', 'numbered', pages],
  ['built-in pages alone', { sourcePages: pages }, 'lyrics', 'numbered', pages],
  ['words and a scan', { lyrics, scores: scan }, 'staff', 'staff', [{ image: 'a' }, { image: 'b' }]],
  ['words and a scan', { lyrics, scores: scan }, 'numbered', 'lyrics', lyrics],
  ['a scan alone', { scores: scan }, 'lyrics', 'staff', [{ image: 'a' }, { image: 'b' }]],
  ['nothing', {}, 'numbered', 'lyrics', []],
])('a song with %s', (_, has, asked, format, sections) => {
  expect(songMaterial(song('new:1', has), asked, new Map())).toEqual({ format, sections })
})

test('a local edit takes the place of its format alone', () => {
  const edit: HymnOverride = { id: 'new:1:lyrics', revision: 'edited', sections: [{ lines: ['改过'] }] }
  const overrides = new Map([[edit.id, edit]])
  // The song has no words of its own, so without the edit a request for lyrics would fall back to
  // its pages. The numbered format keeps the revision of the song.
  const edited = song('new:1', { sourcePages: pages })
  expect(songMaterial(edited, 'lyrics', overrides)).toEqual({ format: 'lyrics', sections: edit.sections })
  expect([songRevision(edited, 'lyrics', overrides), songRevision(edited, 'numbered', overrides)]).toEqual([
    'edited',
    'r',
  ])
})

const words = ['奇异恩典', '何等甘甜', '我罪已得赦免', '前我失丧'].map(line => ({ lines: [line] }))
const otherWords = ['清晨的光', '照亮山岗'].map(line => ({ lines: [line] }))
/**
 * Three lines that a longer song of seven also holds: 3 is less than 7 / 2, so they don't make the
 * two the same. Measured by the shorter song they would.
 */
const refrain = ['哈利路亚', '阿们', '赞美我主'].map(line => ({ lines: [line] }))
// The corrected words share two of four lines, which is just the half that is needed. Score pages
// have no lines and are compared as JSON text. Names count as whole runs of one script, so 奇异恩典之路
// is not 奇异恩典, while an added Amazing Grace leaves the Chinese run equal.
test.each<[what: string, isSame: boolean, former: Partial<HymnFrame>, song: Partial<HymnFrame>]>([
  ['another song', false, {}, { title: '第 12 首 晨光颂', sections: otherWords }],
  ['another song, whose name begins alike', false, {}, { title: '第 12 首 奇异恩典之路', sections: otherWords }],
  ['another song, of which both have no words', false, { sections: [] }, { title: '第 12 首 晨光颂', sections: [] }],
  [
    'a longer one with lines of many songs',
    false,
    { sections: refrain },
    { title: '晨光颂', sections: [...refrain, ...words] },
  ],
  ['corrected words', true, {}, { title: '第 12 首 奇異的恩典', sections: [...words.slice(2), ...otherWords] }],
  ['other words under the name', true, {}, { title: 'No. 12 奇异恩典', sections: otherWords }],
  ['a longer name', true, {}, { title: '第 12 首 奇异恩典 Amazing Grace', sections: otherWords }],
  ['the same score', true, { sections: pages }, { title: '第 12 首 晨光颂', sections: pages }],
  ['a draft', true, { songId: 'custom:1', title: '第 1 首 新歌' }, { songId: 'custom:1', sections: otherWords }],
])('a number stands for one song through %s: %j', (_, isSame, former, song) => {
  const copy = { songId: 'new:12', songRevision: 'r', title: '第 12 首 奇异恩典', sections: words }
  // The revisions differ in every row, so that equality never decides and the names, the lines or
  // the personal hymnal have to.
  expect(sameSong({ ...copy, ...former }, { ...copy, songRevision: 'newer', ...song })).toBe(isSame)
})

test('a corrected name takes the place of the former one behind the number, in every language', () => {
  // The Chinese label is the key and its translations are the value, so a language added there is
  // tested against the pattern in renameSong too.
  const numbers = ['第 {0} 首', ...hymnMessages['第 {0} 首']!].map(label => label.replace('{0}', '12'))
  for (const number of [...numbers, '短歌3']) {
    // The former name has a space inside, so the whole rest after the number must go, not just one
    // word.
    expect(renameSong(`${number} 奇异 思典`, '奇异恩典')).toBe(`${number} 奇异恩典`)
  }
})
