import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { expect, test } from 'vitest'
import { openPart } from '../testing/browser.ts'
import type * as part from './slide-fonts.ts'
import { defaultSlideFont, objectFont, slideFontFamily, slideFontName, validEmbeddedSlideFont } from './slide-fonts.ts'

const digits = '0123456789abcdef01234567'
const objectFallback = '"PingFang SC", "Microsoft YaHei", sans-serif'

test.each<[font: unknown, page: string, object: string]>([
  ['kai', 'Kaiti, "Kaiti SC", KaiTi, serif', '"Kaiti SC", "KaiTi", serif'],
  ['auto', defaultSlideFont, objectFallback],
  ['yahei', '"Microsoft YaHei", "PingFang SC", "Noto Sans CJK SC", sans-serif', slideFontFamily('yahei')],
  ['', objectFallback, objectFallback],
  [undefined, objectFallback, objectFallback],
  ['family:serif', 'serif', 'serif'],
  ['family:A "B" \\C', '"A \\"B\\" \\\\C", system-ui, sans-serif', slideFontFamily('family:A "B" \\C')],
  ['monospace', '"monospace", system-ui, sans-serif', slideFontFamily('monospace')],
  ['constructor', '"constructor", system-ui, sans-serif', slideFontFamily('constructor')],
  [
    `embedded:${digits}:Kai One`,
    `"embedded:${digits}:Kai One", "Kai One", ${defaultSlideFont}`,
    slideFontFamily(`embedded:${digits}:Kai One`),
  ],
  [
    `embedded:${digits}0:Kai`,
    `"embedded:${digits}0:Kai", system-ui, sans-serif`,
    slideFontFamily(`embedded:${digits}0:Kai`),
  ],
])('the families of %j', (font, page, object) => {
  expect(slideFontFamily(font)).toBe(page)
  expect(objectFont(font)).toBe(object)
})

test('a font is shown by the name that people know', () => {
  expect([`embedded:${digits}:Kai One`, 'family:Kai One', 'kai'].map(slideFontName)).toEqual([
    'Kai One',
    'Kai One',
    'kai',
  ])
})

test('only whole faces of an imported file are taken', () => {
  const face = { font: `embedded:${digits}:Kai`, weight: '400', style: 'normal', blob: new Blob(['font']) }
  expect(validEmbeddedSlideFont(face)).toBe(true)
  const broken = [
    { font: face.font.toUpperCase() },
    { font: `embedded:${digits}:` },
    { weight: '500' },
    { style: 'oblique' },
    { blob: new Blob() },
    { blob: 'font' },
  ]
  for (const fields of broken)
    expect(validEmbeddedSlideFont({ ...face, ...fields }), JSON.stringify(fields)).toBe(false)
  expect(validEmbeddedSlideFont(null)).toBe(false)
})

test('a canvas takes every font text, whatever a file calls its fonts', async () => {
  const { page, close } = await openPart('common/slide-fonts.ts')
  const refused = await page.evaluate(
    names => {
      const { slideFontGroups, objectFont, slideFontFamily } = (window as unknown as { part: typeof part }).part
      const context = document.createElement('canvas').getContext('2d')!
      const fonts = [...slideFontGroups.flatMap(([, entries]) => entries.map(([id]) => id)), ...names]
      return fonts.filter(font =>
        [objectFont(font), slideFontFamily(font)].some(family => {
          context.font = '10px serif'
          context.font = `italic 700 23.45px ${family}`
          return !context.font.includes('23.45px')
        }),
      )
    },
    [
      `embedded:${digits}:A "B"; {c}`,
      'family:A "B" \\',
      'family:new\nline',
      'family:serif',
      'inherit',
      '微軟正黑體',
      '1 2,3',
    ],
  )
  expect(refused).toEqual([])
  await close()
})

test('an embedded font is drawn with once it is loaded, loaded once, and tried again after a failure', async () => {
  const font = readFileSync(resolve(import.meta.dirname, '../assets/fonts/NotoSansSC.woff2'))
  const { page, close } = await openPart('common/slide-fonts.ts', {
    handle: request => (request.url.endsWith('/font') ? new Response(font) : undefined),
  })
  const result = await page.evaluate(async name => {
    const { loadEmbeddedSlideFonts, slideFontFamily } = (window as unknown as { part: typeof part }).part
    const context = document.createElement('canvas').getContext('2d')!
    context.font = `40px ${slideFontFamily(name).split(',')[0]}, monospace`
    const width = () => context.measureText('Wwiill,.').width
    const face = { font: name, weight: '400', style: 'normal' }
    const before = width()
    await loadEmbeddedSlideFonts([{ ...face, blob: new Blob(['no font']) }])
    const afterFailure = { width: width(), faces: document.fonts.size }
    const blob = await (await fetch('/font')).blob()
    await Promise.all([loadEmbeddedSlideFonts([{ ...face, blob }]), loadEmbeddedSlideFonts([{ ...face, blob }])])
    const family = [...document.fonts].map(({ family }) => family)
    return { before, afterFailure, after: width(), family }
  }, `embedded:${digits}:A Font That Nobody Has`)
  expect(result.afterFailure).toEqual({ width: result.before, faces: 0 })
  expect(result.after).not.toBe(result.before)
  expect(result.family).toHaveLength(1)
  await close()
})
