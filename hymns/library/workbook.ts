// Reads the workbook of the import template.
import type { Row } from 'read-excel-file/browser'
import { t } from '../../common/i18n.ts'
import { columns, sheetName } from './content-words.ts'
import { hymnBooks, localScoreBooks } from './hymnals.ts'
import { normalize } from './songs.ts'
import { trimLines } from './typed-lyrics.ts'

/** What an import is made from: a JSON file, or what a workbook gives. */
export interface HymnManifest {
  version: 1
  songs: ManifestSong[]
}

interface ManifestSong {
  book: string
  number: string
  title: string
  source: string
  lyrics: { label?: string; lines: string[] }[]
  /** Names of picture files, one for each page. */
  scores: { numbered: string[]; staff: string[] }
}

type Column = keyof typeof columns
const columnNames = Object.keys(columns) as Column[]

async function readRows(file: File): Promise<Map<number, Row>> {
  try {
    const { readSheetRows } = await import('../hymn-excel.ts')
    return await readSheetRows(file, sheetName)
  } catch {
    throw new Error(t('无法读取「诗歌资料」工作表，请使用下载的 Excel 模板。'))
  }
}

/** Sections are parted by blank lines; a first line in 【】 is the label of those below it. */
function readLyrics(text: string): ManifestSong['lyrics'] {
  return trimLines(text.replace(/\r\n?|[\u2028\u2029\v\f]/g, '\n'))
    .split(/\n{2,}/)
    .map(section => section.split('\n'))
    .map(lines => {
      const label = lines.length > 1 ? /^【([^【】]+)】$/.exec(lines[0]!)?.[1] : undefined
      return label === undefined ? { lines } : { label, lines: lines.slice(1) }
    })
}

function readFileNames(text: string): string[] {
  return text
    .split(/[,，;；、\r\n]/)
    .map(name => name.trim())
    .filter(Boolean)
}

/** The cells of one song as texts; nothing for an empty row. */
function readCells(row: Row, places: Record<Column, number>): Record<Column, string> | undefined {
  const cells = columnNames.map(name => {
    const cell = row[places[name]] ?? ''
    if (typeof cell !== 'string' && typeof cell !== 'number') throw new Error(t('请填写文字或数字。'))
    return [name, String(cell).trim()] as const
  })
  return cells.some(([, text]) => text) ? (Object.fromEntries(cells) as Record<Column, string>) : undefined
}

function readSong(cells: Record<Column, string>, targetBook: string | undefined): ManifestSong {
  const { number, title, source, lyrics, numbered, staff } = cells
  const book = targetBook ?? localScoreBooks.find(id => normalize(hymnBooks[id]!) === normalize(cells.book))
  if (!book) throw new Error(t('的诗集名称有误，请参照「填写说明」。'))
  if (!number || !title || !lyrics || !(source || targetBook)) {
    throw new Error(t(targetBook ? '缺少首号、歌名或歌词。' : '缺少首号、歌名、来源或歌词。'))
  }
  const scores = { numbered: readFileNames(numbered), staff: readFileNames(staff) }
  return { book, number, title, source, lyrics: readLyrics(lyrics), scores }
}

/** `targetBook` is the user hymnal that takes all songs, whatever their own column says. */
export async function readHymnWorkbook(file: File, targetBook?: string): Promise<HymnManifest> {
  const rows = await readRows(file)
  const titles = rows.get(1) ?? []
  const places = Object.fromEntries(
    columnNames.map(name => [name, titles.findIndex(title => String(title ?? '').trim() === columns[name])]),
  )
  if (Object.values(places).includes(-1)) throw new Error(t('Excel 表头不完整，请保留模板第一行。'))
  rows.delete(1)
  const songs = [...rows].flatMap(([number, row]) => {
    try {
      const cells = readCells(row, places as Record<Column, number>)
      return cells ? [readSong(cells, targetBook)] : []
    } catch (error) {
      throw new Error(t('Excel 第 {0} 行{1}', [number, (error as Error).message]))
    }
  })
  if (songs.length === 0) throw new Error(t('请在「诗歌资料」工作表中至少填写一首诗歌。'))
  return { version: 1, songs }
}
