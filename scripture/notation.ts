// How people write and say places in the Bible: numerals, signs and words in Chinese and Korean.

const numerals = '零〇一二两三四五六七八九十百'

/** What follows a book is a place in it only when it begins like this. */
export const placeStart = new RegExp(`^第?[0-9${numerals}]`)

/** Such a name, as 约二, may have taken the first digit of a number: 约二十章 is John 20. */
export const endsInNumeral = (name: string): boolean => numerals.includes(name.at(-1)!)
export const beginsWithTens = (place: string): boolean => /^[十百]/.test(place)

const digits = '零一二三四五六七八九'

/** The value of a run of Chinese numerals. Without tens and hundreds its digits are read one by one. */
function readChineseNumber(text: string): number {
  const characters = [...text.replaceAll('两', '二').replaceAll('〇', '零')]
  if (!/[十百]/.test(text)) return Number(characters.map(character => digits.indexOf(character)).join(''))
  let total = 0
  let pending = 0
  for (const character of characters) {
    if (character === '十' || character === '百') {
      total += (pending || 1) * (character === '十' ? 10 : 100)
      pending = 0
    } else {
      pending = digits.indexOf(character)
    }
  }
  return total + pending
}

const chineseNumber = new RegExp(`[${numerals}]+`, 'g')

/** Chapter and verses as people write them, in the form `3:16-4:2`. */
export function readPlace(text: string): string {
  return text
    .replace(chineseNumber, run => String(readChineseNumber(run)))
    .replace(/[–—~～至到]/g, '-')
    .replaceAll('第', '')
    .replace(/[章篇장]/g, ':')
    .replace(/[节節절]/g, '')
    .replace(/:$/, '')
}

const opening = /^(?:(?:麻烦|麻煩|请|請|帮我|幫我|我们|我們)(?:你|大家)?\s*)+/
const command = /^(?:打开|打開|查找|投屏|显示|顯示|读一下|讀一下|来看|來看|翻到|看)\s*/
const title = /^《([^》]*)》/
const closing = /(?:吧|谢谢)?[。!.?]*$/

/** What is left of a spoken request without the words around the place. */
export const withoutSpokenWords = (text: string): string =>
  text.normalize('NFKC').trim().replace(opening, '').replace(command, '').replace(title, '$1').replace(closing, '')

/** Two forms of one character. People type the one where a traditional text has the other; simplified texts have one. */
const characterForms = '裡裏 著着 恆恒 喫吃 汙污 臺台 饑飢 蹟跡 纔才 歎嘆 祕秘 兇凶 羨羡'
const sameCharacter = new Map(characterForms.split(' ').map(([one, other]) => [one, other]))
const otherForm = new RegExp(`[${[...sameCharacter.keys()].join('')}]`, 'g')

/** For finding words, however they are written. */
export const inOneForm = (text: string): string =>
  text
    .replace(otherForm, form => sameCharacter.get(form)!)
    // Not 什 alone: simplified texts are full of it.
    .replaceAll('什麼', '甚麼')
