// Opens PDF files with the renderer that the private origin serves. It is big, and few services show a
// PDF, so it is loaded by its address when the first one opens.
import type { PDFDocumentProxy } from 'pdfjs-dist'
import { t } from '../i18n.ts'

type Renderer = typeof import('pdfjs-dist')

const folder = () => new URL('/pdfjs/', location.href).href

/** For what needs no document, such as the renderer's operation codes. */
export const loadPdfRenderer = (): Promise<Renderer> => import(`${folder()}pdf.mjs`)

/**
 * A frame with a renderer of its own. Some faulty documents make it write into the prototypes of its objects, and those
 * of this page would never be sound again.
 */
async function openFrame(): Promise<HTMLIFrameElement> {
  const frame = document.createElement('iframe')
  // Without a display its drawing would wait for ever.
  frame.style.cssText = 'position: fixed; width: 0; height: 0; border: 0; visibility: hidden'
  document.body.append(frame)
  const script = frame.contentDocument!.createElement('script')
  script.type = 'module'
  script.src = `${folder()}pdf.mjs`
  const loaded = new Promise((resolve, reject) => {
    script.onload = resolve
    script.onerror = () => reject(new Error('The PDF renderer can’t be loaded.'))
  })
  frame.contentDocument!.head.append(script)
  try {
    await loaded
  } catch (error) {
    frame.remove()
    throw error
  }
  return frame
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
  const data = await file.arrayBuffer()
  const frame = await openFrame()
  const { pdfjsLib: renderer, Uint8Array: Bytes } = frame.contentWindow as unknown as {
    pdfjsLib: Renderer
    Uint8Array: typeof Uint8Array
  }
  renderer.GlobalWorkerOptions.workerSrc = `${folder()}pdf.worker.mjs`
  const task = renderer.getDocument({
    data: new Bytes(data),
    // Fonts belong to the document whose canvases are drawn on.
    ownerDocument: document,
    cMapUrl: `${folder()}cmaps/`,
    standardFontDataUrl: `${folder()}standard_fonts/`,
    // Scans are often packed in ways that take a decoder of their own; this folder has them as plain scripts.
    wasmUrl: `${folder()}wasm/`,
    useWasm: false,
    isImageDecoderSupported: !savesMemory,
    fontExtraProperties: true,
  })
  const destroy = task.destroy.bind(task)
  task.destroy = () => destroy().finally(() => frame.remove())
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
