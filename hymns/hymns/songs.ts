// Rules for the texts of songs.
import { t } from '../../common/i18n.ts'

/** The search key of hymns: unlike that of other searches it keeps punctuation. */
export function normalize(text: string): string {
  return text.normalize('NFKC').toLowerCase().replace(/\s/g, '')
}

/** The trimmed text; `label` names the field that must not be empty. */
export function requiredText(value: unknown, label: string): string {
  const text = typeof value === 'string' ? value.trim() : ''
  if (!text) throw new Error(t('请填写{0}。', [t(label)]))
  return text
}
