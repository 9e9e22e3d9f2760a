// The dragon boat with its crew, as a canvas drawing.
import type { Random } from './noise.ts'

type Context = OffscreenCanvasRenderingContext2D
type Point = readonly [x: number, y: number]

/** A smooth closed outline through the points. */
function trace(context: Context, points: readonly Point[], isClosed = true): void {
  // Neighbours beyond the ends are needed for the curve: a closed outline wraps around, so -1
  // means the last point, and an open line repeats its end point.
  const at = (index: number) =>
    points[isClosed ? (index + points.length) % points.length : Math.min(points.length - 1, Math.max(0, index))]!
  context.beginPath()
  context.moveTo(...at(0))
  // A closed outline has as many pieces as points, an open line one fewer.
  for (let index = 0; index < points.length - (isClosed ? 0 : 1); index++) {
    const [before, from, to, after] = [at(index - 1), at(index), at(index + 1), at(index + 2)]
    // The curve passes through each point, and its direction there follows the two neighbours, so
    // the pieces join without a corner. For points at 0, 30 and 60 in a row, the first control
    // after 30 lies at 30 + 60 / 6 = 40.
    context.bezierCurveTo(
      from[0] + (to[0] - before[0]) / 6,
      from[1] + (to[1] - before[1]) / 6,
      to[0] - (after[0] - from[0]) / 6,
      to[1] - (after[1] - from[1]) / 6,
      to[0],
      to[1],
    )
  }
  if (isClosed) context.closePath()
}

function fillShape(context: Context, color: string | CanvasGradient, points: readonly Point[]): void {
  trace(context, points)
  context.fillStyle = color
  context.fill()
}

function strokeLine(context: Context, color: string, thick: number, points: readonly Point[]): void {
  // The ends and corners come from the line cap and join that the caller has set on the context.
  trace(context, points, false)
  context.strokeStyle = color
  context.lineWidth = thick
  context.stroke()
}

function shades(context: Context, top: number, bottom: number, colors: readonly string[]): CanvasGradient {
  const gradient = context.createLinearGradient(0, top, 0, bottom)
  // Spreads the colours evenly, three of them at 0, 0.5 and 1. At least two are needed, as a
  // single one would divide 0 by 0 and addColorStop would throw.
  for (const [index, color] of colors.entries()) gradient.addColorStop(index / (colors.length - 1), color)
  return gradient
}

/** The upper edge of the hull. */
const deck = (x: number) => -34 - 30 * Math.abs(x / 300) ** 3.2

function drawHull(context: Context): void {
  // The upper edge runs from left to right in steps of 25 and the lower one back from right to
  // left, so that joined they make one outline that doesn't cross itself.
  const upper = Array.from({ length: 25 }, (_, index): Point => [-300 + index * 25, deck(-300 + index * 25)])
  const lower: Point[] = [
    [286, -24],
    [240, -2],
    [150, 8],
    [0, 10],
    [-150, 8],
    [-240, -2],
    [-286, -24],
  ]
  // The clip below has to end before the rim is drawn, as half of the rim lies outside the hull;
  // restore lifts it.
  context.save()
  trace(context, [...upper, ...lower])
  context.fillStyle = shades(context, -60, 12, ['#ef4a30', '#c9241c', '#7d1216'])
  context.fill()
  context.clip()
  // Scales in gold, each row shifted by half.
  context.lineWidth = 1.3
  for (let row = 0; row < 3; row++) {
    // The scales are 14 apart and follow the curve of the deck. They may run past the hull, as the
    // clip cuts them off.
    for (let x = -290 + (row % 2) * 7; x < 290; x += 14) {
      context.strokeStyle = row === 1 ? '#ffc65acc' : '#f0a03c99'
      context.beginPath()
      context.arc(x, deck(x) + 13 + row * 7, 7, 0.15, Math.PI - 0.15)
      context.stroke()
    }
  }
  context.restore()
  // The dark line is wider than the gold one over it, so a border of 1.25 shows on each side.
  strokeLine(context, '#8c3410', 6.5, upper)
  strokeLine(context, '#ffcf62', 4, upper)
}

function drawTail(context: Context): void {
  // The size moves just the tips and leaves the root in place. The larger red flame therefore
  // shows as a border around the upper part of the smaller one, which is drawn after it.
  const flame = (color: string, size: number) =>
    fillShape(context, color, [
      [-282, -44],
      [-318, -70],
      [-338 - size, -112],
      [-330 - size, -150 - size],
      [-318, -128],
      [-306, -146 - size * 0.6],
      [-302, -112],
      [-286, -118],
      [-284, -88],
      [-268, -62],
    ])
  flame('#b81f1b', 8)
  flame('#e9932f', 0)
  strokeLine(context, '#ffd875', 3, [
    [-280, -52],
    [-306, -82],
    [-320, -122],
  ])
}

/**
 * Painted from back to front, as each shape covers what lies under it: mane, neck, lower jaw,
 * tongue, upper jaw, teeth, then eye and horns.
 */
function drawHead(context: Context): void {
  // Mane, behind the neck.
  for (let lock = 0; lock < 7; lock++) {
    // Each lock sits 7 further right and 15 higher than the one before, which follows the slope of
    // the neck.
    const x = 286 + lock * 7
    const y = -58 - lock * 15
    fillShape(context, lock % 2 ? '#1f8a6a' : '#2fae80', [
      [x + 14, y + 10],
      [x - 12, y + 2],
      [x - 36 + lock * 2, y - 16],
      [x - 14, y - 14],
      [x + 12, y - 12],
    ])
  }
  // The gradient is fixed to heights of the boat, not to a shape, so neck and upper jaw share it
  // and blend where they meet.
  const skin = shades(context, -170, -40, ['#f6653a', '#d42c20', '#a01a1c'])
  fillShape(context, skin, [
    [272, -46],
    [300, -66],
    [314, -104],
    [322, -140],
    [350, -156],
    [372, -142],
    [362, -122],
    [350, -98],
    [344, -64],
    [316, -34],
    [288, -26],
  ])
  for (let plate = 0; plate < 6; plate++) {
    const y = -44 - plate * 13
    strokeLine(context, '#ffd06a', 3.4, [
      [312 + plate * 5, y + 8],
      [326 + plate * 4.6, y + 3],
      [338 + plate * 3, y - 4],
    ])
  }
  // The lower jaw, the tongue, and the upper jaw with the nose.
  fillShape(context, '#b3201c', [
    [350, -128],
    [376, -118],
    [408, -122],
    [414, -114],
    [388, -104],
    [356, -108],
  ])
  fillShape(context, '#ff9d8a', [
    [362, -128],
    [390, -125],
    [404, -130],
    [392, -119],
    [364, -119],
  ])
  fillShape(context, skin, [
    [322, -142],
    [336, -166],
    [362, -174],
    [384, -162],
    [408, -160],
    [424, -152],
    [424, -140],
    [402, -134],
    [372, -131],
    [344, -124],
  ])
  context.fillStyle = '#fff6dc'
  // The teeth start a little above the lower edge of the upper jaw and end at -126, so they have
  // to come after the jaw to stand out from it.
  for (const x of [378, 390, 402, 413]) {
    context.beginPath()
    context.moveTo(x - 4, -136)
    context.lineTo(x + 4, -137)
    context.lineTo(x, -126)
    context.fill()
  }
  context.fillStyle = '#5a0d10'
  context.beginPath()
  context.ellipse(414, -150, 4, 2.6, 0.3, 0, 2 * Math.PI)
  context.fill()
  // Eye and brow.
  context.fillStyle = '#4a0c0e'
  context.beginPath()
  context.ellipse(368, -154, 10, 7, -0.15, 0, 2 * Math.PI)
  context.fill()
  context.fillStyle = '#ffd24a'
  context.beginPath()
  context.ellipse(369, -153.5, 7.6, 5.2, -0.15, 0, 2 * Math.PI)
  context.fill()
  // The pupil lies to the right of the middle of the eye, so the dragon looks ahead.
  context.fillStyle = '#17130f'
  context.beginPath()
  context.ellipse(371, -153.5, 2.8, 4.6, 0, 0, 2 * Math.PI)
  context.fill()
  strokeLine(context, '#2fae80', 5, [
    [352, -162],
    [362, -171],
    [380, -168],
  ])
  // Horns, ear, beard and feelers.
  context.lineCap = 'round'
  // Two passes give the horns a lit side: first dark and 7 wide, then light, 4.5 wide and raised
  // by 1.5. The branch of the horn is drawn the same way, 5 and then 3 wide.
  for (const [lift, color] of [
    [0, '#c98a2c'],
    [5, '#ffd978'],
  ] as const) {
    strokeLine(context, color, 7 - lift * 0.5, [
      [346, -168],
      [330, -190 - lift * 0.3],
      [304, -204 - lift * 0.3],
    ])
    strokeLine(context, color, 5 - lift * 0.4, [
      [330, -190],
      [326, -206],
      [316, -216],
    ])
  }
  for (const [x, length] of [
    [362, 26],
    [372, 32],
    [382, 24],
  ] as const) {
    fillShape(context, '#2fae80', [
      [x - 5, -108],
      [x - 8, -108 + length * 0.6],
      [x - 14, -108 + length],
      [x + 1, -108 + length * 0.6],
      [x + 5, -107],
    ])
  }
  strokeLine(context, '#ffd978', 2.6, [
    [420, -146],
    [446, -152],
    [462, -138],
    [478, -142],
  ])
}

interface Paddler {
  x: number
  /** From 0, reaching forward, to 1, at the end of the stroke. */
  stroke: number
}

/** Where neck, hands and blade of a paddler are. */
function posture({ x, stroke }: Paddler): Record<'neck' | 'grip' | 'hand' | 'blade', Point> {
  // The seat lies 3 below the edge of the deck, and the body hangs on it, while the blade stays at
  // 14, under the water line, wherever the paddler sits. At x 0 with stroke 0.1 the seat is -31,
  // the neck (15.8, -69), the hand (31.8, -39) and the blade (33, 14).
  const seat = deck(x) + 3
  return {
    neck: [x + 17 - 12 * stroke, seat - 38],
    grip: [x + 30 - 16 * stroke, seat - 40 + 6 * stroke],
    hand: [x + 34 - 22 * stroke, seat - 8],
    blade: [x + 36 - 30 * stroke, 14],
  }
}

const skinColor = '#d79a6c'
const hairColor = '#241712'

function drawPaddler(context: Context, paddler: Paddler): void {
  const { x, stroke } = paddler
  const seat = deck(x) + 3
  const { neck, grip } = posture(paddler)
  // The far arm comes first, so that the shirt covers its shoulder.
  strokeLine(context, '#b87a50', 5, [[neck[0], neck[1] + 6], [x + 26 - 10 * stroke, seat - 28], grip])
  // The shirt reaches below the deck; the hull, drawn later, hides its lower end.
  fillShape(context, shades(context, seat - 40, seat, ['#ffe08a', '#eb9c2c']), [
    [x - 9, seat + 6],
    [x - 4, seat - 20],
    [neck[0] - 7, neck[1] + 3],
    [neck[0] + 6, neck[1] + 4],
    [x + 15, seat - 18],
    [x + 11, seat + 6],
  ])
  context.fillStyle = skinColor
  context.beginPath()
  context.ellipse(neck[0] + 3, neck[1] - 7, 7.6, 8.8, 0.15, 0, 2 * Math.PI)
  context.fill()
  context.fillStyle = hairColor
  context.beginPath()
  // Angles grow clockwise here, so this arc runs from the left over the top to the right, and
  // filling it gives a cap of hair.
  context.ellipse(neck[0] + 1.4, neck[1] - 10, 8, 7.4, 0.1, Math.PI * 0.92, Math.PI * 1.98)
  context.fill()
  strokeLine(context, '#e8331f', 2.8, [
    [neck[0] - 5, neck[1] - 9],
    [neck[0] + 3, neck[1] - 11.5],
    [neck[0] + 10, neck[1] - 10],
  ])
}

/** The paddle and the arm at this side of the boat: they lie before the hull. */
function drawPaddle(context: Context, paddler: Paddler): void {
  const { x, stroke } = paddler
  const { neck, grip, hand, blade } = posture(paddler)
  // Both passes ask posture for the same paddler, so this shaft ends in the grip that the far arm
  // already holds.
  strokeLine(context, '#8a5a2c', 3, [grip, hand, blade])
  fillShape(context, '#e8b660', [
    [hand[0] + 1, hand[1] + 14],
    [blade[0] + 6, blade[1] - 6],
    [blade[0] + 1, blade[1] + 4],
    [blade[0] - 6, blade[1] - 5],
  ])
  // Drawn last, so that the hand closes over the shaft.
  strokeLine(context, skinColor, 5.4, [[neck[0] - 1, neck[1] + 7], [x + 22 - 14 * stroke, deck(x) - 15], hand])
}

function drawDrummer(context: Context): void {
  // The drum stands to the right of the foremost paddler, who sits at 154, and the drummer another
  // 40 further on.
  const x = 236
  const seat = deck(x)
  fillShape(context, shades(context, seat - 34, seat, ['#e8432c', '#a01a1a']), [
    [x - 16, seat - 34],
    [x + 12, seat - 34],
    [x + 16, seat - 16],
    [x + 11, seat + 2],
    [x - 15, seat + 2],
    [x - 20, seat - 16],
  ])
  context.fillStyle = '#fff1d2'
  context.beginPath()
  context.ellipse(x - 2, seat - 34, 15, 4.2, 0, 0, 2 * Math.PI)
  context.fill()
  // He looks back at his crew.
  const back = x + 40
  fillShape(context, '#fff7e6', [
    [back - 9, seat - 8],
    [back - 10, seat - 34],
    [back - 5, seat - 50],
    [back + 7, seat - 49],
    [back + 12, seat - 28],
    [back + 12, seat - 8],
  ])
  context.fillStyle = skinColor
  context.beginPath()
  context.ellipse(back, seat - 60, 7.8, 9, -0.1, 0, 2 * Math.PI)
  context.fill()
  context.fillStyle = hairColor
  context.beginPath()
  // Set to the right of the face, as he looks left; with the paddlers it is set to the left.
  context.ellipse(back + 1.6, seat - 63, 8.2, 7.4, -0.1, Math.PI * 1.02, Math.PI * 2.08)
  context.fill()
  // One arm is raised, the other is at the drum: its stick ends at 224, two units above the drum
  // skin.
  for (const [elbowX, elbowY, handX, handY] of [
    [-20, -58, -24, -74],
    [-18, -34, -32, -42],
  ] as const) {
    strokeLine(context, skinColor, 5, [
      [back - 4, seat - 44],
      [back + elbowX, seat + elbowY],
      [back + handX, seat + handY],
    ])
    strokeLine(context, '#7a4a22', 2.6, [
      [back + handX, seat + handY],
      [back + handX - 20, seat + handY + 6],
    ])
  }
}

/** The boat lies around 0 on the water line, which is 0 too; it is 640 long and looks to the right. */
export function drawBoat(context: Context, random: Random): void {
  // strokeLine relies on these for all lines of the boat.
  context.lineCap = 'round'
  context.lineJoin = 'round'
  // Flags at the stern.
  for (const [x, color] of [
    [-262, '#f2b23a'],
    [-244, '#d9291f'],
  ] as const) {
    strokeLine(context, '#7a4a22', 3, [
      [x, deck(x)],
      [x - 4, -150],
    ])
    fillShape(context, color, [
      [x - 4, -150],
      [x - 26, -146],
      [x - 46, -136],
      [x - 28, -130],
      [x - 4, -122],
    ])
  }
  // The order decides what hides what: the hull covers the lower ends of neck, bodies and drum,
  // and the paddles with the near arms lie over the hull.
  drawTail(context)
  drawHead(context)
  // The strokes differ just from 0.1 to 0.24, so the crew paddles nearly in time. The list is kept
  // because both passes over the crew need the same values.
  const crew = Array.from({ length: 9 }, (_, place) => ({ x: -222 + place * 47, stroke: 0.1 + 0.14 * random() }))
  for (const paddler of crew) drawPaddler(context, paddler)
  drawDrummer(context)
  drawHull(context)
  for (const paddler of crew) drawPaddle(context, paddler)
  // Light from the upper right over everything, and shade along the water.
  context.globalCompositeOperation = 'source-atop'
  // This mode paints where something is drawn already, so the large rectangles tint the boat and
  // leave the empty canvas clear. Other things drawn before on the same canvas would be tinted
  // too.
  const daylight = context.createLinearGradient(-200, 60, 120, -230)
  daylight.addColorStop(0, '#08312e77')
  daylight.addColorStop(0.45, '#08312e22')
  daylight.addColorStop(0.6, '#fff3c800')
  daylight.addColorStop(1, '#fff3c826')
  context.fillStyle = daylight
  context.fillRect(-420, -260, 940, 320)
  // The shade grows from nothing at -30 to its full strength at 14, where the blades are.
  const waterline = context.createLinearGradient(0, -30, 0, 14)
  waterline.addColorStop(0, '#06282600')
  waterline.addColorStop(1, '#062826aa')
  context.fillStyle = waterline
  context.fillRect(-420, -30, 940, 60)
  // Later drawing on this context would otherwise appear just on top of existing pixels.
  context.globalCompositeOperation = 'source-over'
}
