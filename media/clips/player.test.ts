/*
 * Plays a generated silent sound in a real browser and checks that keepInStep brings it to where a
 * clock says it should be. The clock is set back by `ahead` seconds, so the player starts late by
 * that much. The page keeps the player and its measured difference as globals, which the later
 * polls read.
 */
import { expect, test } from 'vitest'
import { openPart } from '../../testing/browser.ts'
import type * as player from './player.ts'

declare const part: typeof player
declare const sound: HTMLAudioElement
declare const off: () => number

/** A silent file of that many seconds. */
const wave = `seconds => {
  const rate = 8000
  const header = new DataView(new ArrayBuffer(44))
  const text = (at, value) => [...value].forEach((letter, n) => header.setUint8(at + n, letter.charCodeAt(0)))
  text(0, 'RIFF'); header.setUint32(4, 36 + rate * seconds, true); text(8, 'WAVEfmt ')
  header.setUint32(16, 16, true); header.setUint16(20, 1, true); header.setUint16(22, 1, true)
  header.setUint32(24, rate, true); header.setUint32(28, rate, true)
  header.setUint16(32, 1, true); header.setUint16(34, 8, true)
  text(36, 'data'); header.setUint32(40, rate * seconds, true)
  return new Blob([header, new Uint8Array(rate * seconds).fill(128)], { type: 'audio/wav' })
}`

// Each delay is above the 0.5 seconds that the playback rate makes up at first, so each case needs
// a seek.
test.each([
  { name: 'a late start', seconds: 60, loop: false, ahead: 1.5 },
  { name: 'a short loop', seconds: 2, loop: true, ahead: 0.7 },
  { name: 'a long sleep', seconds: 60, loop: false, ahead: 20 },
])('$name is made good, and the player goes on at its own pace', async ({ seconds, loop, ahead }) => {
  const { page, close } = await openPart('media/clips/player.ts')
  await page.evaluate(
    ([wave, seconds, loop, ahead]) => {
      // The function travels as source text, because code in the page can't reach this module's
      // constants.
      const file = new Function(`return ${wave}`)()(seconds) as Blob
      const sound = Object.assign(new Audio(URL.createObjectURL(file)), { loop })
      const startedAt = performance.now() - ahead * 1000
      const position = () => {
        const played = (performance.now() - startedAt) / 1000
        return loop ? played % seconds : played
      }
      // Before play(), so that the 'playing' event finds its listener.
      part.keepInStep(sound, position)
      const off = () => {
        const difference = Math.abs(position() - sound.currentTime)
        // Across the seam, 1.9 and 0.1 of a 2 second loop are min(1.8, 0.2) = 0.2 apart.
        return loop ? Math.min(difference, seconds - difference) : difference
      }
      Object.assign(window, { sound, off })
      return sound.play()
    },
    [wave, seconds, loop, ahead] as const,
  )
  const state = () => page.evaluate(() => [off() < 0.15, sound.playbackRate])
  // Rate 1 as well, so that a player still catching up doesn't pass.
  await expect.poll(state).toEqual([true, 1])
  await close()
})
