// Builds the elements of lyrics: stanzas and the cue of the next screen. The screens and the sample of the look do.

import type { LyricStyle } from '../common/frames/hymn.ts'
import { t } from '../common/i18n.ts'
import { projectionFont } from '../common/projection-text-style.ts'
import { element, screenText } from '../common/ui-actions.ts'
import { type DisplaySection, type LyricPage, lyricUnits, nextCue } from './lyrics.ts'

const languageFont = (font: string): string => (font === 'serif' || font === 'sans-serif' ? font : projectionFont(font))

/** Gives the lyrics inside the element their sizes, heights and faces. */
export function writeLyricStyle(frame: HTMLElement, style: LyricStyle): void {
  const values = {
    size: `${style.size}%`,
    'line-height': style.lineHeight,
    align: style.align,
    primarySize: `${style.primarySize}%`,
    secondarySize: `${style.secondarySize}%`,
    primaryLineHeight: style.primaryLineHeight,
    secondaryLineHeight: style.secondaryLineHeight,
    primaryFont: languageFont(style.primaryFont),
    secondaryFont: languageFont(style.secondaryFont),
    // In the cue, too, the second language keeps its size beside the first.
    'cue-secondary': `${Math.min(100, (100 * style.secondarySize) / style.primarySize)}%`,
  }
  for (const [name, value] of Object.entries(values)) frame.style.setProperty(`--lyric-${name}`, String(value))
}

/** Tells the languages apart that need their own faces and line breaks; Chinese takes the stage's. */
export function textLanguage(text: string): string {
  if (/\p{Script=Hangul}/u.test(text)) return 'ko'
  return /\p{Script=Latin}/u.test(text) && !/\p{Script=Han}/u.test(text) ? 'en' : 'zh-CN'
}

/** In a bilingual song the first line of a unit is Chinese or Korean, the second English. */
function renderLine(className: string, text: string, position: number, style: LyricStyle): HTMLElement {
  const line = element('div', className, screenText(text))
  line.lang = textLanguage(text)
  if (style.bilingual) {
    if (line.lang !== 'ko') line.lang = position === 0 ? 'zh-CN' : 'en'
    line.classList.add(position === 0 ? 'lyric-primary' : 'lyric-secondary')
  }
  return line
}

export function renderStanza(section: DisplaySection, style: LyricStyle): HTMLElement {
  const stanza = element('section', 'hymn-stanza')
  if (style.showSection) stanza.append(element('div', 'hymn-stanza-label', screenText(section.label)))
  for (const unit of lyricUnits(section, style)) {
    const group = element('div', 'hymn-line-group')
    group.append(...unit.map((text, position) => renderLine('hymn-line', text, position, style)))
    stanza.append(group)
  }
  return stanza
}

/** The first lines that will be sung on the next screen. */
export function renderNextCue(next: LyricPage | undefined, style: LyricStyle): HTMLElement | undefined {
  const lines = nextCue(next, style)
  if (!lines.length) return undefined
  const cue = element('div', 'hymn-next-cue')
  cue.setAttribute('role', 'group')
  cue.setAttribute('aria-label', t('下一句'))
  cue.append(...lines.map(({ text, position }) => renderLine('hymn-next-line', text, position, style)))
  return cue
}
