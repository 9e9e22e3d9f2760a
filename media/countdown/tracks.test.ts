/*
 * Reads the computed tracks back as bytes, checking the WAV header's sizes and the seam of the
 * loop.
 */
import { expect, test } from 'vitest'
import { builtInTrack } from './tracks.ts'

test.each([
  ['morning', 8],
  ['rest', 10.24],
])('%s is a sound file that loops without a seam, made once', async (name, seconds) => {
  const track = builtInTrack(name)!
  // The very same Blob, as a finished track is kept by name.
  expect(builtInTrack(name)).toBe(track)
  const view = new DataView(await track.arrayBuffer())
  const samples = Math.ceil(seconds * 22_050)
  expect([track.type, view.byteLength, view.getUint32(4, true), view.getUint32(40, true)]).toEqual([
    'audio/wav',
    44 + 2 * samples,
    36 + 2 * samples,
    2 * samples,
  ])
  const sample = (position: number) => view.getInt16(44 + 2 * position, true)
  const loudest = (from: number) => Math.max(...Array.from({ length: 500 }, (_, n) => Math.abs(sample(from + n))))
  // What still sounds of the last notes goes on at the start, and no step is heard between them.
  expect(loudest(0)).toBeGreaterThan(100)
  // The last sample and the first are neighbours when the track loops.
  expect(Math.abs(sample(samples - 1) - sample(0))).toBeLessThan(300)
})

test('there is no track of another name', () => {
  // Each plain object inherits this name, so a bare lookup would find something; the track must be
  // the table's own.
  expect(builtInTrack('constructor')).toBeUndefined()
})
