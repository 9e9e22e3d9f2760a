// Opens the archive of a PPTX and reads its parts: what may be unpacked, the markup, and what a part points to.
import { t } from '../../common/i18n.ts'
import { type Archive, type ArchiveEntry, openArchive } from '../archive.ts'
import { childrenOf, namespaces } from './xml.ts'

const mebibyte = 1024 * 1024
const entryLimit = 10_000
const entryBytesLimit = 64 * mebibyte
const totalBytesLimit = 400 * mebibyte
/** What is unpacked in one go: longer ones would block the main thread, and the console with it. */
const portionBytes = 4 * mebibyte

export const pictureTypes: ReadonlyMap<string, string> = new Map([
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['png', 'image/png'],
  ['gif', 'image/gif'],
  ['webp', 'image/webp'],
  ['bmp', 'image/bmp'],
  ['svg', 'image/svg+xml'],
])

export const mediaTypes: ReadonlyMap<string, string> = new Map([
  ['mp4', 'video/mp4'],
  ['m4v', 'video/mp4'],
  ['webm', 'video/webm'],
  ['mov', 'video/quicktime'],
  ['mp3', 'audio/mpeg'],
  ['wav', 'audio/wav'],
  ['m4a', 'audio/mp4'],
  ['aac', 'audio/aac'],
  ['ogg', 'audio/ogg'],
  ['oga', 'audio/ogg'],
  ['opus', 'audio/ogg'],
  ['flac', 'audio/flac'],
])

const markupTypes = ['xml', 'rels']
const fontTypes = ['fntdata', 'ttf', 'otf']
const usedTypes: ReadonlySet<string> = new Set([
  ...markupTypes,
  ...fontTypes,
  ...pictureTypes.keys(),
  ...mediaTypes.keys(),
])

export const extensionOf = (path: string): string => path.slice(path.lastIndexOf('.') + 1).toLowerCase()

/** Answers for each entry whether the reader may need it, and refuses archives that would fill the memory. */
function pptxEntryFilter(): (entry: ArchiveEntry) => boolean {
  let entries = 0
  let totalBytes = 0
  return ({ name, size }) => {
    entries += 1
    totalBytes += size
    if (entries > entryLimit || size > entryBytesLimit || totalBytes > totalBytesLimit) {
      throw new Error(t('PPTX 解压后过大，请减少素材后重试。'))
    }
    return name === '[Content_Types].xml' || (name.startsWith('ppt/') && usedTypes.has(extensionOf(name)))
  }
}

/** The path of a part that another one names. */
function resolvePptxPath(source: string, target: string): string {
  const folders = target.startsWith('/') ? [] : source.split('/').slice(0, -1)
  for (const segment of target.split('/')) {
    if (segment === '' || segment === '.') continue
    if (segment !== '..') folders.push(segment)
    else if (folders.pop() === undefined) throw new Error(t('PPTX 内部路径无效。'))
  }
  return folders.join('/')
}

export interface Relationship {
  /** The last word of its type, such as `slideLayout`. */
  type: string
  /** Of a part in the same file. */
  path?: string
  /** Of anything outside. */
  url?: string
}
export type Relationships = ReadonlyMap<string, Relationship>

export interface PptxPart {
  path: string
  root: Element
  relationships: Relationships
}

export interface PptxParts {
  /** In the archive's order. */
  names: readonly string[]
  /** Nothing when the file has no such part; markup that can't be read fails. */
  readPptxPart(path: string): Document | undefined
  /** The part with its relationships. */
  openPart(path: string | undefined): PptxPart | undefined
  /** Like `openPart`, for parts that no PPTX can do without. */
  requirePart(path: string): PptxPart
  /** What is stored under the path; unpacked anew by each call. */
  readBytes(path: string): Uint8Array<ArrayBuffer> | undefined
}

/** Yields the main thread, so that the console can answer in between. */
export const giveWay = (): Promise<void> => new Promise(resolve => setTimeout(resolve))

/** Office files that are locked by a password, and PPT files of any name, are compound files. */
const compoundFileMark = [0xd0, 0xcf, 0x11, 0xe0]

function unreadable(bytes: Uint8Array, cause: unknown): Error {
  const isCompound = compoundFileMark.every((byte, index) => bytes[index] === byte)
  const text = isCompound
    ? t('这个文件受密码保护，或者是旧版 PPT。请在 PowerPoint 中打开，取消密码并另存为 PPTX。')
    : t('这个文件已损坏，或者不是 PPTX 文件。')
  return new Error(text, { cause })
}

/** The archive's own failures say nothing to an operator, and have no message. */
function withSentence<T>(bytes: Uint8Array, work: () => T): T {
  try {
    return work()
  } catch (error) {
    throw error instanceof Error && error.message === '' ? unreadable(bytes, error) : error
  }
}

async function unpackMarkup(archive: Archive, entries: readonly ArchiveEntry[]): Promise<Map<string, Uint8Array>> {
  const markup = new Map<string, Uint8Array>()
  const portion: string[] = []
  let bytes = 0
  async function unpackPortion() {
    for (const [name, content] of archive.unpack(portion.splice(0))) markup.set(name, content)
    bytes = 0
    await giveWay()
  }
  for (const { name, size } of entries) {
    if (bytes + size > portionBytes && portion.length > 0) await unpackPortion()
    portion.push(name)
    bytes += size
  }
  await unpackPortion()
  return markup
}

function parseMarkup(bytes: Uint8Array): Document {
  const text = new TextDecoder().decode(bytes)
  if (/<!(?:DOCTYPE|ENTITY)/i.test(text)) throw new Error(t('PPTX XML 包含不支持的实体声明。'))
  const document = new DOMParser().parseFromString(text, 'application/xml')
  if (document.getElementsByTagName('parsererror').length > 0) throw new Error(t('PPTX XML 无法解析。'))
  return document
}

function readRelationships(path: string, document: Document | undefined): Relationships {
  return new Map(
    childrenOf(document?.documentElement, 'Relationship').map((element): [string, Relationship] => {
      const target = element.getAttribute('Target') ?? ''
      const type = element.getAttribute('Type')?.split('/').at(-1) ?? ''
      const isOutside = element.getAttribute('TargetMode') === 'External'
      return [
        element.getAttribute('Id') ?? '',
        isOutside ? { type, url: target } : { type, path: resolvePptxPath(path, target) },
      ]
    }),
  )
}

export async function openPptxParts(bytes: Uint8Array<ArrayBuffer>): Promise<PptxParts> {
  const isUsed = pptxEntryFilter()
  const entries: ArchiveEntry[] = []
  const archive = withSentence(bytes, () =>
    openArchive(bytes, entry => {
      if (isUsed(entry)) entries.push(entry)
    }),
  )
  const names = new Set(entries.map(({ name }) => name))
  const markup = await unpackMarkup(
    { ...archive, unpack: portion => withSentence(bytes, () => archive.unpack(portion)) },
    entries.filter(({ name }) => markupTypes.includes(extensionOf(name))),
  )
  const documents = new Map<string, Document>()
  const relationships = new Map<string, Relationships>()

  function readBytes(path: string): Uint8Array<ArrayBuffer> | undefined {
    if (!names.has(path)) return undefined
    return withSentence(bytes, () => archive.unpack([path]).get(path)) as Uint8Array<ArrayBuffer> | undefined
  }

  function readPptxPart(path: string): Document | undefined {
    const known = documents.get(path)
    if (known) return known
    // Drawings are markup too, but few of them are needed.
    const content = markup.get(path) ?? readBytes(path)
    if (!content) return undefined
    const document = parseMarkup(content)
    documents.set(path, document)
    markup.delete(path)
    return document
  }

  function readPptxRelationships(path: string): Relationships {
    let known = relationships.get(path)
    if (!known) {
      const slash = path.lastIndexOf('/') + 1
      known = readRelationships(path, readPptxPart(`${path.slice(0, slash)}_rels/${path.slice(slash)}.rels`))
      relationships.set(path, known)
    }
    return known
  }

  function openPart(path: string | undefined): PptxPart | undefined {
    const document = path === undefined ? undefined : readPptxPart(path)
    return document && { path: path!, root: document.documentElement, relationships: readPptxRelationships(path!) }
  }

  return {
    names: [...names],
    readPptxPart,
    openPart,
    requirePart(path) {
      const part = openPart(path)
      if (!part) throw new Error(t('PPTX 缺少 {0}', [path]))
      return part
    },
    readBytes,
  }
}

/** The relationship that an attribute names, such as `embed` of a picture. */
export const relationshipOf = (
  relationships: Relationships,
  element: Element | undefined,
  name: string,
): Relationship | undefined => relationships.get(element?.getAttributeNS(namespaces.relationships, name) ?? '')

/** Where the first relationship of a type leads to. */
export const pathOfType = (relationships: Relationships | undefined, type: string): string | undefined =>
  [...(relationships?.values() ?? [])].find(relationship => relationship.type === type)?.path
