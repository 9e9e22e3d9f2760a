/*
 * Checks how typed and spoken references are read, and how search keys are made. The parser looks
 * places up in the books' installed chapters, which all tests here share, so the order counts: the
 * first test needs books without an edition, and later ones install the sample. Long tables of
 * input are compared as a whole, so one run shows every case that differs.
 */
import { expect, test } from 'vitest'
import { sampleText } from '../scripts/texts/sample.ts'
import { installBibleEdition } from './bible-versions.ts'
import { bookNames, books, normalizeText, parseBible, parseReference, reference, spokenReference } from './scripture.ts'

/**
 * Folds the parser's result into one string: the message for a failure, the label for a passage,
 * the book's id for a book alone. Undefined means that the input was not taken for a reference.
 */
function read(input: string): string | undefined {
  const found = parseReference(input)
  if (!found) return undefined
  if (found.error !== undefined) return found.error
  return found.start ? reference(found.start, found.end) : found.book.id
}

const badForm = '试试「约 3:16」或「约 3 16 18」。'
const noPassage = '找不到这个经文范围，请检查章号和节号。'

test('a book is known before an edition is installed, a place in it is not', () => {
  for (const name of ['罗马书', '羅馬書', 'Romans', 'ROM', 'rom', '로마서', 'luomashu']) expect(read(name)).toBe('ROM')
  // The form is right and the book is known, but it has no chapters yet, so the message is about
  // the passage, not the form.
  expect(read('罗马书 8:28')).toBe(noPassage)
})

test('references are read as people type and say them', () => {
  installBibleEdition(parseBible(sampleText('cuvs')))
  const cases: Record<string, string | undefined> = {
    '约 3 16 18': '约翰福音 3:16–18',
    约翰福音三章十六节: '约翰福音 3:16',
    'John 3:16-18': '约翰福音 3:16–18',
    '요 3:16': '约翰福音 3:16',
    '요한복음 3장 16절': '约翰福音 3:16',
    '1 John 1 9': '约翰一书 1:9',
    '约一1:9': '约翰一书 1:9',
    '約壹 1:9': '约翰一书 1:9',
    '約翰貳書 1:3': '约翰二书 1:3',
    '約參 1:2': '约翰三书 1:2',
    '啟 21:4': '启示录 21:4',
    啟示錄: 'REV',
    约一章五节: '约翰福音 1:5',
    诗篇第二十三篇: '诗篇 23:1–6',
    诗篇一百一十九篇一百零五节: '诗篇 119:105',
    诗篇一一九篇一零五节: '诗篇 119:105',
    'shi 23': '诗篇 23:1–6',
    'shishiji 2:1': '士师记 2:1',
    创世记1章1节至3节: '创世记 1:1–3',
    '约3:36-4:2': '约翰福音 3:36–4:2',
    '约３：１６～１８': '约翰福音 3:16–18',
    // As copied from a message: signs that nobody sees stand around the words and in them.
    '\u200e约\u200b 3 18\u200b': '约翰福音 3:18',
    'song of solomon 1:1': '雅歌 1:1',
    // Verses 20 and 21 are one row.
    '民 1:21': '民数记 1:20–21',
    '民 1:20-21': '民数记 1:20–21',
    '民 1:21-20': noPassage,
    约三16: noPassage,
    '约 3:18-16': noPassage,
    '约 0:1': noPassage,
    '创1-2': badForm,
    '约3:16-': badForm,
    '约3:16 爱': badForm,
    '约3.16': badForm,
    '시편 23편': badForm,
    'Psalm 23': undefined,
    神爱世人: undefined,
    '3:16': undefined,
    '': undefined,
  }
  expect(Object.fromEntries(Object.keys(cases).map(input => [input, read(input)]))).toEqual(cases)
})

test('every name of every book leads to each of its chapters, in every notation', () => {
  installBibleEdition(parseBible(sampleText('cuvs')))
  // Takes 0 to 9 only, as it picks one character by position.
  const digit = (number: number) => '零一二三四五六七八九'[number]!
  // Writes numbers below 1000: 119 becomes 一百一十九, 105 becomes 一百零五 with 零 for the empty tens, and
  // 23 becomes 二十三. Below 100 a single ten has no digit before it, so 12 is 十二.
  function chinese(number: number): string {
    const [hundreds, tens, ones] = [Math.floor(number / 100), Math.floor(number / 10) % 10, number % 10]
    if (hundreds) return `${digit(hundreds)}百${tens ? `${digit(tens)}十` : ones ? '零' : ''}${ones ? digit(ones) : ''}`
    return `${tens > 1 ? digit(tens) : ''}${tens ? '十' : ''}${ones ? digit(ones) : ''}`
  }
  // Each notation names the chapter alone or its first verse, so all of them must lead to the same
  // start.
  const notations = (chapter: number) => [
    `${chapter}`,
    ` ${chapter}:1`,
    ` ${chapter} 1`,
    `${chapter}章1节`,
    ` ${chapter}장 1절`,
    `第${chinese(chapter)}章`,
    `${chinese(chapter)}章一节`,
    `${chinese(chapter)}篇`,
    // Long numbers are also read digit by digit.
    ...(chapter > 99 ? [`${[...String(chapter)].map(one => digit(Number(one))).join('')}篇一节`] : []),
  ]
  const wrong: string[] = []
  for (const book of books) {
    // The two lists may share names; the set tries each once.
    for (const name of new Set([...book.aliases, ...bookNames[book.id]!])) {
      for (const chapter of book.chapters.keys()) {
        for (const notation of notations(chapter)) {
          const start = parseReference(name + notation)?.start
          // Compared as the same object, so a verse with equal text from another place would not
          // pass.
          if (start !== book.chapters.get(chapter)![0]) wrong.push(name + notation)
        }
      }
    }
  }
  // Failures are collected first, so the report lists every name and notation that went wrong.
  expect(wrong).toEqual([])
})

test('a spoken request is cut down to its reference', () => {
  const cases: Record<string, string> = {
    '请帮我打开《约翰福音》3 16。': '约翰福音 3:16',
    '我们来看诗篇 23 篇吧！': '诗篇 23 篇',
    麻煩你翻到羅馬書八章28節谢谢: '羅馬書八章28節',
    '约 3 16 18': '约 3:16-18',
    '3 16': '3 16',
  }
  for (const [input, expected] of Object.entries(cases)) expect(spokenReference(input)).toBe(expected)
})

test('a search key keeps letters and symbols only', () => {
  // Full-width Ｈ becomes a small h, while blanks, punctuation, the soft hyphen and the invisible
  // marks go. The signs + and ~ count as symbols, not punctuation, and stay.
  expect(normalizeText('你好，\u200b世\u00ad界！ Ｈello\t“a+b”~\u200e')).toBe('你好世界helloa+b~')
})

test('a verse is found by what people in Taiwan type, and simplified texts keep their characters', () => {
  const typed = '為什麼站在那裡望著天 恆久忍耐 吃喝 燈台 污穢 汙穢 奧秘 嘆息'
  const written = '為甚麼站在那裏望着天 恒久忍耐 喫喝 燈臺 污穢 污穢 奧祕 歎息'
  // Both sides pass through the same function, so the test asks only that the variants meet, not
  // which form is kept.
  expect(normalizeText(typed)).toBe(normalizeText(written))
  expect(normalizeText('为什么吃')).toBe('为什么吃')
})
