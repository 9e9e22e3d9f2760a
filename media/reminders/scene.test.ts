/*
 * Measures painted reminder scenes in a real browser with the page styles applied, since line
 * breaks and overflow exist only after layout. The first test paints one look into two frames of
 * different width and compares the figures read from each. The second looks for words torn over
 * two lines.
 */
import { expect, test } from 'vitest'
import { openPart } from '../../testing/browser.ts'
import { pageStyles } from '../../testing/page-styles.ts'
import type * as scene from './scene.ts'

declare const part: typeof scene

test('a text breaks its lines alike on the screen and in the small preview, and a long one is drawn smaller', async () => {
  const box = (width: number) => `<div style="width: ${width}px; aspect-ratio: 16 / 9"><h4>温馨提醒</h4><p></p></div>`
  const { page, close } = await openPart('media/reminders/scene.ts', {
    width: 1600,
    css: pageStyles,
    html: box(1280) + box(320),
  })
  const draw = (text: string, background: string) =>
    page.evaluate(
      ([text, background]) =>
        [...document.body.children].map(child => {
          const frame = child as HTMLElement
          const [title, line] = [frame.querySelector('h4')!, frame.querySelector('p')!]
          // The first call builds the scene and keeps its paint on the frame. Later calls take it
          // from there, because reminderScene run again would append another pattern and content
          // box.
          const { paint = part.reminderScene(frame, title, line) } = frame as {
            paint?: (look: scene.ReminderLook) => void
          }
          Object.assign(frame, { paint })
          paint({ text, background, titleScale: 100, textScale: 200 })
          const content = line.parentElement!
          const lineHeight = Number.parseFloat(getComputedStyle(line).lineHeight)
          return {
            lines: Math.round(line.clientHeight / lineHeight),
            fits: content.scrollHeight <= content.clientHeight + 1,
            isSmaller: Number(frame.style.getPropertyValue('--reminder-fit')) < 1,
            color: getComputedStyle(line).color,
          }
        }),
      [text, background] as const,
    )
  // 'no colour' is not a hex colour, so usualBackground is painted, and the text that contrasts
  // with it is white. The fit stays at 1 because three lines leave room.
  const short = { lines: 3, fits: true, isSmaller: false, color: 'rgb(255, 255, 255)' }
  expect(await draw('乘坐 21 点公交车的弟兄姊妹，可以提前离开。', 'no colour')).toEqual([short, short])
  // 280 characters at double scale overflow both frames, so fitText multiplies the fit by 0.94
  // until they have room.
  const [large, small] = await draw('可以提前离开。'.repeat(40), '#ffffff')
  expect(large).toMatchObject({ fits: true, isSmaller: true, color: 'rgb(0, 0, 0)' })
  expect(small).toEqual(large)
  await close()
})

test('a line ends between two words, not inside one', async () => {
  const { page, close } = await openPart('media/reminders/scene.ts', {
    css: pageStyles,
    html: '<div style="width: 640px; height: 360px"><h4></h4><p></p></div>',
  })
  const torn = await page.evaluate(() => {
    const frame = document.querySelector('div')!
    const line = frame.querySelector('p')!
    const paint = part.reminderScene(frame, frame.querySelector('h4')!, line)
    // Each scale puts the line ends at other characters, which gives a tear more chances to show.
    return [100, 125, 150, 175, 200].flatMap(textScale => {
      paint({ text: '请弟兄姊妹安静预备心，现在开始聚会。', background: '', titleScale: 100, textScale })
      const text = document.createRange()
      text.selectNodeContents(line)
      // An inline span has one client rectangle for each line it touches, so more than one means a
      // torn word.
      return [...line.querySelectorAll('span')].flatMap(word =>
        word.getClientRects().length > 1 ? [`${textScale}: ${word.textContent}`] : [],
      )
    })
  })
  expect(torn).toEqual([])
  await close()
})
