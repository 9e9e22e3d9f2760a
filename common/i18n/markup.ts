// Translates markup: the page's own at its start, and templates before their values go in.
import { languageKey, readLanguage } from './languages.ts'
import { loadMessages, pageLocale, t, translate } from './translate.ts'

const attributes = ['title', 'aria-label', 'aria-description', 'aria-valuetext', 'placeholder', 'alt']
const untranslated = 'script, style, noscript, [translate="no"]'

/** Replaces the texts of an element itself; its children have their own turn. */
function translateElement(element: Element, translateText: (text: string) => string): void {
  const names = element.matches('option, optgroup') ? [...attributes, 'label'] : attributes
  for (const name of names) {
    const value = element.getAttribute(name)
    if (value !== null) element.setAttribute(name, translateText(value))
  }
  for (const node of element.childNodes) {
    if (node.nodeType !== Node.TEXT_NODE) continue
    const text = node.nodeValue ?? ''
    const key = text.trim()
    if (key) node.nodeValue = text.replace(key, () => translateText(key))
  }
}

/** Translates the static markup of an element and of all under it, in place. */
export function localizeStatic(root: Element): void {
  for (const element of [root, ...root.querySelectorAll('*')]) {
    if (!element.closest(untranslated)) translateElement(element, translate)
  }
}

const slotMark = (position: number | string) => `__I18N_SLOT_${position}__`
const toPlaceholders = (text: string) => text.replace(/__I18N_SLOT_(\d+)__/g, '{$1}')
const toMarks = (text: string) => text.replace(/\{(\d+)\}/g, (_, position) => slotMark(position))

/**
 * Markup with its texts translated. Values go in afterwards and as markup, so pass only safe ones and set
 * the texts of users into the built elements. A value can't stand directly in a `<table>`: parsing moves
 * it out.
 */
export function uiHTML(parts: TemplateStringsArray | string, ...values: unknown[]): string {
  const template = document.createElement('template')
  template.innerHTML = typeof parts === 'string' ? parts : parts.reduce((all, part, n) => all + slotMark(n - 1) + part)
  for (const element of template.content.querySelectorAll('*')) {
    if (!element.closest(untranslated)) {
      translateElement(element, text => toMarks(translate(toPlaceholders(text))))
    }
  }
  // Parsing writes a value in the place of an attribute's name in small letters and gives it an empty value.
  return template.innerHTML.replace(/__I18N_SLOT_(\d+)__|__i18n_slot_(\d+)__(?:="")?/g, (_, text, name) =>
    String(values[Number(text ?? name)] ?? ''),
  )
}

/** Applies the saved language to the page, before any content of users is on it. */
export async function initializeI18n(preferences: Pick<Storage, 'getItem'>): Promise<void> {
  const language = readLanguage(preferences.getItem(languageKey))
  await loadMessages(language)
  pageLocale().language = language
  const root = document.documentElement
  root.lang = language
  localizeStatic(root)
  delete root.dataset.untranslated
  // Texts that the style sheet shows.
  root.style.setProperty('--ui-body-placeholder', JSON.stringify(t('输入正文，选中文字后可设置格式')))
  root.style.setProperty('--ui-empty-group', JSON.stringify(t('此分组暂无页面，请在左侧新建页面')))
}
