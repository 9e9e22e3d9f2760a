// Turns PPTX, PPT and PDF files into documents with editable pages. It stores nothing.

import type { PDFDocumentProxy } from 'pdfjs-dist'
import { t } from '../common/i18n.ts'
import type { PresentationDocument } from '../slides/types.ts'

export { webAddress } from './web-address.ts'

export type SourceExtension = '.pdf' | '.ppt' | '.pptx'

/** Where an imported document came from, stored with it. */
export interface ImportSource {
  filename: string
  /** The file as the operator chose it. */
  file: Blob
  /** The PDF that its pages were read from. */
  pdf?: Blob
  extension: SourceExtension
  notes: string[]
  fonts?: string[]
  elementConversion?: true
}

export interface ImportedDocument
  extends Pick<PresentationDocument, 'aspectRatio' | 'slides' | 'groups' | 'customShows'> {
  importSource: ImportSource
}

type OpenPdf = (file: Blob) => Promise<PDFDocumentProxy>
/** The host's conversion with an office program, as `convertFile` offers it. */
type Convert = (bytes: Uint8Array, extension: SourceExtension, output?: 'pdf' | 'pptx') => Promise<Blob>
/** Gets each step as a translated sentence. */
type Progress = (text: string) => void

export interface ImportOptions {
  openPdf: OpenPdf
  convert: Convert
  progress?: Progress
}

export interface PdfImportOptions {
  openPdf: OpenPdf
  name: string
  /** The chosen file and its ending, where the PDF was made from another one. */
  original?: Blob
  extension?: SourceExtension
  progress?: Progress
}

const unsupported = () => new Error(t('此版本还不能导入这种文件。'))

/** Fails with one sentence for the operator, like all of them. */
export async function importEditable(_file: File, _options: ImportOptions): Promise<ImportedDocument> {
  throw unsupported()
}

export async function editableFromPdf(_pdf: Blob, _options: PdfImportOptions): Promise<ImportedDocument> {
  throw unsupported()
}

/** `file` and `extension` are those of the chosen file, which may be a PPT. */
export async function editableFromPptx(
  _pptx: Blob,
  _file: File,
  _extension: SourceExtension,
  _options: Partial<ImportOptions>,
): Promise<ImportedDocument> {
  throw unsupported()
}

export const convertFile: Convert = async () => {
  throw unsupported()
}
