// The Chinese Union Version as a scripture text file: the marked-up source without its notes, with the rows and
// the characters of today's editions.
import { numberRows } from './sample.ts'

const verse = /<v id="\d+"\/>(.*?)<ve\/>/gs

/** Applied to all verses, one a line, in this order. */
const corrections: readonly (readonly [RegExp, string])[] = [
  // "Joined to the verse above."
  [/^(?:併於上節|并于上节)\n/gm, ''],
  // Notes and names of speakers. Notes in round brackets come second, since they may hold others.
  [/〔[^〕]*〕|［[^］]*］/g, ''],
  [/（[^（）\n]*(?:古卷|原文|或作)[^（）\n]*）/g, ''],
  // "Some manuscripts have here": what they have stays.
  [/有古卷在此有：?/g, ''],
  // An opening mark belongs to the words after it.
  [/([（「])\n/g, '\n$1'],
  // Revelation 12:18 stands at the end of the verse before.
  [/(?=那(?:時龍就站|时龙就站))/g, '\n'],
  // Misprints of the source.
  [/([，。])[，。；]/g, '$1'],
  // The exclamation, but not the last syllable of a name.
  [/(?<!安提|何西|挪|普|洗[魯鲁])阿(?=\p{P})/gu, '啊'],
  [/𤏲/g, '着'],
  // A few verses differ from all others.
  [/上帝/g, '神'],
]

const psalmTitle = /^(PSA \d+:1(?:-\d+)? )（[^）]*）/gm

/** What the simplified source still writes in the traditional way, each with its simplified form. */
const simplified = new Map(
  `「“ 」” 『‘ 』’ 牠它 彀够 窰窑 稭秸 櫺棂 餂舔 𫈟陈 䍁繸 蹧糟 咷啕 麅狍 啣衔 羢绒 銲焊 𫗪喂 𨱔鐏 諠喧 杴锨`
    .split(' ')
    .map(pair => [...pair] as [string, string]),
)

/** Where 神 is no name of God, by the words around it. The first phrase that fits counts. */
const otherGods = `
  萬神之神 山神 神是山神 神人 神蹟 別神 神像 萬神 邦神 假神 精神 神的廟 無的神 邦的神 些神 女神 諸神 憎的神 神巴
  聖神 些國的神 何神 個神 己神 無之神 神』 造的神 鬼神 不是神。 列國的神 有真神 的神行 神不守 勞神 奉他們的神 心神
  神基 神尼 神性 神或 虛神 麼神 認識的神 「有神 及地的神。 可有別的神 從他們的神 拔的神 為神， 的神燒 益的神
  眼傳神 神可比 神大袞 神明重 神的數 神的規 神，也不敬 神，有 自比神 音的神 頭的神 不是神！ 不是神， 告你們神
  己的神， 捫人的神 華是活神 。他們的神 他們的神說 坐神 家神 拜他們的神 新神 死神 番神 眾神 神咒 神堂 神子 神弄
  神星 神更 神氣 神羞 神語 神銀 神，或者神 那神 「我們的神將 神、摩押的神 之神， 了一神 人之神 住使神 作的神
  信真神 像神的 切的神 原的神 及的神 多的神 奉神和 它是神 居的神 巴的神 慕的神 拜的神 擇的神 是神」 有神從 有神與
  東的神 活神起 為神」 照我神 瓦的神 的真神 的神除 神、西 神也不 神獻祭 神的庫 神的起 神的金 神能已 神，離 神，顯
  聞的神 能之神 製造神 邊的神 障的神 非真神 頭有神 了他的神 人的神呢 來不是神 供奉的神 們是神。 們是神， 們的神能
  切稱為神 呢？神的 國民的神 天地的神 奉的神呢 奉神的各 所有的神 是神的聲 是神；我 有稱為神 王的神幫 的神；這
  真神，也 神就是自 神立約。 神，並你 顯應的神 壞他們的神 己的神。他 畏他們的神 祖的神，也 神，他們所 與他們的神
  土為他們的神 因你是我的神。」`
  .trim()
  .split(/\s+/)

function simplify(text: string): string {
  const characters = new RegExp(`[${[...simplified.keys()].join('')}]`, 'gu')
  return text.replaceAll('甚么', '什么').replace(characters, character => simplified.get(character)!)
}

function nameGod(text: string): string {
  return text.replace(new RegExp(`${otherGods.join('|')}|神`, 'g'), found => (found === '神' ? '上帝' : found))
}

export function chineseText(id: 'cuvs' | 'cuvt', source: string): string {
  let verses = [...source.matchAll(verse)].map(([, text]) => text).join('\n')
  for (const [wrong, right] of corrections) verses = verses.replace(wrong, right)
  const text = numberRows(id, verses.split('\n')).replace(psalmTitle, '$1')
  return id === 'cuvs' ? simplify(text) : nameGod(text)
}
