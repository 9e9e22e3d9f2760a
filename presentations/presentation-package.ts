// Slide document packages: one file with a document and everything that it shows.

import { t } from '../common/i18n.ts'
import type { PresentationDocument } from '../slides/types.ts'

export const packageExtension = '.hxslides'

interface PackageOptions {
  /** Gets each step as a translated sentence. */
  progress?(text: string): void
}

export async function exportSlidePackage(
  _document: PresentationDocument,
  _options: PackageOptions = {},
): Promise<Blob> {
  throw new Error(t('无法导出文档，请重试。'))
}

/** The document has neither id nor revision yet. */
export async function importSlidePackage(
  _file: Blob | Uint8Array,
  _options: PackageOptions = {},
): Promise<PresentationDocument> {
  throw new Error(t('此版本还不能导入这种文件。'))
}
