/*
 * Works the animation panel as a user would, in a shared browser page, and compares what it shows
 * with what the document holds. Each test opens its own pages, brings the panel up, presses
 * buttons by their visible names and reads the rows or the slide. Fields speak in seconds and the
 * document in milliseconds, so many checks cross that border. The last tests also try animations
 * and transitions, where an overlay on the canvas tells whether a trial is running.
 */
import { expect, test } from 'vitest'
import type { ElementAnimation } from '../slides/animation-types.ts'
import type { Slide } from '../slides/types.ts'
import type { EditorParts } from '../testing/editor-page.ts'
import { openPages, page, shareEditor } from '../testing/shared-editor.ts'

declare const part: EditorParts

shareEditor()

/**
 * A complete animation from which a test changes only what it is about. The duration is in
 * milliseconds, so 100 shows as 0.1 in the field.
 */
const entry = (id: string, target: string, more: Partial<ElementAnimation> = {}): ElementAnimation => ({
  id,
  target,
  phase: 'enter',
  effect: 'fade',
  trigger: 'click',
  direction: 'u',
  duration: 100,
  delay: 0,
  ...more,
})

/**
 * Uncovers the panel by its attributes, not by the toolbar's command, so it has to be refreshed by
 * hand. The last press is needed because the panel keeps its mode from one page to the next, and
 * so from one test to the next.
 */
async function openPanel(pages: Partial<Slide>[]): Promise<void> {
  await openPages(pages)
  await page.evaluate(() => {
    document.querySelector('#slide-rich-toolbar')!.setAttribute('hidden', '')
    document.querySelector('#slide-animation-panel')!.removeAttribute('hidden')
    part.animationPanel.refresh()
  })
  await press('元素动画')
}

const panel = () => page.locator('#slide-animation-panel')
const press = (name: string) => panel().getByRole('button', { name, exact: true }).click()
const rows = () => panel().locator('.row').allTextContents()
const slide = () => page.evaluate(() => part.session.slide()!)
const isFocused = (element: Element) => element === document.activeElement

const isDisabled = (name: string) => panel().getByRole('button', { name, exact: true }).isDisabled()

/**
 * Animations and transitions both have a field of this label, and only the visible one is meant.
 * Enter commits the text, so the answer is the value after it was brought within bounds.
 */
const fill = async (label: string, value: string) => {
  const field = panel().getByLabel(label).and(page.locator(':visible'))
  await field.fill(value)
  await field.press('Enter')
  return field.inputValue()
}

// The first press takes the title and the second the body. No text is left for a third, so the
// button is disabled and the focus moves to the choice of target.
test('texts appear at a click one after another, and each change is one step back', async () => {
  await openPanel([{ title: '标题字', body: '正文字' }])
  await press('添加点击显示')
  await press('添加点击显示')
  expect(await rows()).toEqual(['1标题出现', '2正文出现'])
  expect(await isDisabled('添加点击显示')).toBe(true)
  await expect.poll(() => panel().getByRole('combobox', { name: '目标元素' }).evaluate(isFocused)).toBe(true)
  const [first, second] = (await slide()).animations!
  expect(first!.id).not.toBe(second!.id)

  await panel().locator('.row').first().click()
  await press('删除动画')
  expect(await rows()).toEqual(['1正文出现'])
  await press('删除动画')
  // The last deletion takes the whole property away, not just its entries.
  expect(await slide()).not.toHaveProperty('animations')
  expect(await panel().getByText('当前页还没有动画。').isVisible()).toBe(true)

  // Two deletions were made, so two steps back bring the rows back one at a time.
  await page.locator('#slide-edit-undo').click()
  expect(await rows()).toEqual(['1正文出现'])
  await page.locator('#slide-edit-undo').click()
  expect(await rows()).toEqual(['1标题出现', '2正文出现'])
})

// The second entry has no object on the page and gets no row, yet it stays in the list.
test('an animation keeps its times within bounds, and moves past those whose object is gone', async () => {
  await openPanel([
    {
      title: '标题字',
      body: '正文字',
      animations: [entry('1', 'base:title'), entry('2', 'gone'), entry('3', 'base:body')],
    },
  ])
  // The second row is entry 3. Moving it up swaps it with entry 1, the nearest one that has a row,
  // and entry 2 keeps its place between them.
  await panel().locator('.row').nth(1).click()
  await press('上移')
  expect((await slide()).animations!.map(({ id }) => id)).toEqual(['3', '2', '1'])
  expect(await isDisabled('上移')).toBe(true)

  // Seven seconds are cut to five and zero is raised to 0.05. An empty field falls back to the
  // last value, and 0.3336 seconds are rounded to 334 milliseconds.
  expect(await fill('时长（秒）', '7')).toBe('5')
  expect(await fill('时长（秒）', '0')).toBe('0.05')
  expect(await fill('时长（秒）', '')).toBe('0.05')
  expect(await fill('延迟（秒）', '0.3336')).toBe('0.334')
  expect((await slide()).animations![0]).toMatchObject({ duration: 50, delay: 334 })
})

// One millisecond is far below the 0.05 seconds that typing allows. The field shows it as it is,
// and the save must still go through.
test('an imported time that nobody could type holds no save up', async () => {
  const animations = [entry('1', 'base:title', { duration: 1 })]
  await openPanel([{ title: '标题字', animations }])
  await panel().locator('.row').click()
  expect(await panel().getByLabel('时长（秒）').and(page.locator(':visible')).inputValue()).toBe('0.001')
  await page.keyboard.press('Control+s')
  await expect.poll(() => page.evaluate(() => part.scene.saved.length)).toBe(1)
})

test('a time that is still being typed is saved', async () => {
  await openPanel([{ title: '标题字', animations: [entry('1', 'base:title')] }])
  await panel().locator('.row').click()
  const duration = panel().getByLabel('时长（秒）').and(page.locator(':visible'))
  // Filling changes the text without committing it, so the key that saves has to take the 3 along
  // as 3000 milliseconds.
  await duration.fill('3')
  await duration.press('Control+s')
  const saved = () => page.evaluate(() => part.scene.saved[0]?.document.slides[0]?.animations?.[0]?.duration)
  await expect.poll(saved).toBe(3000)
})

test('an animation that waits for a click on an object says so, and can become an ordinary one', async () => {
  // The start has an extra choice that names the awaited object, and the delay is hidden. Choosing
  // an ordinary click removes the object from the entry and shows the delay again.
  const animations = [entry('1', 'base:body', { effect: 'appear', triggerObject: 'base:title' })]
  await openPanel([{ title: '标题字', body: '正文字', animations }])
  await panel().locator('.row').click()
  const start = panel().locator('.slide-animation-entry select').first()
  expect(await start.locator('option').allTextContents()).toEqual([
    '点击「标题」时',
    '单击时',
    '与上一动画同时',
    '上一动画之后',
  ])
  expect(await panel().getByText('延迟（秒）').isVisible()).toBe(false)
  await start.evaluate((select: HTMLSelectElement) => {
    select.value = 'click'
    select.dispatchEvent(new Event('change'))
  })
  expect((await slide()).animations![0]).not.toHaveProperty('triggerObject')
  expect(await panel().getByText('延迟（秒）').isVisible()).toBe(true)
})

test('a full page takes no more animations, hidden ones included, but lets go of one', async () => {
  // Only the first of the hundred has an object on the page, so there is a single row. The other
  // 99 count towards the limit all the same, and one deletion makes room.
  const animations = Array.from({ length: 100 }, (_, position) => entry(`${position}`, position ? 'gone' : 'base:body'))
  await openPanel([{ title: '标题字', body: '正文字', animations }])
  expect(await isDisabled('添加点击显示')).toBe(true)
  expect(await isDisabled('飞入')).toBe(true)
  await panel().locator('.row').click()
  await press('删除动画')
  expect(await isDisabled('飞入')).toBe(false)
})

test('a page is tried click by click, on the canvas or with the buttons', async () => {
  const animations = [entry('1', 'base:title'), entry('2', 'base:body')]
  await openPanel([{ title: '标题字', body: '正文字', animations }])
  const overlay = page.locator('.slide-animation-overlay')
  await press('预览')
  await panel().getByText('点击前').waitFor()
  // A click on the overlay and the button for the next step move the same count: from before the
  // first click to one, then two of two.
  await overlay.click()
  await panel().getByText('第 1 / 2 次点击').waitFor()
  await press('下一步')
  await panel().getByText('第 2 / 2 次点击').waitFor()
  expect(await isDisabled('下一步')).toBe(true)

  // Folding the inspector away ends it.
  const fold = page.locator('#slide-inspector-toggle')
  await fold.click()
  await fold.click()
  await press('预览')
  await panel().getByText('点击前').waitFor()
  await press('页面切换')
  expect(await overlay.count()).toBe(0)
  // This page has no transition, so in the other mode there is nothing to try.
  expect(await isDisabled('预览')).toBe(true)
})

test('a text that is added while a page is tried can be seen at once', async () => {
  const animations = [entry('1', 'base:title'), entry('2', 'base:body')]
  await openPages([{ title: '标题字', body: '正文字', animations }])
  await page.locator('[data-command="animation"]').click()
  await press('元素动画')
  await press('预览')
  const overlay = page.locator('.slide-animation-overlay')
  await overlay.waitFor()
  // The overlay lies over the canvas and would cover the new text, so adding one must end the
  // trial.
  await page.locator('[data-command="text"]').click()
  await page.locator('.slide-canvas-text-editor').waitFor()
  expect(await overlay.count()).toBe(0)
})

test('a transition is chosen, tried from black on the first page, and given to all pages', async () => {
  await openPanel([{ title: '一' }, { title: '二' }])
  await press('页面切换')
  await press('推入')
  // A transition has a higher lower bound than an animation: zero becomes 0.1 seconds here, not
  // 0.05.
  expect(await fill('时长（秒）', '0')).toBe('0.1')
  expect((await slide()).transition).toEqual({ type: 'push', milliseconds: 100, direction: 'l' })

  await press('预览')
  await page.locator('.slide-animation-overlay').waitFor()
  // It ends by itself.
  await panel().getByRole('button', { name: '预览', exact: true }).waitFor()
  expect(await page.locator('.slide-animation-overlay').count()).toBe(0)

  await press('应用到所有页面')
  expect(await panel().getByText('已应用到所有页面').isVisible()).toBe(true)
  const transitions = () => page.evaluate(() => part.session.model!.slides.map(({ transition }) => transition?.type))
  expect(await transitions()).toEqual(['push', 'push'])
  // Having none is a choice too: applied to all pages, it removes the transition from the second
  // one as well.
  await press('无切换')
  await press('应用到所有页面')
  expect(await transitions()).toEqual([undefined, undefined])
})
