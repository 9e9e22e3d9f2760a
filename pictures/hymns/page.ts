// Lays the pages of one song out, in a page that has the engraver loaded.
import { creditsOf, type Hymn, readStanzas } from './hymn.ts'
import { writeNotation } from './notation.ts'

interface Engraver {
  tosvg(name: string, text: string): void
  draw_meter(): void
}

/** What the engraver's scripts put into the page. */
declare const abc2svg: {
  Abc: new (user: {
    img_out(markup: string): void
    errmsg(message: string): void
    read_file(name: string): string
  }) => Engraver
}

export interface SongPages {
  number: string
  hymn: Hymn
  isBilingual: boolean
}

/** A song that is higher is spread over several pages. */
const pageHeight = 1750

const format = `
%%pagewidth 1600px
%%leftmargin 64px
%%rightmargin 64px
%%topmargin 0
%%botmargin 0
%%pagescale 1.9
%%stretchlast 1
%%maxshrink .9
%%musicspace 0
%%topspace 0
%%sysstaffsep 14
%%vocalfont "Noto Sans CJK SC" 20
%%annotationfont "Noto Sans CJK SC" 13
`

/** How far the engraver moves a character to the left when a punctuation mark follows it. */
const punctuationShift = 4.4

/** The engraver's parts: styles and fonts for all, then one picture for each line of music. */
function engrave(hymn: Hymn): string[] {
  const parts: string[] = []
  const messages: string[] = []
  const engraver = new abc2svg.Abc({
    img_out: markup =>
      parts.push(markup.replace(/>(?=\p{Script=Han}\p{Punctuation}+<)/gu, ` dx="${punctuationShift}">`)),
    errmsg: message => messages.push(message),
    read_file: () => '',
  })
  // Only the numbered notation asks for this one; the staff has its metre already.
  engraver.draw_meter = () => {}
  engraver.tosvg(hymn.title, format + writeNotation(hymn))
  if (messages.length > 0) throw new Error(`${hymn.title}: ${messages.join('; ')}`)
  const lineCount = [...hymn.melody, ...(hymn.refrainMelody ?? [])].length
  if (parts.length !== lineCount + 1) throw new Error(`${hymn.title}: a line of music is too wide for the page.`)
  return parts
}

function element(tag: string, className: string, ...content: (Node | string)[]): HTMLElement {
  const created = document.createElement(tag)
  created.className = className
  created.append(...content)
  return created
}

function heading({ number, hymn }: SongPages): HTMLElement {
  const { title, firstLine, key, metre } = hymn
  return element(
    'header',
    '',
    element('p', 'number', number),
    element('h1', '', title),
    element('p', 'first-line', firstLine),
    element('p', 'key', `1=${key.length > 1 ? `♭${key[0]}` : key}　${metre}`),
    element('p', 'credits', creditsOf(hymn).replaceAll('：', ' ').replaceAll('\n', '　')),
  )
}

function englishWords({ english }: Hymn): HTMLElement {
  const stanzas = readStanzas(english?.stanzas ?? '')
  const refrain = english?.refrain ? readStanzas(english.refrain) : []
  return element(
    'section',
    'english',
    ...stanzas.map((lines, index) => element('p', '', `${index + 1}. ${lines.join('\n')}`)),
    ...refrain.map(lines => element('p', '', `Refrain: ${lines.join('\n')}`)),
  )
}

/** Puts the song's pages into the document. */
export function layOut(song: SongPages): void {
  const [styles = '', ...systems] = engrave(song.hymn)
  const shared = element('div', 'engraver-styles')
  shared.innerHTML = styles
  const blocks = [
    heading(song),
    ...systems.map(markup => {
      const system = element('div', 'system')
      system.innerHTML = markup
      return system
    }),
    ...(song.isBilingual ? [englishWords(song.hymn)] : []),
  ]
  document.body.replaceChildren(shared, ...blocks)
  const heights = blocks.map(block => block.offsetHeight)
  const total = heights.reduce((sum, height) => sum + height, 0)
  const share = total / Math.ceil(total / pageHeight)
  const pages: HTMLElement[] = []
  let filled = 0
  for (const [index, block] of blocks.entries()) {
    // A block belongs to the page on which its middle lies.
    const page = Math.floor((filled + heights[index]! / 2) / share)
    pages[page] ??= element('article', 'page')
    pages[page].append(block)
    filled += heights[index]!
  }
  document.body.append(...pages)
}
