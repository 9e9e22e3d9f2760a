// The editor for a support ticket or a reply: text with bold and italic, pictures in it, and attached files.
import type { SupportBlock, SupportRun, SupportSending } from '../common/account-records.ts'
import { element } from '../common/ui-actions.ts'

export interface SupportFile {
  id: string
  file: File
  /** A picture in the text; else an attached file. */
  inline: boolean
}

/** Outlives its editor, so that a form that is built again shows what was written. */
export interface SupportDraft {
  title: string
  category: string
  operation: string
  blocks: SupportBlock[]
  files: SupportFile[]
}

export interface SupportEditorOptions {
  label: string
  placeholder: string
  t(text: string, values?: readonly unknown[]): string
  /** The editor changes `blocks` and `files`. */
  draft: SupportDraft
  /** Whether files may be added at all. */
  enabled: boolean
  onChange(): void
}

export interface SupportEditor {
  container: HTMLElement
  field: HTMLElement
  setDisabled(value: boolean): void
}

export function createSupportEditor(_options: SupportEditorOptions): SupportEditor {
  return { container: element('div'), field: element('div'), setDisabled() {} }
}

export function supportHasContent(_blocks: readonly SupportBlock[]): boolean {
  return false
}

export function supportParagraph(_runs: readonly SupportRun[]): HTMLParagraphElement {
  return element('p')
}

export async function encodeSupportDraft(
  _blocks: readonly SupportBlock[],
  _files: readonly SupportFile[],
): Promise<Pick<SupportSending, 'attachments' | 'blocks'>> {
  return { attachments: [], blocks: [] }
}
