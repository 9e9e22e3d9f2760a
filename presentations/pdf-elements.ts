// Takes a rendered PDF page apart: its texts and pictures become objects, everything else stays one picture behind them.
import type { PageViewport, PDFPageProxy, RenderTask } from 'pdfjs-dist'
import type { Box, SlideObject } from '../slides/types.ts'

export interface ExtractedPage {
  elements: SlideObject[]
  /** A picture of the whole page, without what became objects. */
  sourceGraphics: Blob
  sourceMode: 'elements'
  conversionWarnings: string[]
}

/**
 * The rendering has filled a picture of the given width and height, with `recordOperations`. It stands in the middle of
 * the page. Fails where the page is better kept as a picture.
 */
export async function extractPdfPage(
  _page: PDFPageProxy,
  _viewport: PageViewport,
  _rendering: RenderTask,
  _width: number,
  _height: number,
  _pageSize: Pick<Box, 'width' | 'height'>,
): Promise<ExtractedPage> {
  throw new Error('Pages are not taken apart yet.')
}
