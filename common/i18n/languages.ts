// The interface languages and the preference that holds the chosen one.

/**
 * Each language by its own name and by its Chinese one, with its column in the message table, whether blanks part its
 * words, and whether its people read the Chinese texts that have no translation.
 */
export const languages = [
  { id: 'zh-CN', name: '简体中文', label: '简体中文', column: undefined, isSpaced: false, readsChinese: true },
  { id: 'zh-TW', name: '繁體中文', label: '繁体中文', column: 0, isSpaced: false, readsChinese: true },
  { id: 'en', name: 'English', label: '英文', column: 1, isSpaced: true, readsChinese: false },
  { id: 'ko', name: '한국어', label: '韩文', column: 2, isSpaced: true, readsChinese: false },
] as const

export type Language = (typeof languages)[number]['id']

export const languageKey = 'hanxing-ui-language-v1'

/** In `localStorage`, where the next start finds it before any module has loaded. */
export const languageMirrorKey = 'velarion-console-language'

export const languageById = (language: Language): (typeof languages)[number] =>
  languages.find(({ id }) => id === language)!

export const readLanguage = (value: unknown): Language => languages.find(({ id }) => id === value)?.id ?? 'zh-CN'

/** The first of the system's languages that the program speaks. */
export function systemLanguage(tags: readonly string[]): Language | undefined {
  for (const tag of tags) {
    const { language, script } = new Intl.Locale(tag).maximize()
    if (language === 'zh') return script === 'Hant' ? 'zh-TW' : 'zh-CN'
    if (language === 'en' || language === 'ko') return language
  }
  return undefined
}
