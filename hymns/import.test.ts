/*
 * Runs the song import in a real browser page against a library made anew for each test. Picked
 * files go into the page as base64, become `File` objects there, and `importHymns` answers with a
 * count or a refusal, while the tests look into the library directly to see what was stored.
 * Workbooks are written on the spot, and some are then damaged in their XML. The page is opened
 * once and shared, so the library is the part that keeps the tests apart.
 */
import { readFile } from 'node:fs/promises'
import { resolve } from 'node:path'
import { strFromU8, strToU8, unzipSync, zipSync } from 'fflate'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import writeExcelFile, { type SheetData } from 'write-excel-file/node'
import { openPart, type PartPage } from '../testing/browser.ts'
import { createTestLibrary, type TestLibrary } from '../testing/library.ts'
import type * as importing from './library/import.ts'
import type { HymnSong, UserHymnal } from './records.ts'

declare const part: typeof importing

let opened: PartPage
let testLibrary: TestLibrary | undefined

beforeAll(async () => {
  // `testLibrary` is looked up at each request, because the page outlives the libraries. It is
  // still undefined when the page opens.
  opened = await openPart('hymns/library/import.ts', { handle: request => testLibrary?.library.handle(request) })
})
beforeEach(() => {
  // Removes the library of the test before; the last one is left to `afterAll`.
  testLibrary?.remove()
  testLibrary = createTestLibrary()
})
afterAll(async () => {
  await opened.close()
  testLibrary?.remove()
})

interface Picked {
  name: string
  type?: string
  content: string | Buffer
}

/** The number of songs that the import wrote, or its refusal. */
function importFiles(files: Picked[], target?: UserHymnal): Promise<number | string> {
  // A `File` or `Buffer` does not pass into the page as such, so the bytes travel as base64 text.
  const encoded = files.map(({ name, type = '', content }) => {
    return { name, type, content: Buffer.from(content).toString('base64') }
  })
  return opened.page.evaluate(
    ([encoded, target]) => {
      const files = encoded.map(({ name, type, content }) => {
        // `atob` gives one character for each byte, so the character codes are the bytes of the
        // file.
        return new File([Uint8Array.from(atob(content), character => character.charCodeAt(0))], name, { type })
      })
      // A refusal comes back as its message, so that a test compares counts and refusals in the
      // same way.
      return part.importHymns(files, target).catch((error: Error) => error.message)
    },
    [encoded, target] as const,
  )
}

const keys = (space: string) => testLibrary?.library.execute({ action: 'keys', space })
const storedSong = (id: string) => testLibrary?.library.get('hymnSongs', id) as HymnSong | undefined

async function workbook(...rows: SheetData): Promise<Picked> {
  // The ending is in capitals on purpose: the import has to accept `.XLSX` like `.xlsx`.
  return { name: '诗歌.XLSX', content: await writeExcelFile(rows, { sheet: '诗歌资料' }).toBuffer() }
}

/** A small picture; equal colours are equal files. */
async function picture(colour: string, name: string): Promise<Picked> {
  // Painted in the page, where a canvas is at hand, and returned as a plain array of byte values.
  const bytes = await opened.page.evaluate(async colour => {
    const canvas = new OffscreenCanvas(2, 3)
    const context = canvas.getContext('2d')!
    context.fillStyle = colour
    context.fillRect(0, 0, 2, 3)
    return [...new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer())]
  }, colour)
  return { name, type: 'image/png', content: Buffer.from(bytes) }
}

const header = ['诗集', '首号', '歌名', '来源及印次', '歌词', '简谱图片', '五线谱图片']
const song = { book: 'new', number: 12, title: '晨光颂', source: '2020 年版', lyrics: [{ lines: ['清晨的光'] }] }
const manifest = (...songs: object[]): Picked => {
  return { name: 'songs.json', content: JSON.stringify({ version: 1, songs }) }
}
/** Follows a good song, which then must not be written either. */
const withFaulty = (faulty: object): Picked => manifest({ ...song, number: 1 }, { ...song, ...faulty })
const target = { id: 'user-hymnal-1', title: '青年诗歌' }

test('a workbook becomes songs with sections and score pages, and equal pictures are stored once', async () => {
  const lyrics = '【副歌】\n 我要赞美 \r\n我要颂扬\n 　\n\n【尾声】\r\n\r\n清晨的光\n \u200b\n照亮\u200b大地\n\n\u200b'
  // The columns stand in reverse order behind an unknown one, and their titles end in a space, so
  // they must be found by trimmed title and not by position. The empty row in the middle is
  // skipped, which leaves three songs.
  const rows = [
    ['备注', ...header.toReversed().map(title => `${title} `)],
    [null, 'b.png；a.png', 'a.png\n同.png', lyrics, ' 2020 年版 ', '晨光颂', '第０12首', '赞美诗(新编)'],
    [],
    [null, null, null, '一句', '手抄', '短歌', '短歌03', '赞美诗（新编）'],
    [null, 'a.png', null, '一句', '手抄', '数字', 7, '雅歌（700首）'],
  ]
  const pictures = await Promise.all([picture('red', 'a.png'), picture('blue', 'b.png'), picture('red', '同.png')])
  expect(await importFiles([...pictures, await workbook(...rows)])).toBe(3)
  const { scores, ...words } = storedSong('new:12')!
  // `第０12首` becomes 12: the wide digit is read as a zero and leading zeros go. Blank lines part
  // the sections, and a line holding just a zero-width space is blank too, while the same
  // character inside a line stays. `【副歌】` is a label because lines follow it directly; `【尾声】` has
  // none and is kept as words. Sections without a label are numbered by their place, so the second
  // is `第 2 节`.
  expect(words).toMatchObject({
    book: 'new',
    number: '12',
    title: '晨光颂',
    source: '2020 年版',
    lyrics: [
      { label: '副歌', lines: ['我要赞美', '我要颂扬'] },
      { label: '第 2 节', lines: ['【尾声】'] },
      { label: '第 3 节', lines: ['清晨的光'] },
      { label: '第 4 节', lines: ['照亮\u200b大地'] },
    ],
  })
  // `a.png` and `同.png` are both red, so the numbered pages name one key twice. The staff pages
  // keep the order of the cell, `b.png` before `a.png`.
  const [red, blue] = [scores.numbered[0], scores.staff[0]]
  expect(scores).toEqual({ numbered: [red, red], staff: [blue, red] })
  expect(keys('hymnScores')).toEqual([red, blue].toSorted())
  expect(testLibrary?.library.get('hymnScores', red!)).toMatchObject({ $asset: red, type: 'image/png' })
  expect(storedSong('new:短歌3')).toMatchObject({ scores: { numbered: [], staff: [] } })
  expect(storedSong('yage:7')?.scores.staff).toEqual([red])
})

// Row numbers are those that Excel shows, so the empty row 2 still counts and the fault is
// reported in row 3. Cells of a wrong kind are refused before missing fields: the row with `true`
// also lacks source and words, but the message is about the cell.
test.each<[string, SheetData, string]>([
  ['没有这一列', [header.slice(1)], 'Excel 表头不完整，请保留模板第一行。'],
  ['没有诗歌', [header], '请在「诗歌资料」工作表中至少填写一首诗歌。'],
  ['只有诗集', [header, [], ['雅歌（700首）']], 'Excel 第 3 行缺少首号、歌名、来源或歌词。'],
  ['诗集有误', [header, ['雅歌', 1, '歌名', '来源', '歌词']], 'Excel 第 2 行的诗集名称有误，请参照「填写说明」。'],
  ['是非值', [header, ['雅歌（700首）', 1, true]], 'Excel 第 2 行请填写文字或数字。'],
  [
    '日期',
    [header, [null, { value: new Date(0), type: Date, format: 'yyyy-mm-dd' }]],
    'Excel 第 2 行请填写文字或数字。',
  ],
])('a workbook is refused with its row: %s', async (_, rows, message) => {
  expect(await importFiles([await workbook(...rows)])).toBe(message)
})

const damaged = '无法读取「诗歌资料」工作表，请使用下载的 Excel 模板。'
/**
 * A cell with its text written inline, so that no table of shared strings has to be changed.
 */
const words = (place: string) => `<c r="${place}" t="inlineStr"><is><t>别处</t></is></c>`

// A sheet ends at row 1048576 and column XFD. Places beyond that make the sheet unreadable, and
// `1e400` is too large for a number and becomes infinite. Rows within the limits that hold
// nothing, or words outside the known columns, are passed over, so the one good song still counts.
// Column C is the song's title, so words there make a row that needs its hymnal as well.
test.each<[string, string, number | string]>([
  ['an impossible row', '<row r="1e400"/>', damaged],
  ['a row too many', `<row r="1048577">${words('A1048577')}</row>`, damaged],
  ['a cell in a row too many', `<row>${words('A1048577')}</row>`, damaged],
  ['a column too far', `<row r="3">${words('ABCDEFG3')}</row>`, damaged],
  ['rows that are formatted to the end', Array.from({ length: 1048574 }, (_, i) => `<row r="${i + 3}"/>`).join(''), 1],
  ['words in the far corner', `<row r="1048576">${words('XFD1048576')}</row>`, 1],
  [
    'a song without words in the last row',
    `<row r="500"/><row r="1048576">${words('C1048576')}</row>`,
    'Excel 第 1048576 行的诗集名称有误，请参照「填写说明」。',
  ],
])('a sheet with %s is answered at once', async (_, row, answer) => {
  // The wanted sheet comes second, so it has to be found by its name.
  const sheets = [
    { sheet: '别的', data: [['一']] },
    { sheet: '诗歌资料', data: [header, ['雅歌（700首）', 7, '歌名', '来源', '歌词']] },
  ]
  const files = unzipSync(await writeExcelFile(sheets).toBuffer())
  const add = (path: string, row: string) => {
    // `$&` puts the closing tag back behind the new row. The row goes into the replacement text
    // too, so a `$` in it could be taken as a pattern.
    files[path] = strToU8(strFromU8(files[path]!).replace('</sheetData>', `${row}$&`))
  }
  // The other sheet gets an impossible row, which must not matter, since its rows are not wanted.
  add('xl/worksheets/sheet1.xml', '<row r="1e400"/>')
  add('xl/worksheets/sheet2.xml', row)
  expect(await importFiles([{ name: '诗歌.xlsx', content: Buffer.from(zipSync(files)) }])).toBe(answer)
})

// This refusal comes after sheet and header have been accepted, so it shows that the template
// still fits the import.
test('the shipped template only lacks the songs', async () => {
  const content = await readFile(resolve(import.meta.dirname, '../assets/hymn-import.xlsx'))
  expect(await importFiles([{ name: '诗歌导入模板.xlsx', content }])).toContain('至少填写一首诗歌')
})

// Each message is both the name of the test and the expected answer. Exactly one workbook or
// manifest may be picked, so two are refused like none. Numbers are compared without leading
// zeros, which makes `0012` a repetition of 12. Faults of a song begin with its title, except
// where the title itself is missing.
test.each<[string, Picked[]]>([
  ['请选择一个 Excel（.xlsx）文件，如有歌谱，请同时选中图片。', []],
  ['请选择一个 Excel（.xlsx）文件，如有歌谱，请同时选中图片。', [manifest(song), { name: 'b.xlsx', content: '' }]],
  ['请用 Excel 或 WPS 打开「旧.XLS」，另存为 .xlsx 文件后再导入。', [{ name: '旧.XLS', content: '' }]],
  [damaged, [{ name: 'a.xlsx', content: 'no workbook' }]],
  ['导入文件需要 version 为 1，且至少有一首诗歌。', [manifest()]],
  ['导入文件需要 version 为 1，且至少有一首诗歌。', [{ name: 'a.json', content: 'null' }]],
  ['有同名歌谱图片：a.png', [manifest(song), { name: 'a.png', content: '1' }, { name: 'a.png', content: '2' }]],
  ['晨光颂 诗集编号有误，请参照模板。', [withFaulty({ book: 'custom' })]],
  ['晨光颂 首号有误，请填写正整数；新编附录可填写「短歌1」。', [withFaulty({ number: 10000 })]],
  ['晨光颂 首号有误，请填写正整数；新编附录可填写「短歌1」。', [withFaulty({ book: 'yage', number: '短歌1' })]],
  ['晨光颂 导入文件中有重复首号：赞美诗（新编） 12', [manifest(song, { ...song, number: '0012' })]],
  ['请填写歌名。', [withFaulty({ title: ' ' })]],
  ['晨光颂 请填写来源及印次。', [withFaulty({ source: undefined })]],
  ['晨光颂 缺少歌词。', [withFaulty({ lyrics: [] })]],
  ['晨光颂 有空的歌词段落。', [withFaulty({ lyrics: [{ lines: ['一'] }, { lines: [] }] })]],
  ['晨光颂 请填写歌词行。', [withFaulty({ lyrics: [{ lines: ['一', ''] }] })]],
  ['晨光颂 的五线谱需要按页填写文件名。', [withFaulty({ scores: { staff: 'a.png' } })]],
  ['晨光颂 找不到可用的歌谱图片：a.png', [withFaulty({ scores: { staff: ['a.png'] } })]],
  [
    '晨光颂 无法读取歌谱图片：a.png',
    [withFaulty({ scores: { staff: ['a.png'] } }), { name: 'a.png', type: 'image/png', content: 'no picture' }],
  ],
])('%s', async (message, files) => {
  expect(await importFiles(files)).toBe(message)
  // The faulty song comes second in several of these, so an import that wrote as it went would
  // leave the first one behind.
  expect(keys('hymnSongs')).toEqual([])
})

test('a song imported again takes the place of the earlier one', async () => {
  await importFiles([manifest(song)])
  const { revision } = storedSong('new:12')!
  expect(await importFiles([manifest({ ...song, title: '晨光新颂' })])).toBe(1)
  expect(storedSong('new:12')).toMatchObject({ title: '晨光新颂' })
  // The id stays `new:12`, but the new revision lets a window that holds the earlier song notice
  // the change.
  expect(storedSong('new:12')?.revision).not.toBe(revision)
})

test('a user hymnal takes all songs or none, and its next number lies past them', async () => {
  const library = testLibrary!.library
  library.commit([{ space: 'hymnScores', key: 'user-hymnal-1-next-number', type: 'put', value: 5 }])
  // With a target the hymnal column is not used, so it may be empty or name another one, and a
  // missing source is filled in.
  const rows = [header, [null, 2, '晨光颂', null, '一句'], ['别的诗集', 9, '清泉', null, '一句']]
  expect(await importFiles([await workbook(...rows)], target)).toBe(2)
  expect(storedSong('user-hymnal-1:2')).toMatchObject({ book: 'user-hymnal-1', source: '本机导入' })
  // The counter stood at 5 and the highest imported number is 9, so the next one is 10.
  expect(library.get('hymnScores', 'user-hymnal-1-next-number')).toBe(10)

  const taken = '此诗集已使用第 9 首，请在 Excel 中调整首号。'
  // In a user hymnal a number in use is refused, where a fixed hymnal would replace the song. Song
  // 20 is free but is not written either.
  expect(await importFiles([manifest({ ...song, number: 20 }, { ...song, number: 9 })], target)).toBe(taken)
  expect(await importFiles([manifest({ ...song, number: 0 })], target)).toBe('晨光颂 请填写 1 至 9999 的首号。')
  const repeated = '晨光颂 导入文件中有重复首号：青年诗歌 3'
  expect(await importFiles([manifest({ ...song, number: 3 }, { ...song, number: 3 })], target)).toBe(repeated)
  expect(keys('hymnSongs')).toEqual(['user-hymnal-1:2', 'user-hymnal-1:9'])
  // The refused song 20 must not have moved the counter.
  expect(library.get('hymnScores', 'user-hymnal-1-next-number')).toBe(10)
})
