// The inspector's side of the object editor, alone in a page: what is typed and pressed there, and what becomes of the
// objects.
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type { CatalogItem } from '../../slides/slide-shapes.ts'
import type { Slide, SlideObject } from '../../slides/types.ts'
import { openPart, type PartPage } from '../../testing/browser.ts'

/**
 * Lives on the window of the browser page. Tests reach it only through functions that `evaluate`
 * runs there, so what they read back is a copy.
 */
interface Scene {
  slide: Slide
  messages: string[]
  /** What the shape picker answers next. */
  shape?: Partial<CatalogItem>
}
/**
 * Both names exist in the browser page, not in the test process, so they may be used only inside
 * functions handed to `evaluate`. `beforeAll` puts `scene` on the window.
 */
declare const part: typeof import('../object-editor.ts')
declare const scene: Scene

let opened: PartPage
/**
 * A function, because `opened` has no value until `beforeAll` has run.
 */
const page = () => opened.page
/**
 * Follows the ids that `bind` gives to its controls, such as `slide-object-width`.
 */
const field = (key: string) => page().locator(`#slide-object-${key}`)
/**
 * The name must match as a whole: '保存' would otherwise also match a longer name such as
 * '保存当前对象样式'.
 */
const press = (name: string) => page().getByRole('button', { name, exact: true }).click()
/**
 * Answers a copy as of now. After another press it has to be called again to see what became of
 * the objects.
 */
const objects = () => page().evaluate(() => scene.slide.overlays!)
const message = () => page().evaluate(() => scene.messages.at(-1))
const focused = () =>
  page().evaluate(() => document.activeElement?.getAttribute('aria-label') ?? document.activeElement?.textContent)
/**
 * The rows run front to back, the overlays back to front: the last overlay is row 1.
 */
const layers = () => page().getByRole('group', { name: '可编辑元素' }).getByRole('button')
const chosenLayers = () =>
  layers().evaluateAll(rows => rows.filter(row => row.ariaPressed === 'true').map(row => row.ariaLabel))

/**
 * Starts a test with a page of its own. Every overlay gets a box of 400 by 200 at 100, 100, and
 * what the test gives goes over that: `{ y: 800 }` keeps the x of 100 and the width of 400.
 * Without `selected` nothing is chosen.
 */
async function show(overlays: Partial<SlideObject>[], selected?: string): Promise<void> {
  await page().evaluate(
    ([overlays, selected]) => {
      scene.slide = { title: '', body: '', theme: '', layout: '', overlays: JSON.parse(overlays!) }
      part.loadObjects()
      part.selectObject(selected)
      // Controls in closed parts are not visible, and Playwright waits for visibility before it
      // fills or clicks.
      for (const details of document.querySelectorAll('details')) details.open = true
    },
    [JSON.stringify(overlays.map(object => ({ x: 100, y: 100, width: 400, height: 200, ...object }))), selected],
  )
}

// One browser page serves all tests, and the editor is set up in it once. What a test leaves
// behind there, such as saved looks, is met by the next one.
beforeAll(async () => {
  opened = await openPart('editor/object-editor.ts', {
    html: '<div style="position: relative; width: 800px"><canvas></canvas></div><section></section>',
  })
  await page().evaluate(() => {
    // Hides the global name inside this function, but it is the same object that goes onto the
    // window, so the callbacks below see every later change. It has no slide until the first
    // `show`.
    const scene: Partial<Scene> = { messages: [] }
    Object.assign(window, { scene })
    part.setupObjectEditor({
      canvas: document.querySelector('canvas')!,
      container: document.querySelector('section')!,
      getSlide: () => scene.slide,
      isBusy: () => false,
      changed() {},
      selected() {},
      // Answers at once with what the test has put into `scene.shape`, without any picker being
      // drawn.
      chooseShape: (_anchor, _selected, choose) => choose(scene.shape as CatalogItem),
      report: message => scene.messages!.push(message),
    })
  })
})
// Otherwise `message` could answer with the last report of the test before.
beforeEach(() => page().evaluate(() => scene.messages.splice(0)))
// Errors gather over the whole run, so one that any test caused shows up here, after the last of
// them.
afterAll(() => expect(opened.errors).toEqual([]))

// The line starts with an x of -4000 and a height of 0, and both fields must count as valid, or
// nothing else could be typed there without a complaint about old values.
test('typed numbers keep to their limits, those that the page holds need not', async () => {
  await show([{ id: 'line', kind: 'shape', shape: 'line', x: -4000, height: 0 }], 'line')
  for (const key of ['x', 'height']) {
    expect(await field(key).evaluate((input: HTMLInputElement) => input.validity.valid), key).toBe(true)
  }
  // Too large by one, not a whole number, and empty although required. `bind` applies only valid
  // input, so width and y stay at 400 and 100, while 3200, the limit itself, is taken.
  for (const [key, typed] of [
    ['width', '3201'],
    ['y', '12.5'],
    ['rotation', ''],
  ] as const) {
    await field(key).fill(typed)
  }
  expect(await objects()).toMatchObject([{ x: -4000, y: 100, width: 400, height: 0 }])
  await field('width').fill('3200')
  expect(await objects()).toMatchObject([{ width: 3200 }])
})

// 真 is typed between a red run and a plain one and joins the red run before it. The field hands
// over the whole text, so the place of the change has to be found by comparing old and new words.
test('new words keep the look of those around them', async () => {
  const runs = [{ text: '恩典', style: { color: '#ff0000' } }, { text: '够用' }]
  await show([{ id: 'text', kind: 'text', text: '恩典够用', paragraphs: [{ runs }] }], 'text')
  await field('text').fill('恩典真够用')
  const [object] = await objects()
  expect(object!.paragraphs![0]!.runs).toEqual([{ text: '恩典真', style: runs[0]!.style }, { text: '够用' }])
})

test('layers are chosen one by one, in a row and together, and hidden together', async () => {
  await show([
    { id: 'a', kind: 'shape', name: 'A' },
    { id: 'b', kind: 'text', text: 'B' },
    { id: 'c', kind: 'image', hidden: true },
  ])
  // Waits until the list shows this page before rows are picked by their position.
  await expect.poll(() => layers().allTextContents()).toHaveLength(3)
  await layers().nth(0).click()
  expect(await chosenLayers()).toEqual(['1 · 图片 已隐藏'])
  // Shift takes the whole row from the layer clicked before to this one, so the middle layer is
  // chosen too although nobody clicked it.
  await layers()
    .nth(2)
    .click({ modifiers: ['Shift'] })
  expect(await chosenLayers()).toEqual(['1 · 图片 已隐藏', '2 · B', '3 · A'])
  expect(await field('width').count(), 'fields of a single object only').toBe(0)

  // Of the three chosen layers the image is hidden already, so the message counts 2.
  await press('隐藏所选')
  expect(await message()).toBe('已隐藏 2 个图层。')
  expect(await focused()).toBe('显示所选')
  await press('显示所选')
  // Showing a layer removes the key instead of storing false.
  expect((await objects()).some(object => 'hidden' in object)).toBe(false)

  // While this mode is on, a click adds or removes a single layer: the first click takes the image
  // out of the three, the second puts it back. Leaving the mode keeps just the layer chosen last.
  await press('多选')
  await layers().nth(0).click()
  expect(await chosenLayers()).toEqual(['2 · B', '3 · A'])
  await layers().nth(0).click()
  await press('多选')
  expect(await chosenLayers(), 'the one that was chosen last').toEqual(['1 · 图片'])
})

test('a locked object can only be unlocked, and the focus stays on its button', async () => {
  await show(
    [
      { id: 'a', kind: 'shape', locked: true },
      { id: 'b', kind: 'text' },
    ],
    'a',
  )
  // Looks at the fields, the icons below the layer list and the last section of the inspector,
  // which is where `show` in the panel appends the looks.
  const enabled = () =>
    page()
      .locator('.slide-object-properties, .slide-layer-actions, section > :last-child')
      .locator('input:enabled, textarea:enabled, button:enabled')
      .evaluateAll(controls => controls.map(({ ariaLabel }) => ariaLabel))
  expect(await enabled()).toEqual(['解锁'])
  await press('解锁')
  expect(await focused()).toBe('锁定')
  expect(await objects()).toMatchObject([{ locked: false }, {}])
  // The shape becomes the last overlay and so the front one. That disables the pressed button, and
  // the focus moves on to the row of the layer.
  await press('置于顶层')
  expect((await objects()).map(({ id }) => id)).toEqual(['b', 'a'])
  expect(await focused(), 'the button is of no use any more').toBe('1 · 形状')
  await press('复制图层')
  expect(await focused()).toBe('复制图层')
})

// The lower box starts at 800 and can grow only to 100, since the page ends at 900. More height
// can't mend it, so its letters have to shrink, but not below 8. The upper box has room enough to
// grow. The region that lists such texts goes away once both fit.
test('text that does not fit is named, found and mended', async () => {
  const long = {
    kind: 'text',
    text: '人若渴了，可以到我这里来喝。'.repeat(4),
    style: { size: 40 },
    height: 50,
  } as const
  await show([
    { id: 'top', name: '金句', ...long },
    { id: 'low', name: '出处', ...long, y: 800 },
  ])
  await press('定位：出处')
  await press('适应文字高度')
  expect((await objects())[1]!.height, 'the page ends there').toBe(100)
  expect(await message()).toContain('仍有文字超出边界')

  await press('定位：金句')
  await press('适应文字高度')
  expect(await message()).toContain('已完整容纳')
  await press('定位：出处')
  await press('缩小字号以适应')
  const [, low] = await objects()
  expect(low!.style!.size).toBeLessThan(40)
  expect(low!.style!.size).toBeGreaterThanOrEqual(8)
  expect(await page().getByRole('region', { name: '文字溢出检查' }).count()).toBe(0)
})

// From 500 the table can grow to 400 before it meets the end of the page at 900. Only smaller
// letters then make the cells fit.
test('a table whose text does not fit is named and mended like a text', async () => {
  const cell = { kind: 'text', text: '人若渴了，可以到我这里来喝。'.repeat(3), style: { size: 40 } } as const
  const tableData = { columns: [1, 1], rows: [1, 1], cells: [cell, cell].map(() => [{ ...cell }, { ...cell }]) }
  await show([{ id: 'table', kind: 'table', name: '日程', tableData, y: 500, height: 100 }])
  await press('定位：日程')
  await press('适应文字高度')
  expect((await objects())[0]!.height, 'the page ends there').toBe(400)
  await press('缩小字号以适应')
  expect(await message()).toContain('已完整容纳')
  expect(await page().getByRole('region', { name: '文字溢出检查' }).count()).toBe(0)
})

test('another shape takes over what it can show', async () => {
  await show([{ id: 'a', kind: 'shape', name: '矩形', fill: '#aabbcc', pptxPath: 'M0 0h24' }], 'a')
  const choose = async (shape: Partial<CatalogItem>) => {
    // Has to be in place before the click, because the picker answers at once.
    await page().evaluate(shape => Object.assign(scene, { shape }), shape)
    await field('shape').click()
  }
  expect(await field('cornerRadius').isVisible()).toBe(false)
  await choose({ id: 'roundRect', name: '圆角矩形', line: false })
  await expect.poll(() => field('cornerRadius').inputValue()).toBe('16')
  expect(await layers().allTextContents()).toEqual([expect.stringContaining('1 · 圆角矩形')])

  // A line has no area to fill, so the former fill colour becomes its stroke. The stored path has
  // to go, as it describes the outline of the shape before.
  await choose({ id: 'line', name: '直线', line: true })
  const [line] = await objects()
  expect(line).toMatchObject({ shape: 'line', name: '直线', stroke: '#aabbcc', strokeWidth: 5 })
  expect(line).not.toHaveProperty('pptxPath')
  expect(await page().getByText('线条颜色', { exact: true }).isVisible()).toBe(true)
  expect(await field('fill').isVisible()).toBe(false)
})

// The first stop is no colour and is dropped. One stop is left, too few for a gradient, so the
// swatch gets no image, while the caption still names the gradient that the object holds.
test('a plain colour takes the place of a gradient, and no stored colour can load anything', async () => {
  const stops = [
    { offset: 0, color: 'red), url(x.png)' },
    { offset: 1, color: '#00ff00ff' },
  ]
  await show([{ id: 'a', kind: 'shape', fill: 'url(y.png)', fillGradient: { stops } }], 'a')
  const row = page().locator('label', { has: field('fill') })
  expect(await row.textContent()).toContain('渐变填充')
  expect(await row.innerHTML()).not.toContain('url(')
  await field('fill').fill('#aabbcc')
  expect(await row.textContent()).toContain('#AABBCC')
  expect((await objects())[0]).not.toHaveProperty('fillGradient')
})

test('a new picture fills the box without distortion, and a refused file changes nothing', async () => {
  await show([{ id: 'a', kind: 'image', width: 1600, height: 900, borderPattern: 'dotted' }], 'a')
  const status = () => page().locator('.slide-picture-source [role="status"]').textContent()
  const replace = (name: string, mimeType: string, buffer: Buffer) =>
    page().locator('#slide-object-replace').setInputFiles({ name, mimeType, buffer })
  await replace('a.gif', 'image/gif', Buffer.from('GIF89a'))
  await expect.poll(status).toBe('请选择不超过 10 MB 的 PNG、JPEG 或 WebP 图片。')
  // The type is accepted here, but the content can't be decoded, so this takes another path than
  // the GIF before it.
  await replace('破损.png', 'image/png', Buffer.from('PNG'))
  await expect.poll(status).toBe('无法读取这张图片。')

  const address = await page().evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 400, height: 300 })
    canvas.getContext('2d')
    return canvas.toDataURL()
  })
  await replace('合影.png', 'image/png', Buffer.from(address.split(',')[1]!, 'base64'))
  await expect.poll(status).toBe('已替换为 合影.png。')
  // The box is 16:9, the picture 400 by 300. At full width only 225 of its 300 rows fit; the other
  // 75 are a quarter, cut as 0.125 above and 0.125 below.
  expect((await objects())[0]!.crop).toEqual({ top: 0.125, bottom: 0.125 })

  const border = field('borderStyle')
  expect(await border.inputValue()).toBe('dotted')
  await border.selectOption('dashed')
  expect((await objects())[0]).toMatchObject({ dashed: true })
  expect((await objects())[0]).not.toHaveProperty('borderPattern')
})

test('a look gets a name and serves other objects, and a damaged list is left alone', async () => {
  await show(
    [
      { id: 'a', kind: 'text', text: '甲', style: { size: 60, color: '#ff0000' } },
      { id: 'b', kind: 'text', text: '乙' },
      { id: 'c', kind: 'shape' },
    ],
    'a',
  )
  const name = page().getByLabel('预设名称')
  await press('保存当前对象样式')
  expect(await message()).toBe('请先输入预设名称。')
  // The space at the end is dropped from the name, as the message shows. A second Enter then meets
  // the name that was just stored.
  await name.fill('金句 ')
  await name.press('Enter')
  expect(await message()).toBe('已将“金句”保存到本机样式库。')
  await name.press('Enter')
  expect(await message()).toBe('此名称已存在，请使用其他名称。')

  await page().evaluate(() => part.selectObject('b'))
  await press('应用样式：金句')
  // The look brings size and colour along, while the words of the object stay its own.
  expect((await objects())[1]).toMatchObject({ text: '乙', style: { size: 60, color: '#ff0000' } })
  expect(await focused()).toBe('应用样式：金句')
  await page().evaluate(() => part.selectObject('c'))
  expect(await page().getByText('暂无形状样式').isVisible()).toBe(true)
})

test('a damaged list of looks is never written over', async () => {
  await show([{ id: 'a', kind: 'shape' }], 'a')
  // An object where a list is expected stands for the damage. Saving is replaced by a function
  // that throws, so an attempt to write can't end in the expected message. The replacement stays
  // in the shared page, so tests that save looks belong before this one.
  await page().evaluate(() => {
    const data = { key: 'hanxing-slide-object-presets-v1', value: '{}' }
    new BroadcastChannel('hanxing-settings-sqlite-v1').postMessage(data)
    window.localPreferences.save = () => {
      throw new Error('written')
    }
  })
  // The broadcast arrives at some later time, so the object is selected again on each try until
  // the inspector has noticed.
  const seen = () =>
    page()
      .evaluate(() => part.selectObject('a'))
      .then(message)
  await expect.poll(seen).toBe('样式库格式有误。')
  await page().getByLabel('预设名称').fill('底色')
  // Without this, the report from the polling above would satisfy the last check even if the press
  // reported nothing.
  await page().evaluate(() => scene.messages.splice(0))
  await press('保存')
  expect(await message()).toBe('样式库格式有误。')
})
