// Writes the Excel template for own hymns: `node pictures/hymn-import.ts`. It is kept in the project, so no build
// needs this.
import { resolve } from 'node:path'
import writeExcelFile from 'write-excel-file/node'
import { columns, sheetName } from '../hymns/hymns/content-words.ts'
import { hymnBooks, localScoreBooks } from '../hymns/hymns/hymnals.ts'

const heading = { fontWeight: 'bold', backgroundColor: '#e6f4ff', alignVertical: 'center', height: 24 } as const
const widths = { book: 28, number: 10, title: 28, source: 32, lyrics: 48, numbered: 28, staff: 28 }

/** Each line has a row of its own: not every program makes a row as high as its text. */
const instructions: Record<string, string[]> = {
  诗集: ['请填写以下名称之一。导入到自己新建的诗集时不必填写。', ...localScoreBooks.map(id => hymnBooks[id]!)],
  首号: ['1 至 9999 的整数，同一诗集内不能重复。', '「赞美诗（新编）」附录中的短歌请填写「短歌1」「短歌2」等。'],
  歌名: ['必填。'],
  来源及印次: ['歌词或歌谱所依据的书名、版本和印次。导入到自己新建的诗集时可以不填。'],
  歌词: [
    '必填，整首写在同一个单元格内：一行一句，段与段之间空一行。',
    '在单元格内换行请按 Alt+Enter，Mac 请按 Option+Return。',
    '段名可以写在该段第一行的【】中，例如：',
    '【副歌】',
    '我要赞美，我要颂扬',
  ],
  '简谱图片、五线谱图片': [
    '可以不填。按页序填写图片的文件名，用逗号隔开，例如「晨光颂1.png，晨光颂2.png」。',
    '图片可以是 PNG、JPEG 或 WebP，导入时请与本文件一同选中。',
  ],
  导入: [
    '诗集中已有相同首号的诗歌时，导入的歌词和歌谱会取代原有的歌词和歌谱。',
    '导入到自己新建的诗集时，首号不能与其中已有的诗歌相同。',
    '只要有一首填写有误，整份文件都不会导入；改正后请重新导入。',
  ],
}

await writeExcelFile(
  [
    {
      sheet: sheetName,
      data: [Object.values(columns).map(value => ({ value, ...heading }))],
      columns: Object.keys(columns).map(name => ({ width: widths[name as keyof typeof widths] })),
      stickyRowsCount: 1,
    },
    {
      sheet: '填写说明',
      data: [
        ['栏目', '填写方法'].map(value => ({ value, ...heading })),
        ...Object.entries(instructions).flatMap(([name, lines]) => [
          [],
          ...lines.map((line, index) => [index === 0 ? { value: name, fontWeight: 'bold' as const } : null, line]),
        ]),
      ],
      columns: [{ width: 24 }, { width: 90 }],
    },
  ],
  { fontFamily: 'Microsoft YaHei', fontSize: 11 },
).toFile(resolve(import.meta.dirname, '../assets/hymn-import.xlsx'))
