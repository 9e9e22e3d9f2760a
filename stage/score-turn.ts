// Where a score is turned: at the white band between two systems, so that no line of music is cut through.
import { createCanvas, releaseCanvas } from '../common/ui-actions.ts'

/** Less than this share of the screen is no turn of a page. */
const leastTurn = 0.35
/** So much of the screen below a gap tells whether a staff begins there. */
const lookAhead = 0.3
/** Staff lines cross the page; nothing else does. */
const staffInk = 0.6
/** Between its staff, its numbers and its words a system has gaps of its own, some as high as that above it. */
const nearlyHighest = 0.45
const sampleWidth = 160
const whiteFrom = 225

interface Band {
  top: number
  height: number
}

/** How much of each row is not white, between two places of the scrolled pages. */
function readInk(viewport: HTMLElement, from: number, to: number): number[] {
  const height = Math.max(1, Math.ceil(to - from))
  const { canvas, context } = createCanvas(sampleWidth, height)
  context.fillStyle = '#fff'
  context.fillRect(0, 0, sampleWidth, height)
  const start = viewport.getBoundingClientRect().top - viewport.scrollTop + from
  for (const page of viewport.querySelectorAll<HTMLImageElement | HTMLCanvasElement>('img, canvas')) {
    const { top, height } = page.getBoundingClientRect()
    context.drawImage(page, 0, top - start, sampleWidth, height)
  }
  const { data } = context.getImageData(0, 0, sampleWidth, height)
  releaseCanvas(canvas)
  return Array.from({ length: height }, (_, row) => {
    let ink = 0
    // One colour tells: scores are black on white.
    for (let column = 0; column < sampleWidth; column++) ink += +(data[(row * sampleWidth + column) * 4]! < whiteFrom)
    return ink / sampleWidth
  })
}

function whiteBands(ink: readonly number[]): Band[] {
  const bands: Band[] = []
  for (const [row, share] of ink.entries()) {
    if (share) continue
    if (row && !ink[row - 1]) bands.at(-1)!.height += 1
    else bands.push({ top: row, height: 1 })
  }
  return bands
}

const highOnes = (bands: readonly Band[]): Band[] => {
  const highest = Math.max(...bands.map(({ height }) => height))
  return bands.filter(({ height }) => height >= highest * nearlyHighest)
}

/** The gaps above the systems. Without staves, in numbered notation alone, they are the highest ones. */
function systemGaps(ink: readonly number[], leastDistance: number): Band[] {
  const bands = whiteBands(ink)
  const staves = ink.flatMap((share, row) => (share >= staffInk ? [row] : []))
  if (!staves.length) return highOnes(bands)
  return staves.flatMap((row, index) => {
    const above = staves[index - 1] ?? 0
    if (index && row - above < leastDistance) return []
    return highOnes(bands.filter(({ top }) => top >= above && top < row)).slice(-1)
  })
}

/** How far to scroll for the next or the previous screen of a score; nothing for other texts and pages without gaps. */
export function scoreTurn(viewport: HTMLElement, direction: 1 | -1): number | undefined {
  if (!viewport.closest('.hymn-score')) return undefined
  const { clientHeight, scrollTop, scrollHeight } = viewport
  const near = scrollTop + direction * leastTurn * clientHeight
  const far = scrollTop + direction * clientHeight
  if (far <= 0) return -scrollTop
  const [from, to] = [Math.min(near, far), Math.max(near, far)]
  const ink = readInk(viewport, from, Math.min(scrollHeight, to + lookAhead * clientHeight))
  const gaps = systemGaps(ink, clientHeight / 20).filter(({ top }) => from + top <= to)
  const gap = direction === 1 ? gaps.at(-1) : gaps[0]
  return gap && from + gap.top + gap.height / 2 - scrollTop
}
