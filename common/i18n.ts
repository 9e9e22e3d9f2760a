// The pages' translation runtime. Every interface text is written in simplified Chinese, which is its key.
export { joinList, joinTexts } from './i18n/join-texts.ts'
export { setupLanguageSwitcher } from './i18n/language-switcher.ts'
export { type Language, languageKey, languages } from './i18n/languages.ts'
export { initializeI18n, localizeStatic, uiHTML } from './i18n/markup.ts'
export {
  failureMessage,
  getLanguage,
  holdLanguageWhile,
  interfaceErrorMessage,
  languageTraits,
  namedErrorMessage,
  registerLanguageSave,
  t,
} from './i18n/translate.ts'
