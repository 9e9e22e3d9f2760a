// The canon of 66 books. A page has one table: the edition it installs puts its verses into the chapters.

import type { Book } from '../common/frames/scripture.ts'
import { getLanguage } from '../common/i18n.ts'
import { bookNames } from './i18n-book-names.ts'

/**
 * Splits the canon by position: `books` marks a row 'old' when its zero-based place is below this
 * number. Row 38, MAL, is the last old one and row 39, MAT, the first new one. The split rests on
 * the order of the `canon` rows alone, so moving a row across this border or inserting one before
 * it changes testaments without a type error.
 */
const oldTestamentBooks = 39

/** Id, full and short name in simplified Chinese, further aliases. */
const canon: readonly (readonly [id: string, name: string, short: string, aliases: string])[] = [
  ['GEN', '创世记', '创', 'Gen chuangshiji chuang'],
  ['EXO', '出埃及记', '出', 'Exod chuaijiji chu'],
  ['LEV', '利未记', '利', 'Lev liweiji li'],
  ['NUM', '民数记', '民', 'Num minshuji min'],
  ['DEU', '申命记', '申', 'Deut shenmingji shen'],
  ['JOS', '约书亚记', '书', 'Josh yueshuyaji shu'],
  ['JDG', '士师记', '士', 'Judg shishiji'],
  ['RUT', '路得记', '得', 'Ruth ludeji de'],
  ['1SA', '撒母耳记上', '撒上', '1Sam samuerjishang sashang'],
  ['2SA', '撒母耳记下', '撒下', '2Sam samuerjixia saxia'],
  ['1KI', '列王纪上', '王上', '1Kgs liewangjishang wangshang'],
  ['2KI', '列王纪下', '王下', '2Kgs liewangjixia wangxia'],
  ['1CH', '历代志上', '代上', '1Chr lidaizhishang daishang'],
  ['2CH', '历代志下', '代下', '2Chr lidaizhixia daixia'],
  ['EZR', '以斯拉记', '拉', 'Ezra yisilaji la'],
  ['NEH', '尼希米记', '尼', 'Neh niximiji ni'],
  ['EST', '以斯帖记', '斯', 'Esth yisitieji si'],
  ['JOB', '约伯记', '伯', 'Job yueboji yuebo bo'],
  ['PSA', '诗篇', '诗', 'Ps Psalms shipian shi'],
  ['PRO', '箴言', '箴', 'Prov zhenyan zhen'],
  ['ECC', '传道书', '传', 'Eccl chuandaoshu chuan'],
  ['SOL', '雅歌', '歌', 'Song yage ge'],
  ['ISA', '以赛亚书', '赛', 'Isa yisaiyashu sai'],
  ['JER', '耶利米书', '耶', 'Jer yelimishu ye'],
  ['LAM', '耶利米哀歌', '哀', 'Lam yelimiaige ai'],
  ['EZE', '以西结书', '结', 'Ezek yixijieshu jie'],
  ['DAN', '但以理书', '但', 'Dan danyilishu dan'],
  ['HOS', '何西阿书', '何', 'Hos hexiashu he'],
  ['JOE', '约珥书', '珥', 'Joel yueershu er'],
  ['AMO', '阿摩司书', '摩', 'Amos amosishu mo'],
  ['OBA', '俄巴底亚书', '俄', 'Obad ebadiyashu e'],
  ['JON', '约拿书', '拿', 'Jonah yuenashu na'],
  ['MIC', '弥迦书', '弥', 'Mic mijiashu mi'],
  ['NAH', '那鸿书', '鸿', 'Nah nahongshu hong'],
  ['HAB', '哈巴谷书', '哈', 'Hab habagushu ha'],
  ['ZEP', '西番雅书', '番', 'Zeph xifanyashu fan'],
  ['HAG', '哈该书', '该', 'Hag hagaishu gai'],
  ['ZEC', '撒迦利亚书', '亚', 'Zech sajialiyashu'],
  ['MAL', '玛拉基书', '玛', 'Mal malajishu ma'],
  ['MAT', '马太福音', '太', 'Matt Matthew mataifuyin matai tai'],
  ['MAR', '马可福音', '可', 'Mark Mk makefuyin make ke'],
  ['LUK', '路加福音', '路', 'Luke Lk lujiafuyin lujia lu'],
  ['JOH', '约翰福音', '约', 'John Jn yuehanfuyin yuehan yue'],
  ['ACT', '使徒行传', '徒', 'Acts shituxingzhuan tu'],
  ['ROM', '罗马书', '罗', 'Rom luomashu luo'],
  ['1CO', '哥林多前书', '林前', '1Cor gelinduoqianshu linqian'],
  ['2CO', '哥林多后书', '林后', '2Cor gelinduohoushu linhou'],
  ['GAL', '加拉太书', '加', 'Gal jialataishu jia'],
  ['EPH', '以弗所书', '弗', 'Eph yifusuoshu fu'],
  ['PHI', '腓立比书', '腓', 'Phil feilibishu fei'],
  ['COL', '歌罗西书', '西', 'Col geluoxishu xi'],
  ['1TH', '帖撒罗尼迦前书', '帖前', '1Thess tiesaluonijiaqianshu tieqian'],
  ['2TH', '帖撒罗尼迦后书', '帖后', '2Thess tiesaluonijiahoushu tiehou'],
  ['1TI', '提摩太前书', '提前', '1Tim timotaiqianshu tiqian'],
  ['2TI', '提摩太后书', '提后', '2Tim timotaihoushu tihou 提摩太后書'],
  ['TIT', '提多书', '多', 'Titus tiduoshu duo'],
  ['PHM', '腓利门书', '门', 'Phlm feilimenshu men'],
  ['HEB', '希伯来书', '来', 'Heb xibolaishu lai'],
  ['JAM', '雅各书', '雅', 'Jas yageshu'],
  ['1PE', '彼得前书', '彼前', '1Pet bideqianshu biqian'],
  ['2PE', '彼得后书', '彼后', '2Pet bidehoushu bihou'],
  ['1JO', '约翰一书', '约一', '1John 约壹 yuehanyishu yueyi 約壹 約翰壹書'],
  ['2JO', '约翰二书', '约二', '2John 约贰 yuehanershu yueer 約貳 約翰貳書'],
  ['3JO', '约翰三书', '约三', '3John 约叁 yuehansanshu yuesan 約參 約翰參書'],
  ['JUD', '犹大书', '犹', 'Jude youdashu you'],
  ['REV', '启示录', '启', 'Rev Revelation qishilu qi 啟 啟示錄'],
]

/** In canonical order. */
export const books: readonly Book[] = canon.map(([id, name, short, aliases], position) => ({
  id,
  name,
  short,
  testament: position < oldTestamentBooks ? 'old' : 'new',
  aliases: [id, name, short, ...aliases.split(' ')],
  chapters: new Map(),
}))

/**
 * Holds the same Book objects as `books`, not copies, so chapters put into a book through one are
 * seen through the other. Lookup takes the exact id, upper case included: 'GEN' finds Genesis,
 * while 'Gen' is an alias and gives undefined. Ids have to stay unique, since a repeated one would
 * silently leave just the later book in the map.
 */
export const bookById: ReadonlyMap<string, Book> = new Map(books.map(book => [book.id, book]))

/** Where a language's full name stands in `bookNames`; the short one follows. */
const nameColumns: Partial<Record<string, number>> = { 'zh-TW': 0, en: 2, ko: 4 }

/** The book's name in a language; simplified Chinese stands in for every language without names. */
export function bookNameIn(language: string, book: Pick<Book, 'id' | 'name' | 'short'>, compact = false): string {
  // The compact name sits one cell after the full one: 'en' reads cell 2, or 3 when compact, and
  // 'ko' reads 4 or 5. The test below compares with undefined because column 0, for 'zh-TW', is
  // valid and would fail a truthiness check. Tags match exactly, so 'en-US' has no column and gets
  // the simplified Chinese name. When a language has a column but the book's row or cell is
  // absent, the full `book.name` is returned, even for a compact request.
  const column = nameColumns[language]
  if (column === undefined) return compact ? book.short : book.name
  return bookNames[book.id]?.[column + (compact ? 1 : 0)] ?? book.name
}

/** The book's name in the interface language. */
export const bookName = (book: Pick<Book, 'id' | 'name' | 'short'>, compact = false): string =>
  bookNameIn(getLanguage(), book, compact)
