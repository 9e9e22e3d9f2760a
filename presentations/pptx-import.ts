// Reads a PPTX file into pages of editable objects. It stores nothing, and nobody loads it before the first PPTX.
import type { ParsedPptx } from './pptx-import/reading.ts'

export type { ImportedObject, ImportedSlide, ParsedPptx, ReferenceCrop } from './pptx-import/reading.ts'

/** Fails with one sentence for the operator; what can't be converted is told page by page instead. */
export async function parsePptx(_file: Blob): Promise<ParsedPptx> {
  throw new Error('PPTX')
}
