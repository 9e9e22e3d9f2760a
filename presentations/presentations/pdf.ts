// Documents from older libraries that are still kept as PDF files.

import type { PDFDocumentProxy } from 'pdfjs-dist'
import { t } from '../../common/i18n.ts'

/** The opened document, kept until another one is asked for. */
export async function getPdf(_deckId: string): Promise<PDFDocumentProxy> {
  throw new Error(t('找不到演示文件，请重新导入。'))
}
