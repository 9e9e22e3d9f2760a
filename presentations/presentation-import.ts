// Turns PPTX, PPT and PDF files into documents with editable pages. It stores nothing.

import { t } from '../common/i18n.ts'
import { loadEmbeddedSlideFonts } from '../common/slide-fonts.ts'
import type { PresentationDocument } from '../slides/types.ts'
import { isLockedPpt } from './presentation-import/locked-file.ts'
import { addOriginal } from './presentation-import/original-page.ts'
import { type OpenPdf, type Progress, rasterize } from './presentation-import/page-pictures.ts'
import { fitTexts, type MeasuredSlide } from './presentation-import/text-fit.ts'

export { rasterize }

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

/** The host's conversion with an office program, as `convertFile` offers it. */
type Convert = (bytes: Uint8Array, extension: SourceExtension, output?: 'pdf' | 'pptx') => Promise<Blob>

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

const fileLimit = 80 * 1024 * 1024
const fileTypes = {
  pdf: 'application/pdf',
  pptx: 'application/vnd.openxmlformats-officedocument.presentationml.presentation',
}

const readBytes = async (file: Blob) => new Uint8Array(await file.arrayBuffer())

export async function editableFromPdf(
  pdf: Blob,
  { openPdf, name, original = pdf, extension = '.pdf', progress = () => {} }: PdfImportOptions,
): Promise<ImportedDocument> {
  const pages = await rasterize(pdf, openPdf, progress)
  return {
    aspectRatio: pages[0]?.aspectRatio,
    importSource: { filename: name, file: original, pdf, extension, notes: [] },
    slides: pages.map((page, index) => ({
      title: '',
      body: '',
      theme: 'light',
      layout: 'center',
      sourcePage: index + 1,
      overlays: [],
      ...page,
    })),
  }
}

/**
 * Pages that our own objects may not show faithfully get the picture of their original, when there is a converter. It is
 * drawn from the chosen file: a PPTX that was made of it has lost signs and colours already.
 */
async function addOriginals(
  file: Blob,
  extension: SourceExtension,
  slides: readonly MeasuredSlide[],
  { convert, openPdf, progress = () => {} }: Partial<ImportOptions>,
): Promise<void> {
  if (!convert || !openPdf || !slides.some(({ needsOriginal }) => needsOriginal)) return
  progress(t('正在尝试保留复杂页面的原稿画面…'))
  try {
    const pdf = await convert(await readBytes(file), extension, 'pdf')
    const pictures = await rasterize(pdf, openPdf, progress, slides)
    for (const [index, picture] of pictures.entries()) if (picture) addOriginal(slides[index]!, picture)
  } catch {
    // The pages stay as they are, with what there is to check on them.
  }
}

/** `file` and `extension` are those of the chosen file, which may be a PPT. */
export async function editableFromPptx(
  pptx: Blob,
  file: File,
  extension: SourceExtension,
  options: Partial<ImportOptions>,
): Promise<ImportedDocument> {
  options.progress?.(t('正在读取 PPTX 文本框、图片与形状…'))
  const { parsePptx, giveWay } = await import('./pptx-import.ts')
  const { slides, aspectRatio, groups, customShows, fonts } = await parsePptx(pptx)
  const pages: MeasuredSlide[] = slides
  await loadEmbeddedSlideFonts(pages.flatMap(({ embeddedFonts = [] }) => embeddedFonts))
  const context = document.createElement('canvas').getContext('2d')!
  for (const page of pages) {
    fitTexts(context, page)
    // In old files small letters fill large boxes, often with a texture, as only the original shows them.
    if (extension !== '.ppt') delete page.hasWordArt
    else if (page.hasWordArt) page.showsOriginal = true
    // Keys and pushes have their turn between the pages.
    await giveWay()
  }
  await addOriginals(file, extension, pages, options)
  return {
    aspectRatio,
    importSource: { filename: file.name, file, extension, notes: [], fonts, elementConversion: true },
    slides: pages.map(
      ({ showsOriginal: _, preferOriginalForEffects: __, textCollisions: ___, hasWordArt: ____, ...page }) => ({
        ...page,
        elements: page.elements.filter(({ referenceCrop }) => !referenceCrop),
      }),
    ),
    ...(groups.length > 0 && { groups }),
    ...(customShows.length > 0 && { customShows }),
  }
}

/** An office program makes a PPTX of the file, or at least a PDF. */
async function editableFromPpt(file: File, options: ImportOptions): Promise<ImportedDocument> {
  const { openPdf, convert, progress = () => {} } = options
  const bytes = await readBytes(file)
  if (isLockedPpt(bytes)) throw new Error(t('这份 PPT 有密码保护，请先解除密码。'))
  const failures: unknown[] = []
  try {
    progress(t('正在将旧版 PPT 转为 PPTX…'))
    return await editableFromPptx(await convert(bytes, '.ppt', 'pptx'), file, '.ppt', options)
  } catch (error) {
    failures.push(error)
  }
  try {
    progress(t('正在尝试通过 PDF 导入旧版 PPT…'))
    const pdf = await convert(bytes, '.ppt', 'pdf')
    const result = await editableFromPdf(pdf, { openPdf, name: file.name, original: file, extension: '.ppt', progress })
    const warning = '旧版 PPT 已通过 PDF 导入。可编辑识别出的文字和图片，复杂图形保留为底图。'
    for (const slide of result.slides) slide.conversionWarnings = [warning, ...(slide.conversionWarnings ?? [])]
    return result
  } catch (error) {
    failures.push(error)
  }
  const advice =
    '无法自动导入旧版 PPT。请用 WPS 演示打开原文件，选择「文件 → 另存为」保存为 .pptx，或选择「输出为 PDF」，再导入岚光。'
  throw new Error(t(advice), { cause: new AggregateError(failures) })
}

/** Fails with one sentence for the operator, like all of them. */
export async function importEditable(file: File, options: ImportOptions): Promise<ImportedDocument> {
  const extension = /\.[^.]*$/.exec(file.name)?.[0].toLowerCase()
  if (file.size > 0 && file.size <= fileLimit) {
    if (extension === '.pdf') return editableFromPdf(file, { ...options, name: file.name })
    if (extension === '.pptx') return editableFromPptx(file, file, extension, options)
    if (extension === '.ppt') return editableFromPpt(file, options)
  }
  throw new Error(t('请选择不超过 80 MB 的 PPT、PPTX 或 PDF。'))
}

export const convertFile: Convert = async (bytes, extension, output = 'pdf') => {
  const converted = await window.presentationControl.convert(bytes, extension, output)
  return new Blob([converted as Uint8Array<ArrayBuffer>], { type: fileTypes[output] })
}
