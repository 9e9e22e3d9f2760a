// Writes the Excel template for own hymns: `node pictures/hymn-import.ts`. It is kept in the project, so no build
// needs this.
import { resolve } from 'node:path'
import writeExcelFile from 'write-excel-file/node'
import { pageLocale } from '../common/i18n/translate.ts'
import type { Language } from '../common/i18n.ts'
import { columns, sheetName } from '../hymns/library/content-words.ts'
import { builtInBookLabel, hymnBooks, localScoreBooks } from '../hymns/library/hymnals.ts'

/**
 * Builds a workbook of two sheets and writes it to the assets folder as soon as the module is run.
 * The first sheet holds nothing but the headings that the library's own column list provides, the
 * second explains them in four languages. The explanations are kept as rows of four texts whose
 * position decides the language, and they are flattened into sheet rows at the end. Names of
 * hymnals come from the program's own labels, read by switching the page's language while the rows
 * are built.
 */
const heading = { fontWeight: 'bold', backgroundColor: '#e6f4ff', alignVertical: 'center', height: 24 } as const
/**
 * Keyed like the column list of the library. The cast where it is read silences the type check, so
 * a column added there needs its width entered here by hand.
 */
const widths = { book: 28, number: 10, title: 28, source: 32, lyrics: 48, numbered: 28, staff: 28 }

/** In simplified and traditional Chinese, English and Korean. */
type Row = readonly [string, string, string, string]

/**
 * For texts that need no translation. It also serves further down with an empty text, just to get
 * one entry for each of the four languages.
 */
const inAllLanguages = (text: string): Row => [text, text, text, text]

/**
 * The first name is taken straight from the book list, since it is the one that people are told to
 * copy; the other three are only there to recognise the book by. Each id passed in must therefore
 * have an entry in hymnBooks.
 */
function hymnalNames(id: string): Row {
  const nameIn = (language: Language) => {
    // The label function takes no language, so the shared setting has to be changed right before
    // each call. It stays on the last one, Korean, afterwards.
    pageLocale().language = language
    return builtInBookLabel(id)
  }
  return [hymnBooks[id]!, nameIn('zh-TW'), nameIn('en'), nameIn('ko')]
}

/** The titles of the columns are copied, so they stay Chinese; what they mean is said in each language. */
const instructions: Record<string, Row[]> = {
  诗集: [
    [
      '请填写以下名称之一。导入到自己新建的诗集时不必填写。',
      '詩集：請複製 B 欄的簡體名稱之一。匯入到自己新增的詩集時不必填寫。',
      'Hymnal: copy one of the Chinese names in column B. Leave it empty when you import into a hymnal of your own.',
      '찬양집: B열의 중국어 이름 가운데 하나를 복사하세요. 직접 만든 찬양집으로 가져올 때는 비워 두세요.',
    ],
    ...localScoreBooks.map(hymnalNames),
    [
      '不能导入到「自建诗歌」。请先用「新建诗集…」建立自己的诗集并打开它，再选「导入到此诗集…」；这时可填写它的名称，也可以留空。',
      '不能匯入到「自建詩歌」。請先用「新增詩集…」建立自己的詩集並開啟它，再選「匯入到此詩集…」；這時可填寫它的名稱，也可以留空。',
      'Nothing can be imported into “My hymns”. First make a hymnal of your own with “New hymnal…” and open it, then choose “Import into this hymnal…”. Here you can then enter its name, or nothing.',
      '‘내 찬양’으로는 가져올 수 없습니다. 먼저 ‘새 찬양집…’으로 찬양집을 만들어 연 다음 ‘이 찬양집으로 가져오기…’를 고르세요. 그때는 이 칸에 그 이름을 쓰거나 비워 두세요.',
    ],
  ],
  首号: [
    [
      '1 至 9999 的整数，同一诗集内不能重复。',
      '編號：1 至 9999 的整數，同一詩集內不能重複。',
      'Number: from 1 to 9999, each only once in a hymnal.',
      '번호: 1부터 9999까지의 정수이며, 한 찬양집에서 겹칠 수 없습니다.',
    ],
    [
      '「赞美诗（新编）」附录中的短歌请填写「短歌1」「短歌2」等。',
      '「讚美詩（新編）」附錄中的短歌請填寫「短歌1」「短歌2」等。',
      'For the short songs in the appendix of 赞美诗（新编）, enter 短歌1, 短歌2 and so on.',
      '赞美诗（新编） 부록의 짧은 찬양은 短歌1, 短歌2처럼 입력하세요.',
    ],
  ],
  歌名: [['必填。', '歌名：必填。', 'Title: required.', '제목: 꼭 입력하세요.']],
  来源及印次: [
    [
      '歌词或歌谱所依据的书名、版本和印次。导入到自己新建的诗集时可以不填。',
      '來源及印次：歌詞或歌譜所依據的書名、版本和印次。匯入到自己新增的詩集時可以不填。',
      'Source: the book, edition and printing that the lyrics or scores come from. Optional for a hymnal of your own.',
      '출처: 가사나 악보가 실린 책의 이름, 판, 쇄. 직접 만든 찬양집으로 가져올 때는 비워 두어도 됩니다.',
    ],
  ],
  歌词: [
    [
      '必填，整首写在同一个单元格内：一行一句，段与段之间空一行。',
      '歌詞：必填，整首寫在同一個儲存格內：一行一句，段落之間空一行。',
      'Lyrics: required, the whole hymn in one cell, with an empty line between the sections.',
      '가사: 꼭 입력하세요. 한 곡을 한 셀에 쓰고, 단락 사이는 한 줄 띄웁니다.',
    ],
    [
      '在单元格内换行请按 Alt+Enter，Mac 请按 Option+Return。',
      '在儲存格內換行請按 Alt+Enter，Mac 請按 Option+Return。',
      'For a new line inside the cell press Alt+Enter, on a Mac Option+Return.',
      '셀 안에서 줄을 바꾸려면 Alt+Enter, Mac에서는 Option+Return을 누르세요.',
    ],
    [
      '段名可以写在该段第一行的【】中，例如：',
      '段名可以寫在該段第一行的【】中，例如：',
      'A section’s name can stand in 【】 on its first line, for example:',
      '단락 이름은 단락 첫 줄의 【】 안에 쓸 수 있습니다. 예:',
    ],
    ['【副歌】', '【副歌】', '【Chorus】', '【후렴】'],
    ['我要赞美，我要颂扬', '我要讚美，我要頌揚', 'I will praise, I will sing', '내가 찬양하리, 내가 노래하리'],
  ],
  '简谱图片、五线谱图片': [
    [
      '可以不填。按页序填写图片的文件名，用逗号隔开，例如：',
      '簡譜圖片、五線譜圖片：可以不填。依頁序填寫圖片的檔案名稱，用逗號隔開，例如：',
      'Pictures of the score in numbered and in staff notation: optional. Enter their file names in the order of the pages, with commas between them, for example:',
      '숫자 악보 그림, 오선 악보 그림: 비워 두어도 됩니다. 그림의 파일 이름을 페이지 순서대로 쉼표로 나누어 쓰세요. 예:',
    ],
    inAllLanguages('晨光颂1.png，晨光颂2.png'),
    [
      '图片可以是 PNG、JPEG 或 WebP，导入时请与本文件一同选中。',
      '圖片可以是 PNG、JPEG 或 WebP，匯入時請與本檔案一同選取。',
      'The pictures can be PNG, JPEG or WebP. Choose them together with this file when you import it.',
      '그림은 PNG, JPEG 또는 WebP이며, 가져올 때 이 파일과 함께 선택하세요.',
    ],
  ],
  导入: [
    [
      '诗集中已有相同首号的诗歌时，导入的歌词和歌谱会取代原有的歌词和歌谱。',
      '匯入：詩集中已有相同編號的詩歌時，匯入的歌詞和歌譜會取代原有的歌詞和歌譜。',
      'Import: where the hymnal has a hymn of the same number, the new lyrics and scores replace the old ones.',
      '가져오기: 찬양집에 같은 번호의 찬양이 있으면 새 가사와 악보가 기존 것을 대신합니다.',
    ],
    [
      '导入到自己新建的诗集时，首号不能与其中已有的诗歌相同。',
      '匯入到自己新增的詩集時，編號不能與其中已有的詩歌相同。',
      'In a hymnal of your own, the numbers must be new.',
      '직접 만든 찬양집에서는 이미 있는 번호를 쓸 수 없습니다.',
    ],
    [
      '只要有一首填写有误，整份文件都不会导入；改正后请重新导入。',
      '只要有一首填寫有誤，整份檔案都不會匯入；改正後請重新匯入。',
      'If one hymn has a mistake, nothing is imported. Correct it and import the file again.',
      '한 곡이라도 잘못되면 파일 전체를 가져오지 않습니다. 고친 다음 다시 가져오세요.',
    ],
  ],
}

/**
 * Width of the four text columns in the sheet and also the basis for heightOf, so that changing it
 * keeps the row heights in step.
 */
const textWidth = 44
const lineHeight = 17

/** Not every program makes a row as high as its text. */
function heightOf(row: Row): number {
  // Characters from U+1100 upwards, among them Chinese and Korean, count as two, and a line is
  // taken to hold 40 instead of 44 to leave some room. Fifty Chinese characters count as 100,
  // which makes 3 lines and a height of 51. The longest of the four texts decides for the row.
  // Line breaks inside a text are not counted, so a text that has them would need more height than
  // this gives.
  const lines = row.map(text =>
    Math.ceil((text.length + (text.match(/[\u1100-\uffff]/g)?.length ?? 0)) / (textWidth - 4)),
  )
  return Math.max(...lines) * lineHeight
}

// Headings and widths are both read from columns, one by its values and one by its keys; as these
// come in the same order, each width meets its own heading.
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
        ['栏目', '填写方法', '填寫方法', 'How to fill it in', '입력 방법'].map(value => ({ value, ...heading })),
        ...Object.entries(instructions).flatMap(([name, rows]) => [
          [],
          ...rows.map((row, index) => {
            // Every cell of a row gets the same height, that of its longest translation.
            const look = { wrap: true, alignVertical: 'top', height: heightOf(row) } as const
            // The name of a section stands only beside its first row. The rows after it carry null
            // in that place, because leaving the cell out would move the four languages one column
            // to the left.
            const title = index === 0 ? { value: name, fontWeight: 'bold' as const, ...look } : null
            return [title, ...row.map(value => ({ value, ...look }))]
          }),
        ]),
      ],
      columns: [{ width: 14 }, ...inAllLanguages('').map(() => ({ width: textWidth }))],
      stickyRowsCount: 1,
      stickyColumnsCount: 1,
    },
  ],
  { fontFamily: 'Microsoft YaHei', fontSize: 11 },
).toFile(resolve(import.meta.dirname, '../assets/hymn-import.xlsx'))
