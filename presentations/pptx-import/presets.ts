// The shapes that a file only names: which ones the painter knows, the paths of the others, and the room for their text.
import type { FractionInsets } from '../../slides/types.ts'
import {
  type BuiltPath,
  bentConnectorPath,
  bubblePath,
  cloudCalloutPath,
  cloudOutline,
  curvedConnectorPath,
  framePath,
  lineAlong,
  polygon,
  readPresetAdjust,
  roundedPath,
  type Size,
  sectorPath,
  star5Path,
  whole,
} from './preset-paths.ts'
import { clamp } from './xml.ts'

/**
 * `path` may answer for one geometry and not for another, as the triangle's does, so such an entry
 * also needs a `shape` for the cases where it gives nothing.
 */
interface Preset {
  /** The painter's own name for it. */
  shape?: string
  /** Nothing where the painter's own is right. */
  path?(geometry: Element, size: Size): BuiltPath | undefined
  /** Of a picture, where `path` gives nothing. */
  mask?: BuiltPath
  /** What text leaves free, as shares of the box: left, top, right and bottom. */
  margins?(geometry: Element, size: Size): FractionInsets
}

/** How deep a corner is cut or pulled, as shares of the width and of the height. */
function readDepth(geometry: Element, { width, height }: Size, fallback: number, most = 0.5) {
  // The adjustment is a share of the shorter side, so one depth in units becomes two different
  // shares. In a box of 200 by 100, an adjustment of 0.25 is 25 units deep, which gives x 0.125
  // and y 0.25.
  const depth = Math.max(0, readPresetAdjust(geometry, 'adj', fallback)) * Math.min(width, height)
  // The cap of 0.5 lets cuts from opposite sides meet but not cross. Callers whose cut comes from
  // one side pass 1.
  return { x: Math.min(depth / width, most), y: Math.min(depth / height, most) }
}

/**
 * With one argument both axes get the same share, which in a wide box means more units at the left
 * and right than above and below.
 */
const even = (x: number, y = x): FractionInsets => [x, y, x, y]

/** What a circle leaves around the square inside it. */
const diskMargins = () => even((1 - Math.SQRT1_2) / 2)
/**
 * Each side gives up about 0.146 of the box. As this is a share, it serves flat and tall ellipses
 * as well as circles.
 */
const disk: Preset = { shape: 'ellipse', margins: diskMargins }
const diamond: Preset = {
  shape: 'diamond',
  mask: polygon([0.5, 0], [1, 0.5], [0.5, 1], [0, 0.5]),
  // The corners of the box from 0.25 to 0.75 lie on the middles of the four sides.
  margins: () => even(0.25),
}
const cloudMargins = (): FractionInsets => [2977 / 21_600, 3262 / 21_600, 4513 / 21_600, 4263 / 21_600]

/** A round corner leaves its part of what a circle does; it is given as a share of the shorter side. */
function cornerMargins({ width, height }: Size, share: number): FractionInsets {
  // A share of 0.5 on a square is a full circle, and the factor 2 then gives the circle's own
  // margin. In a box of 200 by 100, a share of 0.16667 gives about 4.9 units, so 0.024 of the
  // width and 0.049 of the height.
  const margin = 2 * diskMargins()[0] * clamp(share, 0, 0.5) * Math.min(width, height)
  return even(margin / width, margin / height)
}
const roundRect: Preset = {
  shape: 'roundRect',
  // The fallback must stay the one that the outline is drawn with, or text and corners part ways.
  margins: (geometry, size) => cornerMargins(size, readPresetAdjust(geometry, 'adj', 16_667)),
}

/**
 * Some names share one object, so a change to `disk` or `roundRect` also reaches the flow chart
 * shapes that use it.
 */
const presets: Readonly<Record<string, Preset>> = {
  rect: { shape: 'rect' },
  flowChartProcess: { shape: 'rect' },
  roundRect,
  flowChartAlternateProcess: roundRect,
  ellipse: disk,
  flowChartConnector: disk,
  diamond,
  flowChartDecision: diamond,
  chevron: { shape: 'chevron' },
  leftBrace: { shape: 'leftBrace' },
  rightBrace: { shape: 'rightBrace' },
  rightArrow: { shape: 'rightArrow' },
  leftArrow: { shape: 'leftArrow' },
  upArrow: { shape: 'upArrow' },
  downArrow: { shape: 'downArrow' },
  line: { shape: 'line' },
  straightConnector1: { shape: 'line' },
  bentConnector2: { path: () => lineAlong('M0 0 L24 0 L24 24') },
  bentConnector3: { shape: 'line', path: bentConnectorPath },
  curvedConnector2: { path: () => lineAlong('M0 0 C12 0 24 12 24 24') },
  curvedConnector3: { shape: 'line', path: curvedConnectorPath },

  triangle: {
    shape: 'triangle',
    path(geometry) {
      const tip = clamp(readPresetAdjust(geometry, 'adj', 50_000), 0, 1)
      // Only a tip away from the middle needs a path of its own; at exactly 0.5 the painter's
      // triangle is right.
      return tip === 0.5 ? undefined : polygon([tip, 0], [1, 1], [0, 1])
    },
    mask: polygon([0.5, 0], [1, 1], [0, 1]),
    margins(geometry) {
      const tip = clamp(readPresetAdjust(geometry, 'adj', 50_000), 0, 1)
      // Text gets the lower half. At half height the sides stand at tip / 2 and (1 + tip) / 2, so
      // a tip of 0.3 leaves 0.15 at the left and 0.35 at the right, and the text is half the box
      // wide.
      return [tip / 2, 0.5, (1 - tip) / 2, 0]
    },
  },
  rtTriangle: { path: () => polygon([0, 0], [1, 1], [0, 1]), margins: () => [1 / 12, 7 / 12, 5 / 12, 1 / 12] },
  parallelogram: {
    path(geometry, size) {
      const { x } = readDepth(geometry, size, 25_000, 1)
      return polygon([x, 0], [1, 0], [1 - x, 1], [0, 1])
    },
    // The fallback and the cap have to match those in `path`, here and in the shapes below. An x
    // of 0.25 gives 0.1875 on every side; at x 1 it is 0.5, and no room is left.
    margins: (geometry, size) => even((1 + 5 * readDepth(geometry, size, 25_000, 1).x) / 12),
  },
  flowChartInputOutput: { path: () => polygon([0.2, 0], [1, 0], [0.8, 1], [0, 1]) },
  trapezoid: {
    path(geometry, size) {
      const { x } = readDepth(geometry, size, 25_000)
      // At the largest x of 0.5 the upper edge shrinks to a point and the shape becomes a
      // triangle.
      return polygon([x, 0], [1 - x, 0], [1, 1], [0, 1])
    },
    margins(geometry, size) {
      const { x } = readDepth(geometry, size, 25_000)
      // An x of 0.25 takes a sixth from the left, top and right; the wide lower edge gives up
      // nothing.
      return [(2 * x) / 3, (2 * x) / 3, (2 * x) / 3, 0]
    },
  },
  flowChartDocument: {
    // The control point at 26.58 lies below the 24 units of the box, but the curve itself only
    // gets down to about 23.7.
    path: () => whole('M0 0 L24 0 L24 19.25 C12 19.25 12 26.58 0 22.41 Z'),
    margins: () => [0, 0, 0, 0.2],
  },
  flowChartManualInput: { path: () => polygon([0, 0.2], [1, 0], [1, 1], [0, 1]), margins: () => [0, 0.2, 0, 0] },
  homePlate: {
    path(geometry, size) {
      const { x } = readDepth(geometry, size, 50_000, 1)
      return polygon([0, 0], [1 - x, 0], [1, 0.5], [1 - x, 1], [0, 1])
    },
    // Text may run halfway into the point: with an x of 0.5 the right side gives up 0.25.
    margins: (geometry, size) => [0, 0, readDepth(geometry, size, 50_000, 1).x / 2, 0],
  },
  hexagon: {
    path(geometry, size) {
      const { x } = readDepth(geometry, size, 25_000)
      // The fallback of `vf` cancels the sine of 60 degrees, so the upper edge lies at 0, on the
      // box. A factor of 1 would put it at about 0.067.
      const top = 0.5 - (Math.sin(Math.PI / 3) * readPresetAdjust(geometry, 'vf', 115_470)) / 2
      return polygon([0, 0.5], [x, top], [1 - x, top], [1, 0.5], [1 - x, 1 - top], [x, 1 - top])
    },
    margins(geometry, size) {
      const { x } = readDepth(geometry, size, 25_000)
      // The two terms meet at x 0.25, where both give a sixth. Below that the first is larger,
      // above it the second.
      return even(Math.max(2 + 8 * x, 1 + 12 * x) / 24)
    },
  },
  octagon: {
    path(geometry, size) {
      // On a square the fallback makes all eight sides equally long: 1 - 2 × 0.29289 is about
      // 0.414, and so is the slanted side.
      const { x, y } = readDepth(geometry, size, 29_289)
      return polygon([x, 0], [1 - x, 0], [1, y], [1, 1 - y], [1 - x, 1], [x, 1], [0, 1 - y], [0, y])
    },
    margins(geometry, size) {
      const { x, y } = readDepth(geometry, size, 29_289)
      // Half the cut on each axis puts the corner of the text on the middle of the slanted side.
      return even(x / 2, y / 2)
    },
  },
  plus: {
    path(geometry, size) {
      const { x, y } = readDepth(geometry, size, 25_000)
      const [right, low] = [1 - x, 1 - y]
      const upper = [
        [0, y],
        [x, y],
        [x, 0],
        [right, 0],
        [right, y],
        [1, y],
      ] as const
      return polygon(...upper, [1, low], [right, low], [right, 1], [x, 1], [x, low], [0, low])
    },
    margins(geometry, size) {
      const { x, y } = readDepth(geometry, size, 25_000)
      // Text takes the longer bar of the cross. In a box of 200 by 100 it gets the whole width and
      // gives up y above and below.
      return size.width >= size.height ? even(0, y) : even(x, 0)
    },
  },
  star5: { path: star5Path },
  heart: {
    path: () => whole('M12 6 C17 -8 36.5 6 12 24 C-12.5 6 7 -8 12 6 Z'),
    margins: () => [1 / 6, 1 / 4, 1 / 6, 1 / 3],
  },

  round1Rect: { path: (geometry, size) => roundedPath(size, [0, readPresetAdjust(geometry, 'adj', 16_667), 0, 0]) },
  round2SameRect: {
    path(geometry, size) {
      // The second adjustment falls back to 0, so a file without adjustments rounds only the upper
      // pair.
      const [upper, lower] = [readPresetAdjust(geometry, 'adj1', 16_667), readPresetAdjust(geometry, 'adj2', 0)]
      return roundedPath(size, [upper, upper, lower, lower])
    },
  },
  round2DiagRect: {
    path(geometry, size) {
      // The alternating order below pairs opposite corners, where `round2SameRect` pairs
      // neighbours.
      const [falling, rising] = [readPresetAdjust(geometry, 'adj1', 16_667), readPresetAdjust(geometry, 'adj2', 0)]
      return roundedPath(size, [falling, rising, falling, rising])
    },
  },
  frame: { path: framePath },
  wedgeRectCallout: { path: (geometry, size) => bubblePath(geometry, size, 0) },
  wedgeRoundRectCallout: {
    path: (geometry, size) => bubblePath(geometry, size, readPresetAdjust(geometry, 'adj3', 16_667)),
    // `adj3` is read with the same fallback as in `path`, so the room follows the corners that are
    // drawn.
    margins: (geometry, size) => cornerMargins(size, readPresetAdjust(geometry, 'adj3', 16_667)),
  },
  cloud: { path: () => whole(cloudOutline), margins: cloudMargins },
  cloudCallout: { path: cloudCalloutPath, margins: cloudMargins },
  blockArc: {
    path: (geometry, size) => sectorPath(geometry, size, [10_800_000, 0], readPresetAdjust(geometry, 'adj3', 25_000)),
  },
  pie: {
    path: (geometry, size) => sectorPath(geometry, size, [0, 16_200_000], 0.5),
    margins: diskMargins,
  },
}

/**
 * The name comes from the file. Without the check for own keys, `toString` or `constructor` would
 * find a member of Object.prototype instead of a preset.
 */
export const findPreset = (name: string | undefined): Preset | undefined =>
  name !== undefined && Object.hasOwn(presets, name) ? presets[name] : undefined
