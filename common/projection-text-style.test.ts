/*
 * Checks in a browser page how appearances are cleaned, edited and measured for contrast. The page
 * is opened once and shared, so each editing case first replaces the body with a new form. Node
 * holds the cases and the expectations, while the module under test runs in the page; just plain
 * data and source text cross between them.
 */
import { beforeAll, expect, test } from 'vitest'
import { openPart, type PartPage } from '../testing/browser.ts'
import type { TextAppearance } from './frames/text-appearance.ts'
import type * as textStyle from './projection-text-style.ts'

/**
 * A type for the compiler only: the value exists in the page, so it can be used inside `evaluate`
 * callbacks but not in Node.
 */
declare const part: typeof textStyle

let opened: PartPage

beforeAll(async () => {
  opened = await openPart('common/projection-text-style.ts')
})

test('an appearance is made clean, its fields always in the same order', async () => {
  // Compared as JSON text because `toEqual` ignores the order of fields. JSON also drops undefined
  // fields, which is why the third record, whose fallback has no title or section colour, comes
  // back with three fields.
  const records = await opened.page.evaluate(() =>
    [
      part.projectionTextStyle({
        font: 'arial',
        color: '#ABCDEF',
        titleColor: '#fff',
        sectionColor: 'red',
        background: 7,
      }),
      part.scriptureTextStyle({}),
      part.projectionTextStyle({ font: 'kai' }, { background: '#152b36', color: '#ffffff' }),
    ].map(record => JSON.stringify(record)),
  )
  // In the first record '#fff', 'red' and 7 are refused and replaced by the graphite palette's
  // colours, and the unknown font becomes the first one offered.
  expect(records).toEqual([
    '{"background":"#171a20","color":"#abcdef","titleColor":"#dce6f6","sectionColor":"#b9c9de","font":"sans-serif"}',
    '{"background":null,"color":"#ffffff","titleColor":"#e8dcc4","sectionColor":null,"font":"sans-serif"}',
    '{"background":"#152b36","color":"#ffffff","font":"kai"}',
  ])
})

const scripture: TextAppearance = {
  background: null,
  color: '#ffffff',
  titleColor: '#e8dcc4',
  sectionColor: null,
  font: 'sans-serif',
}

/** Mounts the fields, does what `act` says, and reads the appearance. */
async function edit(lyric: boolean, act: (form: HTMLFormElement) => void): Promise<object> {
  return opened.page.evaluate(
    ({ style, lyric, act }) => {
      document.body.innerHTML = '<form><div></div></form>'
      const form = document.forms[0]!
      const fields = part.mountProjectionTextFields(form.querySelector('div')!, style, {
        title: '约翰福音',
        section: '3:16',
        body: '神爱世人',
        lyric,
      })
      // A function cannot be passed into the page, so `act` arrives as source and is rebuilt here.
      // It may use its argument and the page's globals, but nothing from this module.
      new Function('form', `(${act})(form)`)(form)
      // An empty warning or a missing pressed palette adds no field, so a case that doesn't list
      // them also proves that they are absent.
      const warning = form.querySelector('.text-appearance-warning')?.textContent
      const pressed = form.querySelector('.text-palette-option[aria-pressed="true"] .text-palette-name')?.textContent
      return { ...fields.readStyle(), ...(warning && { warning }), ...(pressed && { pressed }) }
    },
    { style: scripture, lyric, act: act.toString() },
  )
}

const palette = {
  background: '#13243a',
  color: '#f5faff',
  titleColor: '#d7e8ff',
  font: 'sans-serif',
  pressed: '深海蓝',
}

const edits: { name: string; lyric?: boolean; act(form: HTMLFormElement): void; reads: object }[] = [
  { name: 'untouched, the default stays the default', act: () => {}, reads: scripture },
  {
    name: 'a palette lets the numbers of scripture follow the title',
    // Index 1 is the second built-in palette, the one whose name `pressed` expects.
    act: form => form.querySelectorAll<HTMLElement>('.text-palette-option')[1]?.click(),
    reads: { ...palette, sectionColor: null },
  },
  {
    name: 'a palette gives lyrics its own section colour',
    lyric: true,
    act: form => form.querySelectorAll<HTMLElement>('.text-palette-option')[1]?.click(),
    reads: { ...palette, sectionColor: '#b4d2fa' },
  },
  {
    name: 'a colour of its own ends the following, and faint text is named',
    act: form => {
      const input = form.querySelector<HTMLInputElement>('[name="sectionColor"]')!
      input.value = '#202020'
      // Setting a value by script fires no event. This one must bubble, because the preview is
      // refreshed by a listener on the form.
      input.dispatchEvent(new Event('input', { bubbles: true }))
    },
    reads: { ...scripture, sectionColor: '#202020', warning: '部分文字与背景的对比度低于 4.5:1。' },
  },
  {
    name: 'the reset brings back the colours and keeps the font',
    act: form => {
      form.querySelector<HTMLSelectElement>('[name="font"]')!.value = 'kai'
      // Moves all the colours away from the default first, so that the reset has something to
      // undo.
      form.querySelectorAll<HTMLElement>('.text-palette-option')[4]?.click()
      form.querySelector<HTMLElement>('.text-appearance-reset-colors')?.click()
    },
    reads: { ...scripture, font: 'kai' },
  },
]

test.each(edits)('$name', async ({ lyric = false, act, reads }) => {
  expect(await edit(lyric, act)).toEqual(reads)
  expect(opened.errors).toEqual([])
})

test('contrast is that of the faintest text', async () => {
  const ratios = await opened.page.evaluate(() => {
    const black = { background: '#000000', titleColor: '#ffffff', color: '#ffffff', sectionColor: '#ffffff' }
    return [black, { ...black, sectionColor: '#000000' }].map(part.projectionTextContrast)
  })
  // White on black gives (1 + 0.05) / (0 + 0.05) = 21, up to rounding. One black text on black
  // gives 0.05 / 0.05 = 1, and that smallest ratio wins over the two white texts.
  expect(ratios).toEqual([expect.closeTo(21), 1])
})
