// The pages' translation runtime. Every interface text is written in simplified Chinese, which is its key.
import type { PreferenceStore } from './storage.ts'

export type Language = 'zh-CN' | 'zh-TW' | 'en' | 'ko'

export function getLanguage(): Language {
  return 'zh-CN'
}

export function t(key: string, values: readonly unknown[] = []): string {
  return key.replace(/\{(\d+)\}/g, (slot, position) =>
    values[position] === undefined ? slot : String(values[position]),
  )
}

/** Markup with its texts translated. Values are inserted as markup, after the translation. */
export function uiHTML(parts: TemplateStringsArray | string, ...values: unknown[]): string {
  return typeof parts === 'string' ? parts : String.raw({ raw: parts }, ...values)
}

/** The text to show for a failure, without what the bridge puts before it. */
export function interfaceErrorMessage(error: unknown, fallback = '操作失败，请重试。'): string {
  return error instanceof Error ? error.message : String(error ?? '') || fallback
}

/** Runs before the language changes and the page reloads; it may refuse by failing. Returns its removal. */
export function registerLanguageSave(_handler: () => void | Promise<void>): () => void {
  return () => {}
}

export function initializeI18n(_preferences: Pick<PreferenceStore, 'getItem'>): void {}
