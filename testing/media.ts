// Small films and sounds for the pages of tests, drawn by `media/draw.ts`, and a countdown task.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { CountdownTask } from '../common/frames/media.ts'

export const countdownTask: CountdownTask = {
  id: 'c',
  revision: 'r',
  updated: 0,
  title: '会前',
  text: '距离活动开始还剩',
  finish: '活动开始',
  timing: 'duration',
  seconds: 600,
  clock: '10:10',
  showReminder: false,
  background: 'navy',
  music: 'none',
  volume: 35,
}

const types = {
  'film.mp4': 'video/mp4',
  'clip.mp4': 'video/mp4',
  'phone.mp4': 'video/mp4',
  'music.mp3': 'audio/mpeg',
}

export interface Samples {
  /**
   * The file, which plays for four seconds, the clip for two; of `phone.mp4` the browser knows the sound alone.
   * A film of more bytes than it needs plays as well.
   */
  sample(name: keyof typeof types, bytes?: number): File
}

const contents = Object.keys(types).map(name => {
  const bytes = readFileSync(join(import.meta.dirname, 'media', name))
  return [name, bytes.toString('base64')]
})

/** `page.evaluate(samples)` makes `sample` a global. */
export const samples = `
  globalThis.sample = (name, bytes = 0) => {
    const types = ${JSON.stringify(types)}
    const text = ${JSON.stringify(Object.fromEntries(contents))}[name]
    const parts = [Uint8Array.from(atob(text), letter => letter.charCodeAt(0))]
    const rest = bytes - parts[0].length
    if (rest >= 8) {
      // An MP4 film may end with a box of free space.
      const box = new Uint8Array(rest)
      new DataView(box.buffer).setUint32(0, rest)
      box.set([0x66, 0x72, 0x65, 0x65], 4)
      parts.push(box)
    }
    return new File(parts, name, { type: types[name], lastModified: 1 })
  }
  void 0`
