// The music that comes with the program: quiet notes, computed on first use and joined to a loop without a seam.

/** What a countdown can sound like, by name. */
export const tracks: ReadonlyMap<string, string> = new Map([
  ['none', '无音乐'],
  ['morning', '内置 · 清晨琴音'],
  ['rest', '内置 · 安静等候'],
  ['light', '内置 · 微光'],
  ['file', '导入本机音乐'],
])

interface Melody {
  /** From one note to the next. */
  spacingSeconds: number
  /** As MIDI numbers them. */
  notes: readonly number[]
}

const melodies: Readonly<Record<string, Melody>> = {
  morning: {
    spacingSeconds: 0.5,
    notes: [60, 64, 67, 72, 57, 60, 64, 69, 53, 57, 60, 65, 55, 59, 62, 67],
  },
  rest: {
    spacingSeconds: 0.64,
    notes: [50, 57, 62, 65, 53, 60, 65, 69, 48, 55, 60, 64, 55, 62, 67, 62],
  },
  light: {
    spacingSeconds: 0.5,
    notes: [64, 68, 71, 76, 61, 64, 68, 73, 57, 61, 64, 69, 59, 63, 66, 71],
  },
}

const sampleRate = 22_050
const headerBytes = 44
const sampleBytes = 2
/** Each note rings on into the ones after it. */
const ringing = 1.85
const attackSeconds = 0.035
const loudness = 0.24

function mix({ notes, spacingSeconds }: Melody): Float32Array {
  const samples = new Float32Array(Math.ceil(notes.length * spacingSeconds * sampleRate))
  const length = ringing * spacingSeconds
  for (const [position, note] of notes.entries()) {
    const start = Math.round(position * spacingSeconds * sampleRate)
    const turn = 2 * Math.PI * 440 * 2 ** ((note - 69) / 12)
    for (let sample = 0; sample < length * sampleRate; sample += 1) {
      const time = sample / sampleRate
      const envelope = Math.min(time / attackSeconds, 1) * Math.exp(-4 * time) * (1 - time / length)
      const phase = turn * time
      const tone = Math.sin(phase) + 0.22 * Math.sin(2 * phase) + 0.08 * Math.sin(3 * phase)
      // The last notes ring on at the start of the loop.
      const place = (start + sample) % samples.length
      samples[place] = samples[place]! + tone * envelope * loudness
    }
  }
  return samples
}

function toWave(samples: Float32Array): Blob {
  const dataBytes = samples.length * sampleBytes
  const view = new DataView(new ArrayBuffer(headerBytes + dataBytes))
  const writeText = (at: number, text: string) => {
    for (const [index, letter] of [...text].entries()) view.setUint8(at + index, letter.charCodeAt(0))
  }
  writeText(0, 'RIFF')
  view.setUint32(4, view.byteLength - 8, true)
  writeText(8, 'WAVEfmt ')
  view.setUint32(16, 16, true)
  view.setUint16(20, 1, true)
  view.setUint16(22, 1, true)
  view.setUint32(24, sampleRate, true)
  view.setUint32(28, sampleRate * sampleBytes, true)
  view.setUint16(32, sampleBytes, true)
  view.setUint16(34, sampleBytes * 8, true)
  writeText(36, 'data')
  view.setUint32(40, dataBytes, true)
  for (const [index, sample] of samples.entries()) {
    const level = Math.max(-1, Math.min(1, sample)) * 32_767
    view.setInt16(headerBytes + index * sampleBytes, Math.trunc(level), true)
  }
  return new Blob([view], { type: 'audio/wav' })
}

const finished = new Map<string, Blob>()

/** Nothing for a name that the program has no track of. */
export function builtInTrack(name: string): Blob | undefined {
  const melody = Object.hasOwn(melodies, name) ? melodies[name] : undefined
  if (!melody) return undefined
  const track = finished.get(name) ?? toWave(mix(melody))
  finished.set(name, track)
  return track
}
