/*
 * Holds the interface texts and the message table together from both sides. The first test gathers
 * the texts in the sources and lets the real runtime translate every page and template to English
 * in a browser; what is still Chinese afterwards lacks a row. The second test reads the area files
 * one by one and measures each row against its key. Both collect their findings in a list and
 * compare it with an empty one, so a single run names all of them.
 */
import { globSync, readFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { expect, test } from 'vitest'
import { openPart } from '../testing/browser.ts'
import { collectInterfaceTexts } from '../testing/interface-texts.ts'
import { speakInPage } from '../testing/language.ts'
import { programFaults } from './i18n/program-faults.ts'
import { messages } from './i18n-messages.ts'
import type { MessageRows } from './message-rows.ts'

const root = resolve(import.meta.dirname, '..')

/** One line for each file, so that everybody finds the own texts. */
function byFile(missing: { file: string; text: string }[]): string[] {
  const files = Map.groupBy(missing, ({ file }) => file)
  // A text that stands several times in one file is named once there.
  return [...files].map(([file, rows]) => `${file}: ${[...new Set(rows.map(({ text }) => text))].join(' | ')}`).sort()
}

test('every interface text has its row', async () => {
  const { texts, templates } = collectInterfaceTexts()
  const pages = globSync('pages/**/*.html', { cwd: root }).map(file => ({
    file,
    parts: [readFileSync(join(root, file), 'utf8')],
  }))

  // The real runtime translates all markup to English; what stays Chinese has no row.
  const { page, close } = await openPart('common/i18n.ts', {
    init: speakInPage('en'),
  })
  // This function runs in the browser, so it can't see the variables of the test: templates and
  // pages go in as plain data.
  const left = await page.evaluate(
    ({ templates, pages }) => {
      const { localizeStatic, uiHTML } = Reflect.get(window, 'part') as typeof import('./i18n.ts')
      const chinese = (markup: Document) => {
        const found: string[] = []
        for (const element of markup.querySelectorAll('*')) {
          if (element.closest('script, style, [translate="no"]')) continue
          // Only the text nodes directly in the element count; otherwise every ancestor would
          // report the same text again.
          const own = [...element.childNodes].filter(node => node.nodeType === Node.TEXT_NODE)
          const values = [...element.attributes].filter(({ name }) => !['content', 'download'].includes(name))
          found.push(...[...own, ...values].map(node => node.nodeValue?.trim() ?? ''))
        }
        return found.filter(text => /\p{Script=Han}/u.test(text))
      }
      const parse = (markup: string) => new DOMParser().parseFromString(markup, 'text/html')
      // The parts arrive as a bare array, while a tag function expects one with `raw`. The values
      // are numbered braces, so the parts 'a' and 'b' are joined by {0}, just as the key in the
      // table is written.
      return [
        ...templates.map(({ file, parts }) => ({
          file,
          texts: chinese(parse(uiHTML(Object.assign(parts, { raw: parts }), ...parts.map((_, n) => `{${n}}`)))),
        })),
        ...pages.map(({ file, parts: [markup = ''] }) => {
          const document = parse(markup)
          localizeStatic(document.documentElement)
          return { file, texts: chinese(document) }
        }),
      ]
    },
    { templates, pages },
  )
  await close()

  const isKnown = (text: string) => Object.hasOwn(messages, text) || programFaults.has(text)
  // A text also counts as known without its outer white space, because the lookup leaves that
  // aside.
  const missing = [
    ...texts.filter(({ text }) => !isKnown(text) && !isKnown(text.trim())),
    ...left.flatMap(({ file, texts }) => texts.map(text => ({ file, text }))),
  ]
  expect(byFile(missing), 'add these texts to common/messages/<your area>.ts').toEqual([])
})

// Characters that only simplified Chinese has: a traditional text that holds one was forgotten.
const simplified = /[这们时会过个设选项开关认说请没为与页边动应该现对经发见门问间长东车马鸟鱼终显颜体]/

test('every row fits its key', async () => {
  // Repeats are removed from the key but not from the row: a key with {0} twice needs a row with
  // {0} once. Sorting allows a translation to change the order of its values.
  const placeholders = (text: string) => text.match(/\{\d+\}/g)?.sort() ?? []
  // For '  取消\n' this gives two spaces, one line break and 2 lines.
  const shape = (text: string) => [text.match(/^\s*/)?.[0], text.match(/\s*$/)?.[0], text.split('\n').length]
  const faults: string[] = []
  const first = new Map<string, { file: string; row: string }>()
  for (const file of globSync('common/messages/*.ts', { cwd: root })) {
    const areas: Record<string, MessageRows> = await import(join(root, file))
    for (const [key, row] of Object.values(areas).flatMap(rows => Object.entries(rows))) {
      const fault = (text: string) => faults.push(`${file}: ${JSON.stringify(key)} ${text}`)
      const [traditional, english, korean] = row
      for (const text of row) {
        if (!text.trim()) fault('has an empty text')
        if (String(placeholders(text)) !== String([...new Set(placeholders(key))]))
          fault(`has other placeholders in ${text}`)
        if (String(shape(text)) !== String(shape(key))) fault(`has other white space or lines in ${text}`)
      }
      if (simplified.test(traditional)) fault(`has simplified characters in ${traditional}`)
      if (/\p{Script=Han}/u.test(english + korean)) fault('has Chinese in its English or Korean text')
      if (key.includes('岚光投影') && !(english + korean).includes('Velarion')) fault('lacks the product name')
      // Catches an area whose table was never spread into `messages`.
      if (!Object.hasOwn(messages, key)) fault('is missing in desktop/i18n-messages.ts')
      // Two areas may share a key only with equal rows, since in the merged table the later one
      // replaces the earlier.
      const other = first.get(key)
      if (other && other.row !== String(row)) fault(`reads differently in ${other.file}`)
      first.set(key, { file, row: String(row) })
    }
  }
  expect(faults).toEqual([])
})
