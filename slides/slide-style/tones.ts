// The colours of pages and the arrangements of their text.
import { contrastingTextColor, isHexColor } from '../../common/ui-actions.ts'
import type { Slide, SlideTone } from '../types.ts'

const night: SlideTone = { background: '#151d36', text: '#fff', accent: '#aabce9' }

export const themes: Readonly<Record<string, SlideTone>> = {
  night,
  light: { background: '#ffffff', text: '#20253b', accent: '#405684' },
  purple: { background: '#302241', text: '#fff', accent: '#dec1ec' },
  green: { background: '#193630', text: '#fff', accent: '#b4d9bb' },
  warm: { background: '#fbf2e3', text: '#382a22', accent: '#876040' },
}

export const themeNames: Readonly<Record<string, string>> = {
  night: '深蓝',
  light: '白色',
  purple: '深紫',
  green: '墨绿',
  warm: '暖白',
}

/** For pages with a background picture. */
export const photoTone: SlideTone = { background: '#111824', text: '#fff', accent: '#efd3a6' }
/** For pages whose background picture stands beside the text. */
export const featureTone: SlideTone = { background: '#f5f1e9', text: '#202632', accent: '#8a633d' }

export const layoutNames: Readonly<Record<string, string>> = {
  center: '居中 · 欢迎、演示标题',
  cover: '封面 · 大标题',
  feature: '图文分栏',
  notice: '左对齐 · 活动公告',
  quote: '经文与歌词 · 大字居中',
  columns: '研读与公告 · 双栏',
  poster: '海报 · 醒目排字',
  framed: '礼仪 · 留白细框',
}

export const leftAlignedLayouts: ReadonlySet<string> = new Set(['columns', 'poster', 'cover', 'notice', 'feature'])

export function readSlideBackgroundColor(value: unknown): string | undefined {
  return isHexColor(value) ? value.toLowerCase() : undefined
}

/** The tone of a page without a background picture. */
export function solidSlideTone({
  backgroundColor,
  theme,
}: Partial<Pick<Slide, 'backgroundColor' | 'theme'>> = {}): SlideTone {
  const background = readSlideBackgroundColor(backgroundColor)
  if (background) {
    const text = contrastingTextColor(background)
    return { background, text, accent: text }
  }
  return (theme !== undefined && Object.hasOwn(themes, theme) && themes[theme]) || night
}

/** For text that is put onto the page. An imported page has a background of its own, which its theme doesn't know. */
export function addedTextColor(slide: Slide): string {
  const { sourceMode, sourceBackground } = slide
  const isDark = isHexColor(sourceBackground) && contrastingTextColor(sourceBackground) === '#ffffff'
  return sourceMode && isDark ? night.text : solidSlideTone(slide).text
}
