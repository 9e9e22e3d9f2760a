// Opens PDF files with the renderer that the private origin serves. It is big, and few services show a
// PDF, so it is loaded by its address when the first one opens.
import type { PDFDocumentProxy } from 'pdfjs-dist'
import { t } from '../i18n.ts'

type Renderer = typeof import('pdfjs-dist')

const folder = () => new URL('/pdfjs/', location.href).href

/** The renderer's own module, for whoever needs more of it than a document, such as its operation codes. */
export async function loadPdfRenderer(): Promise<Renderer> {
  const renderer: Renderer = await import(`${folder()}pdf.mjs`)
  renderer.GlobalWorkerOptions.workerSrc = `${folder()}pdf.worker.mjs`
  // Draws in a worker: faulty documents write into the prototypes of its objects, and some block it for seconds.
  renderer.GlobalWorkerOptions.rendererSrc = `${folder()}pdf.renderer.mjs`
  return renderer
}

export interface PdfOptions {
  /**
   * For work on many pages. The browser decodes photos faster, but keeps each of them for a while, hundreds of
   * megabytes in all.
   */
  savesMemory?: boolean
}

/** Whoever opened the document closes it, with `loadingTask.destroy()`. */
export async function openPdf(file: Blob, { savesMemory = false }: PdfOptions = {}): Promise<PDFDocumentProxy> {
  const [renderer, data] = await Promise.all([loadPdfRenderer(), file.arrayBuffer()])
  const task = renderer.getDocument({
    data,
    cMapUrl: `${folder()}cmaps/`,
    standardFontDataUrl: `${folder()}standard_fonts/`,
    // Scans are often packed in ways that take a decoder of their own; this folder has them as plain scripts.
    wasmUrl: `${folder()}wasm/`,
    useWasm: false,
    isImageDecoderSupported: !savesMemory,
    fontExtraProperties: true,
  })
  try {
    return await task.promise
  } catch (error) {
    await task.destroy()
    const isProtected = error instanceof renderer.PasswordException
    throw new Error(t(isProtected ? '这份 PDF 有密码保护，请先解除密码。' : '无法读取这份 PDF，文件可能已损坏。'), {
      cause: error,
    })
  }
}
