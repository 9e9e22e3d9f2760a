// Font values: the short stable texts by which records name a font, the families that a canvas draws them
// with, the catalog that the editor offers, and the fonts that imported documents bring along.

import type { EmbeddedFont } from './embedded-font.ts'

export const defaultSlideFont = '"PingFang SC", "Microsoft YaHei", "Noto Sans CJK SC", sans-serif'
const objectFallback = '"PingFang SC", "Microsoft YaHei", sans-serif'
const chineseSerif = '"Songti SC", SimSun, "Noto Serif CJK SC", serif'
const chineseKai = 'Kaiti, "Kaiti SC", KaiTi, serif'
const yaHei = '"Microsoft YaHei", "PingFang SC", "Noto Sans CJK SC", sans-serif'

/** The id is what records hold, so it never changes; the last text holds further names to search by. */
export type SlideFontEntry = readonly [id: string, label: string, family: string, searchNames: string]

export const slideFontGroups: readonly (readonly [label: string, fonts: readonly SlideFontEntry[]])[] = [
  ['', [['auto', '跟随模板', defaultSlideFont, '']]],
  [
    '中文字体',
    [
      ['sans', '黑体', defaultSlideFont, 'Heiti'],
      ['serif', '宋体', chineseSerif, 'Songti SimSun'],
      ['kai', '楷体', chineseKai, 'KaiTi Kaiti'],
      ['yahei', '微软雅黑', yaHei, 'Microsoft YaHei'],
      ['pingfang', '苹方', defaultSlideFont, 'PingFang SC'],
      ['fangsong', '仿宋', `FangSong, STFangsong, ${chineseSerif}`, 'FangSong'],
      ['dengxian', '等线', `DengXian, ${yaHei}`, 'DengXian'],
      [
        'source-han-sans',
        '思源黑体',
        `"Source Han Sans SC", "Noto Sans SC", "Noto Sans CJK SC", ${objectFallback}`,
        'Source Han Sans Noto Sans',
      ],
    ],
  ],
  [
    '西文字体',
    [
      ['latin', 'Inter / 无衬线', 'Inter, Arial, "PingFang SC", "Microsoft YaHei", sans-serif', ''],
      ['arial', 'Arial', `Arial, "Liberation Sans", ${defaultSlideFont}`, ''],
      ['calibri', 'Calibri', `Calibri, Carlito, Arial, ${defaultSlideFont}`, ''],
      ['times', 'Times New Roman', `"Times New Roman", "Liberation Serif", Times, ${chineseSerif}`, ''],
      ['courier-new', 'Courier New', '"Courier New", "Liberation Mono", Courier, monospace', ''],
    ],
  ],
]

const catalogFamilies = new Map(slideFontGroups.flatMap(([, fonts]) => fonts.map(([id, , family]) => [id, family])))

/** Objects drew these before there was a catalog, and stored pages must keep their look. */
const olderObjectFamilies = new Map([
  ['auto', objectFallback],
  ['sans', objectFallback],
  ['serif', '"Songti SC", "SimSun", serif'],
  ['kai', '"Kaiti SC", "KaiTi", serif'],
  ['latin', 'Arial, sans-serif'],
])

const familyPrefix = 'family:'
const genericFamilies = new Set(['system-ui', 'sans-serif', 'serif', 'monospace'])
const embeddedFont = /^embedded:[0-9a-f]{24}:(.{1,160})$/

/** The families for page text and projected text, in the syntax of a canvas font. */
export function slideFontFamily(font: unknown): string {
  if (typeof font !== 'string' || !font) return objectFallback
  const family = catalogFamilies.get(font)
  if (family) return family
  const embeddedName = embeddedFont.exec(font)?.[1]
  if (embeddedName) return `${JSON.stringify(font)}, ${JSON.stringify(embeddedName)}, ${defaultSlideFont}`
  const name = slideFontName(font)
  if (name !== font && genericFamilies.has(name)) return name
  return `${JSON.stringify(name)}, system-ui, sans-serif`
}

export function objectFont(font: unknown): string {
  return (typeof font === 'string' && olderObjectFamilies.get(font)) || slideFontFamily(font)
}

/** The name that people know the font by. */
export function slideFontName(font: string): string {
  return embeddedFont.exec(font)?.[1] ?? (font.startsWith(familyPrefix) ? font.slice(familyPrefix.length) : font)
}

const maxFontBytes = 16 * 1024 * 1024

export function validEmbeddedSlideFont(face: unknown): face is EmbeddedFont {
  if (typeof face !== 'object' || face === null) return false
  const { font, weight, style, blob } = face as Partial<Record<keyof EmbeddedFont, unknown>>
  return (
    typeof font === 'string' &&
    embeddedFont.test(font) &&
    (weight === '400' || weight === '700') &&
    (style === 'normal' || style === 'italic') &&
    blob instanceof Blob &&
    blob.size > 0 &&
    blob.size <= maxFontBytes
  )
}

/** Running and finished loads, by font, weight and style. */
const loads = new Map<string, Promise<void>>()
let loadedFaces = 0

/** Grows with every font that arrives: text that was measured before may be wider or narrower now. */
export const loadedSlideFonts = (): number => loadedFaces

async function loadFace({ font, weight, style, blob }: EmbeddedFont): Promise<void> {
  const face = new FontFace(font, await blob.arrayBuffer(), { weight, style })
  document.fonts.add(await face.load())
  loadedFaces += 1
}

/** Waits until every valid face is there or has failed. A face that failed is tried again by the next call. */
export async function loadEmbeddedSlideFonts(faces: readonly unknown[] | undefined): Promise<void> {
  await Promise.all(
    (faces ?? []).filter(validEmbeddedSlideFont).map(face => {
      const key = JSON.stringify([face.font, face.weight, face.style])
      let load = loads.get(key)
      if (!load) {
        load = loadFace(face).catch(() => void loads.delete(key))
        loads.set(key, load)
      }
      return load
    }),
  )
}
