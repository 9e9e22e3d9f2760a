// Collects the interface texts of the source: what a user may read and what the message table must hold.
import { globSync, readFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { parseSync, Visitor } from 'rolldown/utils'

const root = resolve(import.meta.dirname, '..')

interface InterfaceText {
  file: string
  text: string
}

export interface InterfaceTexts {
  /** Texts that the code shows, throws or hands on. */
  texts: InterfaceText[]
  /** The literal parts of each markup template. */
  templates: { file: string; parts: string[] }[]
}

const areas =
  '{account,assistant,common,console,desktop,editor,hymns,media,output,presentations,scripture,slides,stage}'

/** Files of each area whose Chinese is content or pattern and never an interface text. */
const content: Record<string, string[]> = {
  common: [
    'messages/*',
    // Each language by its own name.
    'i18n/languages.ts',
    'i18n/program-faults.ts',
  ],
  scripture: [
    // Names of books and editions, in the language of their text.
    'bible-editions.ts',
    'book-table.ts',
    'i18n-book-names.ts',
    // What people type and say.
    'notation.ts',
  ],
  hymns: [
    // Titles of hymnals, and what is stored or stands in files.
    'library/hymnals.ts',
    'library/content-words.ts',
  ],
  desktop: [
    // Written to the error stream alone.
    'hymns/hymn-assets/store.ts',
  ],
  slides: [
    'slide-shapes/icon-keywords.ts',
    // Pages for the audience to start from.
    'slide-template-catalog/pages.ts',
    'slide-objects/page-words.ts',
  ],
  presentations: [
    // Names of fonts in files.
    'pptx-import/font-names.ts',
    // Characters that PDFs write as others.
    'pdf-elements/radicals.ts',
  ],
  account: [
    // The sign-in speaks a language of its own, and knows what the service answers by its words.
    'desktop-auth/texts.ts',
    'desktop-auth/texts/*',
    'desktop-auth/service-answers.ts',
  ],
}
const contentFiles = Object.entries(content).flatMap(([area, files]) => files.map(file => `${area}/${file}`))

const hasChinese = (text: string) => /\p{Script=Han}/u.test(text)

export function collectInterfaceTexts(): InterfaceTexts {
  const found: InterfaceTexts = { texts: [], templates: [] }
  for (const file of globSync(`${areas}/**/*.{ts,tsx}`, { cwd: root, exclude: ['**/*.test.ts', ...contentFiles] })) {
    const { program, errors } = parseSync(file, readFileSync(join(root, file), 'utf8'), {
      lang: file.endsWith('x') ? 'tsx' : 'ts',
    })
    if (errors.length) throw new Error(`${file}: ${errors[0]?.message}`)
    const logged = new Set<unknown>()
    const add = (parts: string[]) => {
      if (!parts.some(hasChinese)) return
      if (parts.some(part => part.includes('</'))) found.templates.push({ file, parts })
      else found.texts.push(...parts.filter(hasChinese).map(text => ({ file, text })))
    }
    new Visitor({
      CallExpression({ callee, arguments: [first] }) {
        const { type } = callee
        if (type === 'MemberExpression' && callee.object.type === 'Identifier' && callee.object.name === 'console') {
          logged.add(first)
        }
      },
      Literal(literal) {
        if (!logged.has(literal) && typeof literal.value === 'string') add([literal.value])
      },
      TemplateLiteral(template) {
        if (!logged.has(template)) add(template.quasis.map(part => part.value.cooked ?? ''))
      },
    }).visit(program)
  }
  return found
}
