/*
 * Runs the console's player in a real page and checks when stored silence ends. First a player is
 * made from each of four stored settings, and its volume, mute and stored day are read back. Then
 * one player stays open while the page's clock moves on a week, and playing must end its silence.
 */
import { expect, test } from 'vitest'
import { serviceDay } from '../../common/service-day.ts'
import { openPart } from '../../testing/browser.ts'
import type * as Part from '../../testing/media-part.ts'
import { setClock, setTime } from '../../testing/page-clock.ts'

declare const part: typeof Part
declare const audio: ReturnType<typeof Part.createConsoleAudio>

test('silence lasts for its service, every other volume stays', async () => {
  const { page, close } = await openPart('testing/media-part.ts')
  const [today, lastWeek] = [serviceDay(), serviceDay() - 7]
  const heard = await page.evaluate(
    stored =>
      stored.map(settings => {
        part.localState.setItem('hanxing-media-playback-v1', JSON.stringify(settings))
        const { volume, muted } = part.createConsoleAudio().element
        return [volume, muted, JSON.parse(part.localState.getItem('hanxing-media-playback-v1')!).day]
      }),
    [
      { volume: 0.5, muted: true, day: lastWeek },
      { volume: 0, muted: false, day: lastWeek },
      // Written elsewhere: from now on it has its day.
      { volume: 0.5, muted: true },
      { volume: 0, muted: true, day: today },
    ],
  )
  // The first two come from another day: mute goes, 0.5 stays and 0 becomes 1. Their stored day
  // stays, as only settings without one are written back at creation.
  expect(heard).toEqual([
    [0.5, false, lastWeek],
    [1, false, lastWeek],
    [0.5, true, today],
    [0, true, today],
  ])

  // The console is left open.
  await page.evaluate(() => void Object.assign(window, { audio: part.createConsoleAudio() }))
  await setClock(page)
  await setTime(page, Date.now() + 7 * 86_400_000)
  // `play` ends the silence before it first waits, so both values can be read at once, whatever
  // becomes of the playback.
  const later = await page.evaluate(() => {
    audio.play().catch(() => {})
    return [audio.element.volume, audio.element.muted]
  })
  expect(later).toEqual([1, false])
  await close()
})
