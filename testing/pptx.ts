// Small PPTX files for tests, from the markup that matters to each, and a page that reads them.

import { crc32, deflateSync } from 'node:zlib'
import type { Page } from 'playwright-core'
import { beforeAll } from 'vitest'
import { createArchive } from '../presentations/archive.ts'
import type { ParsedPptx } from '../presentations/pptx-import.ts'
import { openPart } from './browser.ts'

/**
 * Declared on the root of the presentation, the theme and each page, so markup from a test can use
 * `p:`, `a:` and `r:` as it is.
 */
const prefixes = [
  ['p', 'http://schemas.openxmlformats.org/presentationml/2006/main'],
  ['a', 'http://schemas.openxmlformats.org/drawingml/2006/main'],
  ['r', 'http://schemas.openxmlformats.org/officeDocument/2006/relationships'],
]
  .map(([prefix, name]) => `xmlns:${prefix}="${name}"`)
  .join(' ')

const office = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships'

/** Targets by id; the type is the folder's name, or stands before a blank. An address is outside of the file. */
type Targets = Record<string, string>

/**
 * Serves slides, layout and master alike. The strings go into the XML unescaped, so they must be
 * well-formed markup.
 */
export interface PartMarkup {
  /** Shapes of the page. */
  shapes?: string
  /**
   * Stands before the shape tree as it is, so it has to be the whole element.
   */
  background?: string
  /** What follows the shapes, such as a transition. */
  after?: string
  /** Attributes of the root. */
  root?: string
  /**
   * Merged over the part's own relationships: an id such as `layout` on a slide or `theme` on the
   * master replaces the default one.
   */
  targets?: Targets
}

export interface DeckMarkup {
  /**
   * A bare string is short for a slide with just these `shapes`.
   */
  slides: (PartMarkup | string)[]
  layout?: PartMarkup
  master?: PartMarkup
  /** Contents of the presentation part, before and after the list of its pages. */
  size?: string
  /**
   * Comes after the page size, at the end of the part.
   */
  presentation?: string
  presentationTargets?: Targets
  /**
   * Merged over `defaultColors` by name; values are hex digits without a hash sign.
   */
  colors?: Record<string, string>
  fonts?: string
  formats?: string
  /** Further files by path; they replace those of the same name, and nothing removes one. */
  files?: Record<string, string | Uint8Array | undefined>
}

/**
 * An entry `s1: 'slide slides/slide1.xml'` becomes the id `s1`, a type ending in `/slide` and the
 * target `slides/slide1.xml`. The split is at blanks, so a target cannot contain one itself.
 */
function relationships(targets: Targets): string {
  const rows = Object.entries(targets).map(([id, value]) => {
    const [type, target] = value.split(' ') as [string, string]
    // A scheme such as `mailto:` makes the target external; `../theme/theme1.xml` has no colon
    // after its first word and stays inside the file.
    const mode = /^\w+:/.test(target) ? ' TargetMode="External"' : ''
    return `<Relationship Id="${id}" Type="${office}/${type}" Target="${target.replaceAll('&', '&amp;')}"${mode}/>`
  })
  return `<Relationships xmlns="r">${rows.join('')}</Relationships>`
}

function page(name: string, { shapes = '', background = '', after = '', root = '' }: PartMarkup): string {
  return `<p:${name} ${prefixes} ${root}><p:cSld>${background}<p:spTree><p:nvGrpSpPr/><p:grpSpPr/>${shapes}</p:spTree></p:cSld>${after}</p:${name}>`
}

const defaultColors = {
  dk1: '111111',
  lt1: 'ffffff',
  dk2: '222266',
  lt2: 'eeeeee',
  accent1: '4472c4',
  accent2: 'ed7d31',
  hlink: '0563c1',
}
const colorMap = '<p:clrMap bg1="lt1" tx1="dk1" bg2="lt2" tx2="dk2" accent1="accent1" accent2="accent2" hlink="hlink"/>'

/**
 * Builds a chain that a reader can follow by relationships: presentation, slide, layout, master,
 * theme. All slides share the one layout and master unless their `targets` or `files` say
 * otherwise.
 */
export async function makePptx(deck: DeckMarkup): Promise<Uint8Array> {
  const slides = deck.slides.map(slide => (typeof slide === 'string' ? { shapes: slide } : slide))
  const { layout = {}, master = {}, fonts, formats = '' } = deck
  const colors = Object.entries({ ...defaultColors, ...deck.colors }).map(
    ([name, value]) => `<a:${name}><a:srgbClr val="${value}"/></a:${name}>`,
  )
  // Slide ids begin at 256, the lowest that the format allows. The third slide gets id 258 and the
  // relationship `s3`, which leads to `slides/slide3.xml`.
  const files: NonNullable<DeckMarkup['files']> = {
    'ppt/presentation.xml': `<p:presentation ${prefixes}><p:sldIdLst>${slides
      .map((_, index) => `<p:sldId id="${256 + index}" r:id="s${index + 1}"/>`)
      .join(
        '',
      )}</p:sldIdLst>${deck.size ?? '<p:sldSz cx="12192000" cy="6858000"/>'}${deck.presentation ?? ''}</p:presentation>`,
    'ppt/_rels/presentation.xml.rels': relationships({
      ...Object.fromEntries(slides.map((_, index) => [`s${index + 1}`, `slide slides/slide${index + 1}.xml`])),
      ...deck.presentationTargets,
    }),
    'ppt/slideLayouts/layout.xml': page('sldLayout', layout),
    'ppt/slideLayouts/_rels/layout.xml.rels': relationships({
      master: 'slideMaster ../slideMasters/master.xml',
      ...layout.targets,
    }),
    'ppt/slideMasters/master.xml': page('sldMaster', { ...master, after: `${colorMap}${master.after ?? ''}` }),
    'ppt/slideMasters/_rels/master.xml.rels': relationships({ theme: 'theme ../theme/theme1.xml', ...master.targets }),
    'ppt/theme/theme1.xml': `<a:theme ${prefixes}><a:themeElements><a:clrScheme>${colors.join('')}</a:clrScheme><a:fontScheme>${
      fonts ?? '<a:minorFont><a:latin typeface="Arial"/></a:minorFont>'
    }</a:fontScheme><a:fmtScheme>${formats}</a:fmtScheme></a:themeElements></a:theme>`,
  }
  for (const [index, slide] of slides.entries()) {
    const name = `slide${index + 1}.xml`
    files[`ppt/slides/${name}`] = page('sld', slide)
    files[`ppt/slides/_rels/${name}.rels`] = relationships({
      layout: 'slideLayout ../slideLayouts/layout.xml',
      ...slide.targets,
    })
  }
  const archive = createArchive()
  // The test's own files are spread last and so win over the generated ones; an undefined value
  // leaves its path out of the archive.
  for (const [name, content] of Object.entries({ ...files, ...deck.files })) {
    if (content !== undefined)
      archive.add(name, typeof content === 'string' ? new TextEncoder().encode(content) : content)
  }
  return new Uint8Array(await archive.finish().arrayBuffer())
}

/** The place of a shape, in hundredths of an inch: a page is 1333 by 750, and each makes 1.2 page units. */
export const place = (x: number, y: number, width: number, height: number, attributes = ''): string =>
  `<a:xfrm ${attributes}><a:off x="${x * 9144}" y="${y * 9144}"/><a:ext cx="${width * 9144}" cy="${height * 9144}"/></a:xfrm>`

export interface ShapeMarkup {
  id?: number
  /** In place of `sp`. */
  kind?: string
  /** Contents of `spPr`; without a transform the shape stands at the corner, one inch wide and high. */
  properties?: string
  /**
   * Attributes of `p:ph`. An empty string still makes a placeholder, only undefined makes none.
   */
  placeholder?: string
  /**
   * Plain text becomes one paragraph with one run; text that begins with `<` is taken as finished
   * paragraphs.
   */
  text?: string
  /** Its `bodyPr` and `lstStyle`. */
  body?: string
  after?: string
  /** Attributes and contents of `cNvPr`. */
  marks?: string
  click?: string
}

/**
 * Shared by all decks of a test file, so ids keep rising; a test that checks an id should set it
 * itself.
 */
let lastId = 1

export function shape(name: string, markup: ShapeMarkup = {}): string {
  const {
    kind = 'sp',
    properties = '',
    placeholder,
    text,
    body = '<a:bodyPr/>',
    after = '',
    marks = '',
    click = '',
  } = markup
  lastId += 1
  // A placeholder without a transform gets none here, so that it can inherit its place from the
  // layout or master.
  const hasPlace = properties.includes('<a:xfrm') || placeholder !== undefined
  const ph = placeholder === undefined ? '' : `<p:ph ${placeholder}/>`
  const paragraphs = text?.startsWith('<') ? text : `<a:p><a:r><a:t>${text}</a:t></a:r></a:p>`
  return `<p:${kind}><p:nvSpPr><p:cNvPr id="${markup.id ?? lastId}" name="${name}" ${marks}>${click}</p:cNvPr><p:nvPr>${ph}</p:nvPr></p:nvSpPr>
    <p:spPr>${hasPlace ? '' : place(0, 0, 100, 100)}${properties}</p:spPr>${after}
    ${text === undefined ? '' : `<p:txBody>${body}${paragraphs}</p:txBody>`}</p:${kind}>`
}

export const solid = (color: string): string => `<a:solidFill><a:srgbClr val="${color}"/></a:solidFill>`

/**
 * Set by the hook of `sharePptxReader`; `readPptx` cannot work before that has run.
 */
let reader: Page

/** Opens the reader before the first test of a file. */
export function sharePptxReader(): void {
  beforeAll(async () => {
    reader = (await openPart('presentations/pptx-import.ts')).page
  })
}

/** Files come as their type and size; a failure as its message. */
export async function readPptx(deck: DeckMarkup | Uint8Array): Promise<ParsedPptx> {
  const bytes = deck instanceof Uint8Array ? deck : await makePptx(deck)
  // The function runs in the browser and sees nothing of this module, so the bytes come as a
  // base64 argument and the helper is defined inside.
  const answer = await reader.evaluate(async base64 => {
    const { parsePptx } = Reflect.get(window, 'part') as typeof import('../presentations/pptx-import.ts')
    const plain = (value: unknown): unknown => {
      // Must come before the general case: a Blob has no entries of its own and would end up as an
      // empty object.
      if (value instanceof Blob) return { type: value.type, size: value.size }
      if (Array.isArray(value)) return value.map(plain)
      if (typeof value !== 'object' || value === null) return value
      return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, plain(field)]))
    }
    try {
      return plain(await parsePptx(await (await fetch(`data:;base64,${base64}`)).blob()))
    } catch (error) {
      // Handed back as a value, since Playwright would put its own words around a thrown message.
      // It is thrown again outside with the bare text, which tests can compare.
      return { error: (error as Error).message }
    }
  }, Buffer.from(bytes).toString('base64'))
  if (typeof answer === 'object' && answer !== null && 'error' in answer) throw new Error(`${answer.error}`)
  return answer as ParsedPptx
}

/** A picture of one colour. */
export function makePng(width: number, height: number, [red, green, blue]: [number, number, number]): Uint8Array {
  // The length counts the data alone, while the checksum covers type and data. An empty `IEND`
  // thus takes 12 bytes: 4 of length, 4 of type, 4 of checksum.
  const chunk = (type: string, data: Buffer) => {
    const content = Buffer.concat([Buffer.from(type), data])
    const [length, check] = [Buffer.alloc(4), Buffer.alloc(4)]
    length.writeUInt32BE(data.length)
    check.writeUInt32BE(crc32(content))
    return Buffer.concat([length, content, check])
  }
  const header = Buffer.alloc(13)
  header.writeUInt32BE(width, 0)
  header.writeUInt32BE(height, 4)
  // Eight bits per channel and colour type 2, which is RGB without alpha; the three bytes left at
  // zero mean the standard compression and filtering, and no interlacing.
  header.set([8, 2], 8)
  // Each row begins with a zero byte, for no filter, and then repeats the colour: a width of 2
  // makes 1 + 6 = 7 bytes.
  const row = Buffer.concat([Buffer.alloc(1), Buffer.alloc(width * 3, Buffer.from([red, green, blue]))])
  const pixels = deflateSync(Buffer.concat(Array(height).fill(row)))
  const mark = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a])
  return Buffer.concat([mark, chunk('IHDR', header), chunk('IDAT', pixels), chunk('IEND', Buffer.alloc(0))])
}
