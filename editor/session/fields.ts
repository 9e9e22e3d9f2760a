// The fields that belong to the document and not to a page: name, speaker and chapter, and the outline that is being
// written.

import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import { renderConsoleInput } from '../../common/widgets/kit.ts'
import type { DeckField, DeckFields, OutlineDraft } from '../types.ts'

export function createDeckFields(): DeckFields {
  const field = (name: DeckField, label: string, maxLength: number, required = false) =>
    renderConsoleInput($(`#slide-deck-${name}-field`), {
      id: `slide-deck-${name}`,
      'aria-label': label,
      title: label,
      autoComplete: 'off',
      maxLength,
      required,
    })
  const fields = {
    title: field('title', t('文档名称'), 80, true),
    speaker: field('speaker', t('讲员'), 60),
    chapter: field('chapter', t('章节（选填）'), 120),
  }
  const names = Object.keys(fields) as DeckField[]
  return {
    inputs: fields,
    read: () => ({
      title: fields.title.input.value,
      speaker: fields.speaker.input.value,
      chapter: fields.chapter.input.value,
    }),
    write(texts) {
      for (const name of names) fields[name].setValue(texts[name])
    },
  }
}

const outlineFields = () => ({
  title: $<HTMLInputElement>('#slide-outline-title'),
  text: $<HTMLTextAreaElement>('#slide-outline-points'),
  mode: $<HTMLSelectElement>('#slide-outline-mode'),
  overview: $<HTMLInputElement>('#slide-outline-overview'),
})

export const emptyOutline = (): OutlineDraft => ({ title: t('演示提纲'), text: '', mode: 'reveal', overview: true })

/** The editor's own proposal: until somebody changes it, it is no work that could be lost. */
export function suggestOutline(title: string, points: string): void {
  const fields = outlineFields()
  fields.title.value = title
  fields.text.value = points
  fields.text.dataset.suggestion = fields.text.value
}

export function forgetSuggestion(): void {
  const { text } = outlineFields()
  if (text.value === text.dataset.suggestion) text.value = ''
  delete text.dataset.suggestion
}

export function readOutline(): OutlineDraft {
  const { title, text, mode, overview } = outlineFields()
  return {
    title: title.value,
    text: text.value === text.dataset.suggestion ? '' : text.value,
    mode: mode.value === 'detail' ? 'detail' : 'reveal',
    overview: overview.checked,
  }
}

/**
 * Points that nobody has made into pages yet. Those that a step back has brought again are offered like a proposal:
 * their pages may stand, and steps and drafts keep them all the same.
 */
export function hasOpenOutline(): boolean {
  const { text } = outlineFields()
  return readOutline().text.trim() !== '' && text.value !== text.dataset.returned
}

/** A step back or forth. */
export function returnOutline(outline: OutlineDraft): void {
  const { text } = outlineFields()
  const returned = outline.text === text.value ? text.dataset.returned : outline.text
  writeOutline(outline)
  if (returned !== undefined) text.dataset.returned = returned
}

export function writeOutline(outline: OutlineDraft): void {
  const { title, text, mode, overview } = outlineFields()
  title.value = outline.title
  text.value = outline.text
  delete text.dataset.returned
  // Writing a select draws its widget.
  if (mode.value !== outline.mode) mode.value = outline.mode
  overview.checked = outline.overview
}
