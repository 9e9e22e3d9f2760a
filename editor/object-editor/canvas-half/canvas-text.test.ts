// Writing on the canvas, and the look of what is written.
import { expect, test } from 'vitest'
import type { Paragraph, Slide, SlideObject, TextStyle } from '../../../slides/types.ts'
import { canvas } from '../../../testing/editor-canvas.ts'
import type { EditorParts } from '../../../testing/editor-page.ts'
import { shareEditor } from '../../../testing/shared-editor.ts'
import type { TextChanges } from '../../types.ts'

declare const part: EditorParts

shareEditor()

/**
 * Four letters of 100 units each. The first starts about 10 units inside the box, so the gap
 * between the second and the third is near x 410.
 */
const textBox = (fields: Partial<SlideObject> = {}): SlideObject => ({
  id: 'text',
  kind: 'text',
  x: 200,
  y: 200,
  width: 600,
  height: 200,
  text: '人若渴了',
  style: { size: 100, color: '#ffffff' },
  ...fields,
})
/**
 * The text area exists only while a text is being written, so its count tells whether the writing
 * has ended.
 */
const writing = () => canvas.page.locator('.slide-canvas-text-editor')
const object = async () => (await canvas.objects())[0]!
/**
 * Two equal numbers are a caret, two different ones are selected letters.
 */
const selection = () => writing().evaluate((input: HTMLTextAreaElement) => [input.selectionStart, input.selectionEnd])
const menu = () => canvas.page.getByRole('menu')

test.each([
  ['upright', {}, [415, 270]],
  ['turned by a quarter', { rotation: 90 }, [530, 215]],
  ['in the middle', { style: { size: 100, align: 'center' }, verticalAlign: 'middle' }, [510, 300]],
] satisfies [string, Partial<SlideObject>, [number, number]][])(
  'a double click on a text that is %s puts the caret between the letters',
  async (_, fields, [x, y]) => {
    await canvas.show([textBox(fields)])
    await canvas.click(x, y, { clickCount: 2 })
    expect(await selection()).toEqual([2, 2])
  },
)

test('letters are written into the object with the look of their neighbours, and Escape takes all back', async () => {
  const paragraphs: Paragraph[] = [{ runs: [{ text: '人若', style: { weight: '700' } }, { text: '渴了' }] }]
  await canvas.show([textBox({ paragraphs })])
  const before = await object()
  const { keyboard } = canvas.page
  // Opens the text with the caret after '人若', the end of the bold run.
  await canvas.click(415, 270, { clickCount: 2 })
  await keyboard.type('真')
  await keyboard.press('Enter')
  expect((await object()).text).toBe('人若真\n渴了')
  // The new letter takes the weight of the bold run before it, and the line break leaves that run
  // in the first paragraph.
  expect((await object()).paragraphs![0]!.runs.every(({ style }) => style?.weight === '700')).toBe(true)
  await keyboard.press('Escape')
  // Compares the whole object, so that neither text nor paragraphs keep a trace of the writing.
  expect(await object()).toEqual(before)
  expect(await canvas.focused()).toBe('slide-editor-preview')

  await canvas.show([textBox()])
  await canvas.click(415, 270, { clickCount: 2 })
  await keyboard.type('真')
  await keyboard.press('Escape')
  expect(await object(), 'no paragraphs where there were none').toEqual(textBox())
  // Escape can be undone like any other change, which brings the typed letter back.
  await keyboard.press('Control+z')
  expect((await object()).text, 'the key was a slip').toBe('人若真渴了')
})

test.each([
  ['an object', [textBox({ style: { size: 60, color: '#ffffff' } })], {}, [300, 240]],
  ['the title', [], { title: '人若渴了', titleStyle: { size: 60 } }, [800, 450]],
] satisfies [string, SlideObject[], Partial<Slide>, number[]][])(
  'letters that are selected in %s stay so through every tool, and the next key is meant for them',
  async (_, objects, slide, [x, y]) => {
    const { page } = canvas
    const { keyboard } = page
    const tools = page.locator('.slide-floating-tools')
    await canvas.show(objects, slide)
    await canvas.click(x!, y!, { clickCount: 2 })
    // Home and two steps with Shift select the letters 0 to 2 wherever the double click has put
    // the caret.
    await keyboard.press('Home')
    for (const _ of [1, 2]) await keyboard.press('Shift+ArrowRight')
    await tools.getByRole('button', { name: '加粗' }).click()
    expect(await selection()).toEqual([0, 2])
    await tools.getByRole('button', { name: '增大字号' }).click()
    await tools.getByRole('button', { name: '文字颜色和高亮' }).click()
    await page.locator('#slide-text-colors').getByRole('button', { name: '#ff7875' }).click()
    // Choosing a colour or a font moves the focus into a list. It must come back to the text
    // without losing the selected letters.
    await expect.poll(canvas.focused).toBe('slide-canvas-text-editor')
    await tools.getByRole('combobox', { name: '字体' }).click()
    await page.getByText('宋体', { exact: true }).last().click()
    await expect.poll(canvas.focused).toBe('slide-canvas-text-editor')
    expect(await selection()).toEqual([0, 2])
    const { overlays, titleRuns } = await page.evaluate(() => part.copyRecord(part.session.slide()!))
    // The runs of an object hold their look in a style of their own, those of the title directly
    // on the run. Colour and font were set by separate tools, so both together show that the
    // second didn't replace the first.
    expect((overlays?.[0]?.paragraphs?.[0]?.runs ?? titleRuns)![0]).toMatchObject(
      objects.length
        ? { text: '人若', style: { color: '#ff7875', font: 'serif' } }
        : { color: '#ff7875', font: 'serif' },
    )
    await page.locator('#slide-format-fields').getByRole('radio', { name: '居中' }).click()
    // Deletes the two selected letters. If the last tool had lost the selection, or kept the
    // focus, other letters or none would go.
    await keyboard.press('Backspace')
    expect(await writing().inputValue()).toBe('渴了')
    await keyboard.press('Control+z')
    expect(await writing().inputValue(), 'a step back leaves the text open').toBe('人若渴了')
  },
)

test('whatever ends the writing keeps the words; a look into another program does not end it', async () => {
  await canvas.show([textBox()])
  const { keyboard, page } = { keyboard: canvas.page.keyboard, page: canvas.page }
  await canvas.click(415, 270, { clickCount: 2 })
  // The window loses the focus, its text area stays the active element.
  await writing().dispatchEvent('blur')
  await keyboard.type('1')
  // Ends the writing from the keyboard. The '1' typed after the blur is in the text, which now has
  // five letters.
  await keyboard.press('Control+Enter')
  expect(await writing().count()).toBe(0)

  // Without a place all the words are selected, so the '2' replaces the five letters.
  await page.evaluate(() => part.editText())
  expect(await selection(), 'all words, so that typing replaces them').toEqual([0, 5])
  await keyboard.type('2')
  await canvas.click(1500, 850)
  expect(await writing().count()).toBe(0)
  expect((await object()).text).toBe('2')

  await canvas.click(300, 300, { clickCount: 2 })
  await keyboard.type('3')
  // A change from elsewhere, here of the page title, closes the text as well.
  await page.evaluate(() => part.edit([{ title: '别的' }]))
  expect(await writing().count()).toBe(0)
})

/** Where the caret stands on the page. */
const caret = () =>
  canvas.page.evaluate(() => {
    const page = document.querySelector('#slide-editor-preview')!.getBoundingClientRect()
    const { x, y, height } = document.querySelector('.slide-canvas-caret')!.getBoundingClientRect()
    // Gives the left edge and the middle of the height in page units, of which the page is 1600
    // wide in every window. On a page 800 pixels wide, 205 pixels make 410. Rounding to tens hides
    // small differences between window sizes.
    return [x - page.x, y + height / 2 - page.y].map(length => Math.round((length * 1600) / page.width / 10) * 10)
  })

const looks: Paragraph[] = [{ runs: [{ text: '人若', style: { size: 50 } }, { text: '渴了' }] }]
// The last pair is where the caret must stand. In a plain text that would be x 410: 10 units of
// margin and two letters of 100. An indent of 150 makes it 560, and two letters of 50 make it 310.
// The centred title has its middle at 800.
test.each([
  ['numbered', [textBox({ style: { size: 100, list: 'ordered' } })], {}, [543, 260], [540, 270]],
  ['indented', [textBox({ style: { size: 100, paragraphIndent: 150 } })], {}, [558, 260], [560, 270]],
  ['of two sizes', [textBox({ paragraphs: looks })], {}, [308, 260], [310, 270]],
  ['the title', [], { title: '人若渴了', layout: 'center', titleStyle: { size: 100 } }, [800, 450], [800, 450]],
] satisfies [string, SlideObject[], Partial<Slide>, number[], number[]][])(
  'the caret stands between the letters that were hit in a text that is %s, in every window',
  async (_, objects, slide, [x, y], place) => {
    const { page } = canvas
    await canvas.show(objects, slide)
    await canvas.click(x!, y!, { clickCount: 2 })
    expect(await selection()).toEqual([2, 2])
    await expect.poll(caret).toEqual(place)
    const window = page.viewportSize()!
    // The page shrinks with the window, but measured in page units the caret must not move.
    await page.setViewportSize({ width: window.width - 300, height: window.height })
    await expect.poll(caret).toEqual(place)
    await page.setViewportSize(window)
  },
)

test('the menu stands beside the text field, which keeps words and focus', async () => {
  // A hundred letters, more than the 80 that the menu shows before it cuts the text off with an
  // ellipsis.
  await canvas.show([textBox({ text: '渴'.repeat(100), style: { size: 20 } })])
  const { keyboard } = canvas.page
  await canvas.page.evaluate(() => {
    part.selectObject('text')
    part.editText()
  })
  await keyboard.press('Shift+F10')
  expect(await menu().locator('.slide-context-excerpt').textContent()).toBe(`${'渴'.repeat(80)}…`)
  expect(await menu().locator('[data-current]').textContent()).toBe('复制选中文字')
  // From the first entry the arrow up goes round to the last one.
  await keyboard.press('ArrowUp')
  expect(await menu().locator('[data-current]').textContent()).toBe('删除图层')
  // The first Escape belongs to the menu. It must not reach the text, where it would take back the
  // writing.
  await keyboard.press('Escape')
  expect(await menu().isVisible()).toBe(false)
  expect(await selection(), 'the writing goes on').toEqual([0, 100])

  // A right click into the field would normally be able to move the caret; here all hundred
  // letters must stay selected.
  await canvas.click(400, 230, { button: 'right' })
  await menu().getByRole('menuitem', { name: '复制选中文字' }).click()
  await expect.poll(() => canvas.page.locator('#slide-inspector-text-status').textContent()).toBe('已复制选中文字。')
  expect(await selection()).toEqual([0, 100])
  await keyboard.press('Shift+F10')
  // A letter typed while the menu is open closes it and goes into the text, where it replaces what
  // is selected.
  await keyboard.type('x')
  expect(await menu().isVisible()).toBe(false)
  expect((await object()).text).toBe('x')
})

interface Formatted {
  fields: Partial<SlideObject>
  /** Letters that are selected. */
  letters?: [start: number, end: number]
  changes: TextChanges
  /**
   * Applies the change to the whole object even if letters are selected.
   */
  whole?: boolean
}

/**
 * Shows a fresh box, selects the letters if there are any, makes the change and returns the object
 * as it is then.
 */
async function format({ fields, letters, changes, whole = false }: Formatted): Promise<SlideObject> {
  await canvas.show([textBox(fields)])
  await canvas.page.evaluate(
    ({ letters, changes, whole }) => {
      part.selectObject('text')
      if (letters) {
        part.editText()
        const input = document.querySelector<HTMLTextAreaElement>('.slide-canvas-text-editor')!
        input.setSelectionRange(...letters)
        // The field loses the focus before the change is made, so the range must outlast it.
        input.blur()
      }
      part.updateStyles(changes as TextChanges, { whole })
    },
    { letters, changes: changes as object, whole },
  )
  return object()
}
const gradient = { type: 'linear', angle: 0, stops: [] } as unknown as NonNullable<TextStyle['textGradient']>
/**
 * Paragraph and first run have looks of their own, which would hide a change made only to the
 * object.
 */
const twoLooks: Paragraph[] = [
  {
    style: { align: 'center', lineHeightPx: 50 },
    runs: [{ text: '人若', style: { color: '#111111' } }, { text: '渴了' }],
  },
]

test('selected letters take their own look, what belongs to paragraphs goes to all', async () => {
  const fields = { text: '人若渴了来', style: { size: 40, textGradient: gradient } }
  // The end is not included: 1 to 3 in '人若渴了来' is '若渴'.
  const letters: [number, number] = [1, 3]
  const coloured = await format({ fields, letters, changes: { color: '#ff0000' } })
  // The text is split around the letters. The null switches off the gradient which they would
  // otherwise take from the object and which would hide the new colour; the object keeps its own.
  expect(coloured.paragraphs).toEqual([
    {
      runs: [{ text: '人' }, { text: '若渴', style: { color: '#ff0000', textGradient: null } }, { text: '了来' }],
    },
  ])
  expect(coloured.style).toEqual(fields.style)

  const aligned = await format({
    fields: { paragraphs: twoLooks },
    letters,
    changes: { align: 'right', lineHeight: 2 },
  })
  expect(aligned.style).toMatchObject({ align: 'right', lineHeight: 2 })
  // The alignment goes to the object although letters are selected. The paragraph's own align and
  // lineHeightPx are removed, or they would win over the new values.
  expect(aligned.paragraphs![0]!.style).toEqual({})

  const whole = await format({ fields: { paragraphs: twoLooks }, letters, changes: { color: '#00ff00' }, whole: true })
  expect(whole.style!.color).toBe('#00ff00')
  // The colour of the single run is removed for the same reason, so that the whole text shows the
  // new one.
  expect(whole.paragraphs![0]!.runs[0]!.style).toEqual({})
})

test('a larger size takes the box of a PDF text along; an empty value gives the default back', async () => {
  const fields = { pdfBaseline: 16, style: { size: 20, weight: '700' } } as const
  // From 20 to 30 is a factor of 1.5, which applies to the baseline (16 to 24), the width (600 to
  // 900) and the height (200 to 300).
  expect(await format({ fields, changes: { size: 30, weight: '', verticalAlign: 'bottom' } })).toMatchObject({
    pdfBaseline: 24,
    width: 900,
    height: 300,
    style: { size: 30 },
    verticalAlign: 'bottom',
  })
  expect(await canvas.page.locator('#slide-object-width').inputValue(), 'in the inspector').toBe('900')
  // An empty value removes the entry instead of storing ''.
  expect((await object()).style).not.toHaveProperty('weight')
})
