/*
 * Drives the shading controls in a browser page and checks what ends up in the page's record.
 * Before each test the shared editor gets a fresh page with a picture and opened panels. The
 * helpers run inside the browser through `evaluate`, so they reach the editor's own session, while
 * the tests type, click and drag from outside. Together they cover the percent fields, the
 * selection among the stops, the centre of a radial shading, and how many undo steps an edit
 * leaves.
 */
import { beforeEach, expect, test } from 'vitest'
import type { BackgroundGradient } from '../../slides/background-types.ts'
import type { EditorParts } from '../../testing/editor-page.ts'
import { page, shareEditor } from '../../testing/shared-editor.ts'

/**
 * A declaration for the types alone: the value exists in the browser, so it may be used just
 * within functions passed to `evaluate`.
 */
declare const part: EditorParts

const black = (position: number, opacity: number) => ({ position, color: '#000000', opacity })

shareEditor()
beforeEach(async () => {
  await page.evaluate(async () => {
    // An empty canvas is enough of a picture. Without a background image the shading section is
    // hidden, and edits are refused.
    const canvas = document.createElement('canvas')
    const backgroundImage = await new Promise<Blob | null>(done => canvas.toBlob(done))
    part.edit([{ backgroundImage }])
    part.setInspectorVisible(true)
    part.showTools('page')
    // Closed sections would keep their fields out of reach of the clicks and typing below.
    for (const section of document.querySelectorAll('#slide-background-gradient, .slide-gradient-editor')) {
      section.toggleAttribute('open', true)
    }
  })
})

const gradient = () => page.evaluate(() => part.session.slide()!.backgroundGradient)
/**
 * The gradient is passed as an argument, because a function sent to the browser cannot see
 * variables of the test.
 */
const show = (backgroundGradient: BackgroundGradient) =>
  page.evaluate(backgroundGradient => {
    const { session } = part
    session.change(() => {
      session.slide()!.backgroundGradient = backgroundGradient
      part.syncBackground()
    })
  }, backgroundGradient)
const undo = () => page.evaluate(() => part.session.travelHistory(-1))
const chip = (name: string) => page.getByRole('button', { name })
const state = () => page.locator('#slide-background-gradient-state').textContent()

test('a percent is taken while it is typed, and rounded and limited when it is left', async () => {
  const opacity = page.locator('#slide-gradient-stop-opacity')
  const stored = async () => (await gradient())?.stops[0]?.opacity
  await opacity.fill('40')
  // The first change begins with the ready-made shading.
  expect(await gradient()).toEqual({ direction: 'down', stops: [black(0, 40), black(100, 82)] })
  expect(await state()).toBe('自定义')
  // Typed text, value stored meanwhile, value after leaving. 150 is out of range, so 40 stays
  // until leaving limits it to 100; 45.5 leaves 100 alone and is then rounded to 46; an empty
  // field restores 46.
  for (const [typed, meanwhile, left] of [
    ['150', 40, 100],
    ['45.5', 100, 46],
    ['', 46, 46],
  ] as const) {
    await opacity.fill(typed)
    expect(await stored()).toBe(meanwhile)
    // What has been typed stays as it is, even when the stored value differs from it.
    expect(await opacity.inputValue()).toBe(typed)
    await opacity.blur()
    expect(await stored()).toBe(left)
    expect(await opacity.inputValue()).toBe(String(left))
  }
  // Back at 0 the shading equals a ready-made one again, so its name replaces the word for a
  // custom one. Enter commits without leaving the field.
  await opacity.fill('0')
  await opacity.press('Enter')
  expect(await state()).toBe('底部压暗')
  await page.getByRole('button', { name: '默认背景', exact: true }).click()
  expect(await gradient()).toBeUndefined()
})

test('the selection goes with its stop past the others, also onto the same place', async () => {
  // The opacities 1, 2 and 3 serve as marks by which the stops can be told apart after sorting.
  await show({ direction: 'down', stops: [black(0, 1), black(50, 2), black(100, 3)] })
  await chip('色标 1，位置 0%').click()
  const position = page.locator('#slide-gradient-stop-position')
  // At 50 two stops share a position. The next entry must still move the one with opacity 1, which
  // shows that the selection did not slip to its neighbour.
  await position.fill('50')
  await position.blur()
  await position.fill('70')
  await position.blur()
  expect((await gradient())?.stops).toEqual([black(50, 2), black(70, 1), black(100, 3)])
  expect(await chip('色标 2，位置 70%').getAttribute('aria-pressed')).toBe('true')

  await page.getByRole('button', { name: '添加色标' }).click()
  // The new stop lies halfway between 0 and 50 and takes the first place, so it is the one that
  // the removal below takes away.
  expect((await gradient())?.stops[0]).toEqual(black(25, 2))
  await page.getByRole('button', { name: '移除所选色标' }).click()
  expect((await gradient())?.stops).toHaveLength(3)
  // The selection stays at the first place, where the stop at 50 has moved up, and its chip has
  // the focus.
  await expect.poll(() => page.evaluate(() => document.activeElement?.ariaLabel)).toBe('色标 1，位置 50%')
  // One undo brings the fourth stop back, so the removal was a step of its own.
  await undo()
  expect((await gradient())?.stops).toHaveLength(4)
})

test('a radial shading begins in the middle each time', async () => {
  const turn = (direction: string) =>
    page.evaluate(direction => {
      const select = document.querySelector<HTMLSelectElement>('#slide-gradient-direction')!
      select.value = direction
      // Setting the value from a script fires no event, so the change is sent by hand.
      select.dispatchEvent(new Event('change', { bubbles: true }))
    }, direction)
  await turn('radial')
  const across = page.locator('#slide-gradient-center-x')
  await across.fill('20')
  await across.blur()
  // Only x was typed; y comes from the default centre.
  expect((await gradient())?.center).toEqual({ x: 20, y: 50 })
  await turn('up')
  // Passing through another direction drops the centre, so 20 does not come back.
  await turn('radial')
  expect((await gradient())?.center).toEqual({ x: 50, y: 50 })
})

test('one drag in the colour panel is one step', async () => {
  await page.getByRole('button', { name: '色标颜色' }).click()
  const palette = page.locator('.ant-color-picker-palette').last()
  await palette.waitFor()
  const box = (await palette.boundingBox())!
  const color = async () => (await gradient())?.stops[0]?.color
  await page.mouse.move(box.x + 20, box.y + 20)
  await page.mouse.down()
  // Twelve moves with the button held send many colour changes, which must end as a single step.
  for (let step = 1; step <= 12; step += 1) await page.mouse.move(box.x + 20 + step * 10, box.y + 20 + step * 5)
  await page.mouse.up()
  await expect.poll(color).not.toBe('#000000')
  await expect.poll(() => page.locator('#slide-edit-undo').isEnabled()).toBe(true)
  await undo()
  // One undo removes the shading altogether: the drag began on a page without one, and no part of
  // it is left behind.
  expect(await gradient()).toBeUndefined()
})
