// The lines that every mode writes over its library and under its preview.

import { $, writeName, writeText } from '../../common/ui-actions.ts'

export function titleLibrary(title: string, count?: string): void {
  $('#library-title').textContent = title
  if (count !== undefined) $('#book-count').textContent = count
}

export function writePage(text: string, failed = false): void {
  const line = $('#preview-page')
  writeText(line, text)
  line.toggleAttribute('data-failed', failed)
}

export function writeCaption(caption: string): void {
  const line = $('#preview-caption')
  writeName(line, caption)
  line.title = caption
}
