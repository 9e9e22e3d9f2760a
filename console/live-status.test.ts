/*
 * Checks what the console tells the operator about the screens: the status and its warning, the
 * count of screens, the connection label and the shape of the preview. The tests change the
 * simulated displays of `part.host` inside the page, let page time pass and read the resulting
 * elements. Changes to the displays are followed by `push` or `answer` where the console has to
 * learn of them at once. Results that are drawn later are polled, while those that must hold at
 * that very moment are read once.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { eachOutput } from '../testing/output-page.ts'
import type * as Part from '../testing/output-part.ts'
import { passTime } from '../testing/page-clock.ts'

declare const part: typeof Part
/**
 * Exists only in the page, where the first test puts it on `window`; use it inside `page.evaluate`
 * alone.
 */
declare const heard: (string | undefined)[]

let page: Page
eachOutput(opened => {
  page = opened
})

/**
 * The send itself is not awaited. The 5 seconds of page time give it room to end, also when the
 * screens stay silent.
 */
async function send(title: string): Promise<void> {
  await page.evaluate(title => void part.screens.send({ kind: 'quick-page', title, text: '' }), title)
  await passTime(page, 5000)
}

test('what follows the screens hears of a frame only when one of them shows it', async () => {
  await page.evaluate(() => {
    Object.assign(window, { heard: [] })
    part.whenChanged(part.screens.shown, shown => void heard.push(shown?.title))
  })
  const silence = (silent: boolean) =>
    page.evaluate(silent => {
      for (const display of part.host.displays) display.silent = silent
    }, silent)
  await send('倒计时')
  await silence(true)
  await send('没有显示')
  await silence(false)
  await send('下一项')
  // The unshown frame must leave no trace: neither its own title nor a second '倒计时' when the
  // picture before it is put back.
  expect(await page.evaluate(() => heard)).toEqual(['倒计时', '下一项'])
})

test('a screen that has died is counted beside the dot, and no more once it shows the frame again', async () => {
  // The element keeps its text while hidden, so the selector leaves hidden ones out: an empty list
  // means that no count is visible.
  const count = () => page.locator('#connection-shown:not([hidden])').allTextContents()
  const silence = (silent: boolean) =>
    page.evaluate(silent => {
      part.host.displays[1]!.silent = silent
    }, silent)
  await send('欢迎')
  expect(await count()).toEqual([])
  await silence(true)
  await passTime(page, 10_000)
  await expect.poll(count).toEqual(['1/2 块屏幕'])
  await silence(false)
  await passTime(page, 5000)
  await expect.poll(count).toEqual([])
})

test('a click that opens the windows leaves the keys where they were, also one on the words beside the button', async () => {
  const status = () => page.evaluate(() => part.outputState.desktopState.status)
  await page.focus('#show-live')
  for (const [place, expected] of [
    ['#connection', 'visible'],
    ['#open-projector', 'minimized'],
    ['#open-projector', 'visible'],
  ] as const) {
    // Each click starts from the state the one before it left: the words open the windows, the
    // icon minimises them, and the icon opens them again. The focus has to survive all three.
    await page.click(place)
    await expect.poll(status).toBe(expected)
    expect(await page.evaluate(() => document.activeElement?.id)).toBe('show-live')
  }
})

test('the status stays calm while the screens take their time, and turns at once when one has gone', async () => {
  const set = (change: { stuck?: boolean; connected?: boolean }) =>
    page.evaluate(change => {
      Object.assign(part.host.displays[1]!, change)
      part.host.push()
      part.host.answer()
    }, change)
  await page.evaluate(() => {
    part.host.selection = part.host.displays.map(({ id, name }) => ({ id, name }))
  })
  await send('欢迎')
  await page.evaluate(() => {
    const trigger = document.querySelector<HTMLElement>('#show-live')!
    // Records each change of state as it happens, since polling could miss a warning that flashes
    // up briefly. Rewriting the same value also wakes the observer, hence the comparison with the
    // last entry.
    const states = [trigger.dataset.state]
    new MutationObserver(() => {
      if (trigger.dataset.state !== states.at(-1)) states.push(trigger.dataset.state)
    }).observe(trigger, { attributeFilter: ['data-state'] })
    Object.assign(window, { states })
  })
  // Passed as a string because `states` is known only in the page and not to TypeScript.
  const states = () => page.evaluate('states')
  const begin = (title: string) =>
    page.evaluate(title => void part.screens.send({ kind: 'quick-page', title, text: '' }).catch(() => {}), title)
  const isSettled = () => page.evaluate(() => !part.screens.isBusy())

  await set({ stuck: true })
  await begin('慢的一页')
  await passTime(page, 800)
  // The screen has been stuck for 800 ms, which still counts as its usual time to answer, so no
  // warning may have been recorded.
  expect(await states()).toEqual(['live'])
  await set({ stuck: false })
  await passTime(page, 500)
  await expect.poll(isSettled).toBe(true)
  expect(await states()).toEqual(['live'])

  // Edits that follow each other don't hide a screen that no longer moves.
  await set({ stuck: true })
  // 30 edits at 100 ms make 3 seconds. If each new frame started the wait afresh, the warning
  // would never come.
  for (let edit = 0; edit < 30; edit++) {
    await page.evaluate(edit => part.screens.publish({ kind: 'quick-page', title: `${edit}`, text: '' }), edit)
    await passTime(page, 100)
  }
  await expect.poll(states).toEqual(['live', 'warning'])
  await set({ stuck: false })
  await expect.poll(states).toEqual(['live', 'warning', 'live'])

  await begin('又一页')
  // The window goes before `set` reports the display as disconnected, so the console learns of
  // both together. The warning is then due within 100 ms, although a delivery has just begun.
  await page.evaluate(() => part.host.windows.delete(2))
  await set({ connected: false })
  await passTime(page, 100)
  await expect.poll(states).toEqual(['live', 'warning', 'live', 'warning'])
})

test('the preview has the shape of what the congregation sees, not of the speaker’s display before it', async () => {
  const ratio = () => page.locator('#preview').evaluate(stage => stage.style.getPropertyValue('--projection-ratio'))
  await page.evaluate(() => {
    part.host.displays[0]!.role = 'stage'
    // 1440 by 1080 is 4/3, while the untouched first display, now for the speaker, would give
    // 16/9.
    part.host.displays[1]!.width = 1440
    part.host.push()
  })
  await expect.poll(async () => Number(await ratio())).toBeCloseTo(4 / 3)
  await send('欢迎')
  expect(Number(await ratio())).toBeCloseTo(4 / 3)
  await page.evaluate(() => {
    part.host.displays[1]!.connected = false
    part.host.push()
  })
  await expect.poll(async () => Number(await ratio())).toBeCloseTo(16 / 9)
})

test('of several screens the preview has the shape of the one on which a text runs out first', async () => {
  const width = () => page.locator('#preview').evaluate(stage => stage.style.getPropertyValue('--screen-width'))
  const setWidths = (widths: number[]) =>
    page.evaluate(widths => {
      for (const [index, width] of widths.entries()) part.host.displays[index]!.width = width
      part.host.push()
      part.host.answer()
    }, widths)
  await setWidths([608, 1920])
  await expect.poll(width, { message: 'an upright television before the projector' }).toBe('1920px')
  await send('欢迎')
  // Neither the narrower nor the wider screen simply wins: 1920 is taken over 1440 in either
  // order, but 1728 over 1920. For 1440 and 3840 the result is 1920, the width of neither.
  for (const [first, second, expected] of [
    [1440, 1920, 1920],
    [1920, 1440, 1920],
    [1728, 1920, 1728],
    [3840, 1920, 3840],
    [1440, 3840, 1920],
  ] as const) {
    await setWidths([first, second])
    await expect.poll(width, { message: `${first} and ${second} on 1080` }).toBe(`${expected}px`)
  }
})

test('the top bar names the screen that has gone with its picture, and says when it has it again', async () => {
  const plug = (connected: boolean) =>
    page.evaluate(connected => {
      part.host.displays[1]!.connected = connected
      part.host.push()
    }, connected)
  const label = () => page.locator('#connection-label').textContent()
  await plug(false)
  await plug(true)
  // No projection was open when the display went, so its loss and return are no news.
  await expect.poll(label).toBe('投影窗口未打开')
  await send('欢迎')
  await plug(false)
  await expect.poll(label).toBe('已断开：讲台')
  await plug(true)
  await expect.poll(label).toBe('已恢复：讲台')
  // Long enough for the good news to give way to the ordinary label.
  await passTime(page, 10_000)
  await expect.poll(label).toBe('2 块屏幕全屏投影')
  // A loose cable, and the console hears of it when all is well again.
  await page.evaluate(() => {
    const [, podium] = part.host.displays
    podium!.id = 9
    // The same windows are filed under the new number, so the display and its window still match
    // when the host reports them. Only the number changes, not the name.
    part.host.windows = new Map([...part.host.windows].map(([id, window]) => [id === 2 ? 9 : id, window]))
    part.host.push()
    part.drawNow()
  })
  // Read once, because a poll would also pass after a false message had come and gone.
  expect(await label()).toBe('2 块屏幕全屏投影')
  await plug(false)
  // With its window removed, the display returns without a picture, and the label has to go by the
  // picture, not the cable.
  await page.evaluate(() => part.host.windows.delete(9))
  await plug(true)
  // Connected, and still dark.
  await passTime(page, 1000)
  await expect.poll(label).toBe('已断开：讲台')
  await plug(false)
  await page.click('#end-scene')
  await page.click('#end-scene-dialog button[value="end"]')
  // Ending the session clears the news, even though the display is still unplugged.
  await expect.poll(label).toBe('投影窗口未打开')
})
