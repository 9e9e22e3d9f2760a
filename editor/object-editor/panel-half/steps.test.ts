// The fields of an object inside the whole editor: how many steps a change is, and what a press does to open texts.
import { beforeEach, expect, test } from 'vitest'
import { canvas } from '../../../testing/editor-canvas.ts'
import type { EditorParts } from '../../../testing/editor-page.ts'
import { shareEditor } from '../../../testing/shared-editor.ts'

declare const part: EditorParts

/**
 * Goes back by one step. A test that calls it once and finds the starting value has shown that the
 * whole gesture was recorded as one step.
 */
const undo = () => canvas.page.evaluate(() => part.session.travelHistory(-1))

shareEditor()
// The shape has no `opacity` at first, which the slider test relies on. The click at 300, 300
// falls inside the box and selects it.
beforeEach(async () => {
  const box = { x: 200, y: 200, width: 400, height: 200 }
  await canvas.show([
    { id: 'one', kind: 'shape', fill: '#335577', stroke: '#ffffff', strokeWidth: 2, text: '甲', ...box },
  ])
  await canvas.click(300, 300)
})

test('a drag of a slider is one step', async () => {
  const slider = canvas.page.locator('#slide-object-opacity-range')
  await slider.scrollIntoViewIfNeeded()
  const { x, y, width, height } = (await slider.boundingBox())!
  // The press starts near the right end, where the thumb of a fully opaque object stands.
  await canvas.page.mouse.move(x + width - 10, y + height / 2)
  await canvas.page.mouse.down()
  // Four moves give several values on the way; the last, at half the width, should leave an
  // opacity of about 0.5.
  for (const share of [0.9, 0.8, 0.7, 0.5]) await canvas.page.mouse.move(x + width * share, y + height / 2)
  await canvas.page.mouse.up()
  expect((await canvas.objects())[0]!.opacity).toBeCloseTo(0.5, 1)
  await expect.poll(() => canvas.page.locator('#slide-edit-undo').isEnabled()).toBe(true)
  await undo()
  // Undoing has to take the property away again, not set it to 1.
  expect((await canvas.objects())[0]).not.toHaveProperty('opacity')
})

test('a colour that is looked for is one step', async () => {
  await canvas.page.locator('#slide-object-fill').evaluate((field: HTMLInputElement) => {
    // Several `input` events followed by one `change` imitate someone trying colours in the picker
    // before settling on one.
    for (const color of ['#111111', '#222222', '#333333']) {
      field.value = color
      field.dispatchEvent(new Event('input', { bubbles: true }))
    }
    field.dispatchEvent(new Event('change', { bubbles: true }))
  })
  expect((await canvas.objects())[0]!.fill).toBe('#333333')
  await expect.poll(() => canvas.page.locator('#slide-edit-undo').isEnabled()).toBe(true)
  await undo()
  expect((await canvas.objects())[0]!.fill).toBe('#335577')
})

test('the press that ends the writing on the canvas still counts', async () => {
  await canvas.click(300, 300, { clickCount: 2 })
  await canvas.page.keyboard.type('恩典')
  await expect.poll(() => canvas.page.locator('#slide-object-text').inputValue()).toBe('甲恩典')
  // This one press has two jobs: it ends the writing and opens the section that holds the x field.
  // If the press were lost, `fill` below would find no field to write to.
  await canvas.page.getByText('位置与尺寸').click()
  await canvas.page.locator('#slide-object-x').fill('250')
  expect(await canvas.objects()).toMatchObject([{ text: '甲恩典', x: 250 }])
})
