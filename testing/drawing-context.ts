// A canvas context that writes down what is drawn, for tests of drawings without a browser. Every character is
// half as wide as the text is high.

interface DrawnStep {
  method: string
  args: unknown[]
  fill: unknown
  stroke: unknown
  align: unknown
  lineWidth: unknown
}

interface DrawnText {
  text: string
  x: number
  y: number
  /**
   * The optional fourth argument of `fillText`, the greatest width; undefined when the drawing
   * gave none.
   */
  room: number
  align: unknown
  color: unknown
}

export interface RecordingContext {
  context: CanvasRenderingContext2D
  steps: DrawnStep[]
  /** The filled rectangles of a colour: x, y, width and height. */
  boxes(color: string): number[][]
  texts(): DrawnText[]
}

/**
 * Two decimals keep floating-point noise out of comparisons: 0.1 + 0.2 becomes 0.3. Other values
 * pass unchanged.
 */
const round = (value: unknown) => (typeof value === 'number' ? Math.round(value * 100) / 100 : value)

export function createDrawingContext(): RecordingContext {
  const steps: DrawnStep[] = []
  const saved: Record<string, unknown>[] = []
  // The font has a size from the start, so text can be measured before the drawing sets one.
  let state: Record<string, unknown> = { globalAlpha: 1, font: '10px x' }
  // Takes the first pixel size in the font: 4 characters at `20px` are 4 * 20 / 2 = 40 wide. A
  // font without a size in `px` throws.
  const measure = (text: string) => ({ width: (text.length * Number(/([\d.]+)px/.exec(`${state.font}`)![1])) / 2 })
  const context = new Proxy({} as CanvasRenderingContext2D, {
    set(_, name, value) {
      // Replaces the state and never changes it in place, since `save` keeps a reference to the
      // old one.
      state = { ...state, [name]: value }
      return true
    },
    get(_, name: string) {
      // What was set is read back; any other name but `measureText` becomes a method that is
      // recorded. Measuring leaves no step.
      if (name in state) return state[name]
      if (name === 'measureText') return measure
      return (...args: unknown[]) => {
        if (name === 'save') saved.push(state)
        else if (name === 'restore') state = saved.pop()!
        // Read after `restore` has taken effect, so that step already shows the styles that are
        // back in force. Each `restore` needs a `save` before it, or there is no state to read
        // here.
        const { fillStyle: fill, strokeStyle: stroke, textAlign: align, lineWidth } = state
        steps.push({ method: name, args: args.map(round), fill, stroke, align, lineWidth })
      }
    },
  })
  return {
    context,
    steps,
    // Colours are compared as they were written: `#fff` doesn't find boxes filled with `white`.
    boxes: color =>
      steps.filter(({ method, fill }) => method === 'fillRect' && fill === color).map(({ args }) => args as number[]),
    texts: () =>
      steps
        .filter(({ method }) => method === 'fillText')
        .map(({ args, align, fill }) => {
          const [text, x, y, room] = args as [string, number, number, number]
          return { text, x, y, room, align, color: fill }
        }),
  }
}
