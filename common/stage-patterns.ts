// The line drawings behind projected text.

const svgNamespace = 'http://www.w3.org/2000/svg'
/**
 * Has to agree with the `viewBox` in `createStagePattern`, since mirroring counts from this width.
 */
const width = 960

/**
 * In units of the drawing, with y growing downwards. A point such as [-42, 86] lies outside, so
 * that its line runs past the edge.
 */
type Point = readonly [x: number, y: number]

/**
 * One open line through its points in order; it closes only where a point is repeated.
 */
export interface PatternLine {
  color: string
  points: readonly Point[]
  /** In units of the drawing; absent means the style's own. */
  strokeWidth?: number
}

const line = (color: string, ...points: Point[]): PatternLine => ({ color, points })
/**
 * Turned over at the middle, x = 480: [-32, 128] becomes [992, 128]. Color and points go along, a
 * `strokeWidth` does not.
 */
const mirrored = ({ color, points }: PatternLine): PatternLine => ({
  color,
  points: points.map(([x, y]) => [width - x, y]),
})
/** From the middle outwards: the line runs on to both sides alike. */
const symmetric = (color: string, ...half: Point[]): PatternLine =>
  line(color, ...half.map(([x, y]): Point => [width - x, y]).reverse(), ...half)
/**
 * A line from a point to itself has no length. It shows only with round or square line caps, which
 * have to come from the style.
 */
const dots = (color: string, points: readonly Point[]): PatternLine[] =>
  points.map(point => ({ color, points: [point, point], strokeWidth: 2.8 }))

/**
 * The left half of `prism`. Its lines share corners, so a corner such as [116, 214] has to be
 * moved in each of them. The innermost x is 426, mirrored 534, which leaves the middle free.
 */
const prismWing = [
  line('#58b8cc', [-32, 128], [90, 10], [222, 92], [116, 214], [-32, 134]),
  line('#6268cb', [90, 10], [116, 214], [250, 246], [222, 92], [426, 176], [250, 246]),
  line('#c66b9b', [-32, 330], [116, 214], [176, 396], [-32, 334], [64, 481], [176, 396]),
  line('#83b9a2', [338, 372], [176, 396], [250, 246], [338, 372], [426, 176]),
]

/**
 * `prism` has to stay, as the default and the fallback. `randomStagePattern` needs at least two
 * names, or nothing is left once one is avoided.
 */
export const stagePatterns: Readonly<Record<string, readonly PatternLine[]>> = {
  prism: [...prismWing, ...prismWing.map(mirrored)],
  facets: [
    line('#62b2cd', [-42, 86], [138, 142], [112, -26], [285, 58], [138, 142], [224, 208], [285, 58]),
    line('#7771d2', [-42, 419], [74, 292], [-42, 226], [138, 142], [74, 292], [224, 208]),
    line('#cf769e', [1002, 171], [856, 222], [872, 394], [742, 316], [856, 222]),
    line('#75b9c0', [1002, 274], [872, 394], [1002, 462], [916, 564], [872, 394]),
    line('#7771d2', [742, 316], [613, 452], [872, 394], [744, 564], [613, 452]),
  ],
  horizon: [
    symmetric('#6b92d9', [480, 280], [330, 236], [150, 254], [-42, 134]),
    symmetric('#66b9b7', [480, 280], [404, 470], [330, 236], [240, 390], [150, 254], [84, 446], [-52, 193]),
    symmetric('#8d78ce', [480, 546], [404, 470], [240, 390], [84, 446], [-42, 339]),
    symmetric(
      '#c47eaf',
      [480, 583],
      [318, 583],
      [240, 390],
      [150, 583],
      [84, 446],
      [10, 583],
      [-52, 583],
      [-52, 120],
      [110, -26],
    ),
  ],
  // The second line of each corner runs along its arc and comes back in a zigzag over the first one.
  orbit: [
    line('#6db4c6', [-36, 447], [84, 400], [193, 340], [288, 270], [374, 188], [455, 88], [527, -26]),
    line(
      '#9d7acd',
      [-36, 364],
      [30, 340],
      [136, 282],
      [226, 216],
      [302, 140],
      [372, 52],
      [429, -26],
      [455, 88],
      [372, 52],
      [374, 188],
      [302, 140],
      [288, 270],
      [226, 216],
      [193, 340],
      [136, 282],
      [84, 400],
      [30, 340],
    ),
    line('#6c9ce1', [550, 564], [611, 471], [678, 387], [747, 315], [821, 250], [907, 188], [998, 135]),
    line(
      '#be7da8',
      [663, 564],
      [706, 504],
      [768, 428],
      [836, 364],
      [912, 308],
      [998, 253],
      [907, 188],
      [912, 308],
      [821, 250],
      [836, 364],
      [747, 315],
      [768, 428],
      [678, 387],
      [706, 504],
      [611, 471],
      [663, 564],
    ),
    ...dots('#86c8b7', [
      [84, 400],
      [193, 340],
      [374, 188],
      [455, 88],
      [611, 471],
      [678, 387],
      [821, 250],
      [907, 188],
    ]),
  ],
}

/** A new drawing that covers its stage; an unknown name gives the first pattern. */
export function createStagePattern(name = 'prism'): SVGSVGElement {
  // Only an element of the SVG namespace is drawn; `createElement` would give an unknown HTML
  // element.
  const drawing = document.createElementNS(svgNamespace, 'svg')
  drawing.setAttribute('class', 'stage-pattern')
  drawing.setAttribute('aria-hidden', 'true')
  drawing.setAttribute('viewBox', '0 0 960 540')
  // Scales until the stage is covered and cuts off the rest evenly. A stage of 800 by 600 takes
  // the factor 600 / 540, so the drawing gets about 1067 wide and loses 133 on each side.
  drawing.setAttribute('preserveAspectRatio', 'xMidYMid slice')
  // A plain lookup would find inherited members too, such as `constructor`, which is no list of
  // lines.
  const lines = Object.hasOwn(stagePatterns, name) ? stagePatterns[name]! : stagePatterns.prism!
  for (const { color, points, strokeWidth } of lines) {
    const shape = document.createElementNS(svgNamespace, 'polyline')
    shape.setAttribute('points', points.map(point => point.join(',')).join(' '))
    shape.setAttribute('stroke', color)
    // As an inline style it wins over a rule of the style sheet, which a `stroke-width` attribute
    // would not.
    if (strokeWidth) shape.style.strokeWidth = String(strokeWidth)
    drawing.append(shape)
  }
  return drawing
}

/** Another pattern than the given one, so that successive passages look different. */
export function randomStagePattern(avoid?: string): string {
  const names = Object.keys(stagePatterns).filter(name => name !== avoid)
  // `Math.random` stays below 1, so the index stays below the length: with three names left, 0.99
  // gives 2.
  return names[Math.floor(Math.random() * names.length)]!
}
