// The interface languages and the preference that holds the chosen one.

/** Each language by its own name and by its Chinese one, with its column in the message table. */
export const languages = [
  { id: 'zh-CN', name: '简体中文', label: '简体中文', column: undefined },
  { id: 'zh-TW', name: '繁體中文', label: '繁体中文', column: 0 },
  { id: 'en', name: 'English', label: '英文', column: 1 },
  { id: 'ko', name: '한국어', label: '韩文', column: 2 },
] as const

export type Language = (typeof languages)[number]['id']

export const languageKey = 'hanxing-ui-language-v1'

export const readLanguage = (value: unknown): Language => languages.find(({ id }) => id === value)?.id ?? 'zh-CN'
