// Moving backgrounds for trying by hand, drawn and recorded in a page. Each ends as it begins.

interface MovingPicture {
  title: string
  category: 'festival' | 'nature' | 'space' | 'general'
  /**
   * `phase` runs from 0 up to 1 over the loop. Whatever is drawn has to look the same at 1 as at
   * 0, or the video jumps when it repeats.
   */
  draw(context: CanvasRenderingContext2D, phase: number): void
}

const width = 1280
const height = 720
const loopMs = 8000
const framesPerSecond = 30
const turn = 2 * Math.PI

/** Always the same numbers between 0 and 1, so that a light stays itself from frame to frame. */
const chance = (seed: number) => Math.abs(Math.sin(seed * 127.1 + 11.7) * 43758.5453) % 1

/**
 * Spreads the colours evenly, three of them at 0, 0.5 and 1; it needs at least two, since one
 * would divide 0 by 0. It covers the whole frame and so wipes the one before, which is why it
 * comes first and needs `globalAlpha` back at 1.
 */
function fill(context: CanvasRenderingContext2D, ...colors: string[]): void {
  const shade = context.createLinearGradient(0, 0, width * 0.3, height)
  for (const [index, color] of colors.entries()) shade.addColorStop(index / (colors.length - 1), color)
  context.fillStyle = shade
  context.fillRect(0, 0, width, height)
}

/** A round light in a colour such as `255 236 200`. */
function glow(context: CanvasRenderingContext2D, x: number, y: number, radius: number, color: string, edge = 0): void {
  const light = context.createRadialGradient(x, y, 0, x, y, radius)
  // Up to `edge` the light is solid: with 0.7 and a radius of 70 it begins to fade 49 pixels from
  // the centre.
  light.addColorStop(edge, `rgb(${color})`)
  light.addColorStop(1, `rgb(${color} / 0%)`)
  context.fillStyle = light
  // A square is enough, as its corners lie beyond the radius, where the last, transparent colour
  // goes on.
  context.fillRect(x - radius, y - radius, radius * 2, radius * 2)
}

/** Soft lights that rise and come again from below. */
function lights(context: CanvasRenderingContext2D, phase: number, count: number, color: string, size: number): void {
  for (let light = 0; light < count; light++) {
    // Each light starts at a height of its own and wraps: from 0.7, half a loop later, it is at
    // 0.2.
    const height01 = (chance(light) + phase) % 1
    const x = (chance(light + 100) + Math.sin((phase + chance(light + 200)) * turn) * 0.02) * width
    // Is 0 at both ends of the way, so the leap from the top back to the bottom can't be seen.
    const strength = Math.sin(height01 * Math.PI) * (0.2 + 0.4 * chance(light + 300))
    context.globalAlpha = strength
    // Runs from y = 792, below the frame, to y = -72, above it.
    glow(context, x, (1.1 - 1.2 * height01) * height, size * (0.4 + chance(light + 400)), color, 0.7)
  }
  context.globalAlpha = 1
}

/**
 * Seven see-through areas, each reaching down to the lower edge, so the colour grows denser where
 * they overlap.
 */
function waves(context: CanvasRenderingContext2D, phase: number, color: string, top: number): void {
  context.fillStyle = color
  for (let wave = 0; wave < 7; wave++) {
    context.globalAlpha = 0.16
    context.beginPath()
    context.moveTo(0, height)
    // 1280 is a multiple of 16, so the last point falls exactly on the right edge.
    for (let x = 0; x <= width; x += 16) {
      // The phase adds one whole turn per loop, which closes it, and `wave / 7` keeps the waves
      // out of step. Across the width the first wave swells once, the sixth two and a half times.
      const swell = Math.sin((x / width) * (2 + wave * 0.6) * turn * 0.5 + (phase + wave / 7) * turn)
      context.lineTo(x, height * (top + wave * 0.08) + swell * (10 + wave * 5))
    }
    context.lineTo(width, height)
    context.fill()
  }
  context.globalAlpha = 1
}

const pictures: Record<string, MovingPicture> = {
  'golden-lights': {
    title: '金色灯光',
    category: 'festival',
    draw(context, phase) {
      fill(context, '#2a1206', '#5a2a0c', '#1c0b05')
      lights(context, phase, 60, '255 194 102', 70)
    },
  },
  'morning-lake': {
    title: '清晨湖光',
    category: 'nature',
    draw(context, phase) {
      fill(context, '#f0b98a', '#6d8fa8', '#16384d')
      // Meant for the glow alone; `waves` sets its own strength and leaves 1 behind for the next
      // frame.
      context.globalAlpha = 0.7
      glow(context, width * 0.7, height * 0.3, 380 + 16 * Math.sin(phase * turn), '255 236 200')
      waves(context, phase, '#12384c', 0.5)
    },
  },
  starlight: {
    title: '星空',
    category: 'space',
    draw(context, phase) {
      fill(context, '#050816', '#121a3c', '#060713')
      context.globalAlpha = 0.35
      glow(context, width * 0.35, height * 0.6, 520, '92 70 170')
      for (let star = 0; star < 260; star++) {
        // The square makes the twinkling repeat after one loop, as the sine alone would come back
        // with its sign turned. The strength stays between 0.35 and 0.95.
        context.globalAlpha = 0.35 + 0.6 * Math.sin((phase + chance(star)) * Math.PI) ** 2
        context.fillStyle = star % 5 ? '#dfe8ff' : '#ffe9c9'
        // Seeds 900, 600 and 300 apart don't overlap for 260 stars, so size and place don't depend
        // on each other.
        const size = 1 + 2 * chance(star + 900)
        context.fillRect(chance(star + 300) * width, chance(star + 600) * height, size, size)
      }
      context.globalAlpha = 1
    },
  },
  'blue-silk': {
    title: '蓝色丝光',
    category: 'general',
    draw(context, phase) {
      fill(context, '#0a2342', '#123f6b', '#081b33')
      waves(context, phase, '#3f86c4', 0.25)
    },
  },
}

export interface Recording {
  title: string
  category: string
  /** A JPEG as a data address. */
  poster: string
  /** In base64. */
  video: string
}

/**
 * The names that `record` accepts; it has no answer for others.
 */
export const ids = Object.keys(pictures)

function readBase64(file: Blob): Promise<string> {
  const { promise, resolve } = Promise.withResolvers<string>()
  const reader = new FileReader()
  // Keeps what follows the comma of the data address, which is the bare base64; with nothing there
  // it gives an empty string.
  reader.onload = () => resolve(String(reader.result).split(',')[1] ?? '')
  reader.readAsDataURL(file)
  return promise
}

/**
 * Draws in real time, so a call takes at least the eight seconds of the loop.
 */
export async function record(id: string): Promise<Recording> {
  const { title, category, draw } = pictures[id]!
  const canvas = document.createElement('canvas')
  Object.assign(canvas, { width, height })
  const context = canvas.getContext('2d')!
  // The poster is copied from this first frame, so it matches the start of the video.
  draw(context, 0)
  const small = document.createElement('canvas')
  Object.assign(small, { width: 480, height: 270 })
  small.getContext('2d')!.drawImage(canvas, 0, 0, 480, 270)

  const recorder = new MediaRecorder(canvas.captureStream(framesPerSecond), {
    mimeType: 'video/mp4;codecs=avc1.42E01F',
    videoBitsPerSecond: 6e6,
  })
  const pieces: Blob[] = []
  recorder.ondataavailable = ({ data }) => pieces.push(data)
  // Set up before `stop` is called, so that the event can't be missed.
  const stopped = new Promise(resolve => {
    recorder.onstop = resolve
  })
  // Without slices the encoder gives nothing to a recording this short.
  recorder.start(200)
  const start = performance.now()
  // The phase follows the clock and not a count of frames: at 2000 ms it is 0.25, even if timers
  // came late. A slow computer gives fewer frames, not a longer loop.
  for (let time = 0; time < loopMs; time = performance.now() - start) {
    draw(context, time / loopMs)
    await new Promise(resolve => setTimeout(resolve, 1000 / framesPerSecond))
  }
  recorder.stop()
  // The recorder hands over its last piece before it reports the stop, so the pieces are complete
  // only after this.
  await stopped
  return { title, category, poster: small.toDataURL('image/jpeg', 0.7), video: await readBase64(new Blob(pieces)) }
}
