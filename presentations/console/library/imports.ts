// Brings files into the library: documents of other programs, and document packages. A file that is there
// already is not taken twice.

import { deckDetailsKey, deckSourceKey } from '../../../common/deck-records.ts'
import type { DeckDetails } from '../../../common/frames/presentation.ts'
import { interfaceErrorMessage, t } from '../../../common/i18n.ts'
import { storage } from '../../../common/storage.ts'
import { openPdf } from '../../../common/ui-actions.ts'
import { deckDetails } from '../../../slides/deck-details.ts'
import type { PresentationDocument } from '../../../slides/types.ts'
import { sourceHash } from '../../pages.ts'
import type { SourceExtension } from '../../presentation-import.ts'
import { fitTitle, newTitle } from './names.ts'

/**
 * The importer's version stands before the hash of each file that it has made a document from. A file that an
 * earlier version took is imported afresh, beside the document that was made then and may have been edited.
 */
const importKeyPrefixes: Readonly<Record<SourceExtension, string>> = {
  '.pptx': 'pptx-v17:',
  '.ppt': 'ppt-v9:',
  '.pdf': 'pdf-v1:',
}

/** From the latest back. */
const versions = (name: string, latest: number, first: number): string[] =>
  Array.from({ length: latest - first + 1 }, (_, age) => `${name}-v${latest - age}:`)
const earlierPptxImportKeys = versions('pptx', 16, 2)
/** The first importers wrote the bare hash. */
const earlierImportKeys: Readonly<Record<SourceExtension, readonly string[]>> = {
  '.pptx': [...earlierPptxImportKeys, ''],
  '.ppt': [...versions('ppt', 8, 1), ''],
  '.pdf': [''],
}

const duplicateError = (cause?: unknown) => new Error(t('文件已导入，已跳过重复导入。'), { cause })
const megabyte = 1024 * 1024
const fileLimit = 80 * megabyte
const packageLimit = 512 * megabyte

export interface ImportOptions {
  /** With false the document is only listed, and one that is there already is no failure. */
  selectAfter: boolean
  progress(text: string): void
}

interface Imports {
  /** Each answers the document's id. The file's name stands before the failure of the first, not of the second. */
  importFile(file: File, options: ImportOptions): Promise<string>
  importPackageFile(file: File, options: ImportOptions): Promise<string>
}

interface ImportsOptions {
  decks(): readonly DeckDetails[]
  /** A document is stored; with `select` the operator is to see it. */
  added(deck: DeckDetails, select: boolean): void
}

const isSupported = (extension: string): extension is SourceExtension => Object.hasOwn(importKeyPrefixes, extension)

/** The browser itself says in English that a file has gone or changed since it was chosen. */
async function readBytes(file: File): Promise<ArrayBuffer> {
  try {
    return await file.arrayBuffer()
  } catch (cause) {
    throw new Error(t('无法读取这个文件，它可能已被移动、更改或锁定，请重新选择。'), { cause })
  }
}

async function findSource(hash: string): Promise<string | undefined> {
  const deckId = await storage.get('presentations', deckSourceKey(hash))
  return typeof deckId === 'string' ? deckId : undefined
}

async function wasImportedBefore(extension: SourceExtension, fileHash: string): Promise<boolean> {
  const found = await Promise.all(earlierImportKeys[extension].map(prefix => findSource(prefix + fileHash)))
  return found.some(Boolean)
}

/** Whether an older library keeps this very PDF as a document. Stored files are named by their hash. */
async function isKeptAsPdf(decks: readonly DeckDetails[], fileHash: string): Promise<boolean> {
  for (const { deckId, revision, sourceHash: source, title } of decks) {
    if (revision || source || !/\.pdf$/i.test(title)) continue
    if ((await storage.storedAssetHash('presentations', deckId)) === fileHash) return true
  }
  return false
}

async function storeImport(document: PresentationDocument, hash: string): Promise<DeckDetails> {
  const deckId = crypto.randomUUID()
  const imported = { ...document, deckId, revision: crypto.randomUUID(), sourceHash: hash }
  const details = deckDetails(imported)
  try {
    await storage.write(access => {
      access.add('presentations', deckSourceKey(hash), deckId)
      access.add('presentations', deckId, imported)
      access.add('presentations', deckDetailsKey(deckId), details)
    })
  } catch (error) {
    if ((error as Error).name === 'ConstraintError') throw duplicateError(error)
    throw error
  }
  return details
}

export function createImports({ decks, added }: ImportsOptions): Imports {
  /** Imports what no document was made from yet. */
  async function importOnce(
    hash: string,
    selectAfter: boolean,
    read: () => Promise<PresentationDocument>,
  ): Promise<string> {
    const known = await findSource(hash)
    if (known && !selectAfter) return known
    if (known) throw duplicateError()
    const document = await read()
    const details = await storeImport({ ...document, title: newTitle(document.title, decks()) }, hash)
    added(details, selectAfter)
    return details.deckId
  }

  async function readFile(file: File, { selectAfter, progress }: ImportOptions): Promise<string> {
    const extension = /\.[^.]*$/.exec(file.name)?.[0].toLowerCase() ?? ''
    if (!isSupported(extension)) throw new Error(t('请选择 PPT、PPTX 或 PDF 文件。'))
    if (!file.size || file.size > fileLimit) throw new Error(t('请选择不超过 80 MB 的文件。'))
    const fileHash = await sourceHash(await readBytes(file))
    return importOnce(importKeyPrefixes[extension] + fileHash, selectAfter, async () => {
      const isNewer =
        (await wasImportedBefore(extension, fileHash)) ||
        (extension === '.pdf' && (await isKeptAsPdf(decks(), fileHash)))
      const { convertFile, importEditable } = await import('../../presentation-import.ts')
      const document = await importEditable(file, { openPdf, progress, convert: convertFile })
      return { ...document, title: fitTitle(file.name, isNewer ? '{0}（新版导入）' : '{0}') }
    })
  }

  return {
    async importFile(file, options) {
      try {
        return await readFile(file, options)
      } catch (error) {
        throw new Error(t('{0}：{1}', [file.name, interfaceErrorMessage(error, '无法导入演示文件。')]), {
          cause: error,
        })
      }
    },
    async importPackageFile(file, { selectAfter, progress }) {
      const { importSlidePackage, packageExtension } = await import('../../presentation-package.ts')
      const isPackage = file.name.toLowerCase().endsWith(packageExtension)
      if (!isPackage || !file.size || file.size > packageLimit) {
        throw new Error(t('请选择不超过 512 MB 的 .hxslides 文档包。'))
      }
      progress(t('正在导入 {0}…', [file.name]))
      const bytes = new Uint8Array(await readBytes(file))
      return importOnce(await sourceHash(bytes), selectAfter, () => importSlidePackage(bytes, { progress }))
    },
  }
}
