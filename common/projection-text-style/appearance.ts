// How scripture and lyric text may look: the clean records, the built-in palettes, the fonts and the contrast.

import type { ProjectionFont, TextAppearance } from '../frames/text-appearance.ts'
import { slideFontFamily } from '../slide-fonts.ts'
import { isHexColor, luminance } from '../ui-actions.ts'
import { fieldsOf } from '../unchecked.ts'

export type ColorRole = 'background' | 'titleColor' | 'color' | 'sectionColor'
export type TextColors = Pick<TextAppearance, ColorRole>
/** Colours that are all set, as the form's pickers hold them. */
export type ColorSet = Record<ColorRole, string>

export interface ProjectionPalette extends ColorSet {
  name: string
}

const textRoles = ['titleColor', 'color', 'sectionColor'] as const
export const colorRoles = ['background', ...textRoles] as const

export const defaultScriptureTextStyle: Readonly<TextAppearance> = {
  background: null,
  color: '#ffffff',
  titleColor: '#e8dcc4',
  sectionColor: null,
  font: 'sans-serif',
}

/** What the background picker shows while a scene keeps its own background. */
export const scriptureBackgroundSample = '#080e15'

const graphite: ProjectionPalette = {
  name: '石墨白',
  background: '#171a20',
  titleColor: '#dce6f6',
  color: '#ffffff',
  sectionColor: '#b9c9de',
}

export const projectionPalettes: readonly ProjectionPalette[] = [
  graphite,
  { name: '深海蓝', background: '#13243a', titleColor: '#d7e8ff', color: '#f5faff', sectionColor: '#b4d2fa' },
  { name: '松林绿', background: '#173027', titleColor: '#d8f0de', color: '#f5fff7', sectionColor: '#aedcca' },
  { name: '暖金棕', background: '#2e221a', titleColor: '#ffe0a3', color: '#fff6e7', sectionColor: '#e8c79e' },
  { name: '暖白墨', background: '#faf5ea', titleColor: '#3c3021', color: '#221f1a', sectionColor: '#64543c' },
]

export const fontOptions: readonly { id: ProjectionFont; label: string; slideFont: string }[] = [
  { id: 'sans-serif', label: '黑体', slideFont: 'sans' },
  { id: 'serif', label: '宋体', slideFont: 'serif' },
  { id: 'kai', label: '楷体', slideFont: 'kai' },
  { id: 'fangsong', label: '仿宋', slideFont: 'fangsong' },
  { id: 'pingfang', label: '苹方', slideFont: 'pingfang' },
  { id: 'yahei', label: '微软雅黑', slideFont: 'yahei' },
]

function fontOption(value: unknown) {
  return fontOptions.find(option => option.id === value) ?? fontOptions[0]!
}

export function normalizeProjectionFont(value: unknown): ProjectionFont {
  return fontOption(value).id
}

/** The font stack of a projection font. */
export function projectionFont(value: unknown): string {
  return slideFontFamily(fontOption(value).slideFont)
}

function readColor<T>(value: unknown, fallback: T): string | T {
  return isHexColor(value) ? value.toLowerCase() : fallback
}

/** A clean appearance; what the input lacks comes from the fallback, which may leave colours open. */
export function projectionTextStyle(input: unknown, fallback?: TextColors): TextAppearance
export function projectionTextStyle(
  input: unknown,
  fallback: Partial<TextColors>,
): Partial<TextAppearance> & Pick<TextAppearance, 'font'>
export function projectionTextStyle(input: unknown, fallback: Partial<TextColors> = graphite): Partial<TextAppearance> {
  const given = fieldsOf(input)
  return {
    background: readColor(given.background, fallback.background),
    color: readColor(given.color, fallback.color),
    titleColor: readColor(given.titleColor, fallback.titleColor),
    sectionColor: readColor(given.sectionColor, fallback.sectionColor),
    font: normalizeProjectionFont(given.font),
  }
}

export function scriptureTextStyle(input: unknown): TextAppearance {
  return projectionTextStyle(input, defaultScriptureTextStyle)
}

/** The smallest contrast ratio between the background and a text colour, from 1 to 21. */
export function projectionTextContrast(colors: ColorSet): number {
  const ground = luminance(colors.background)
  return Math.min(
    ...textRoles.map(role => {
      const text = luminance(colors[role])
      return (Math.max(ground, text) + 0.05) / (Math.min(ground, text) + 0.05)
    }),
  )
}
