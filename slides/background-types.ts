// The gradients and patterns that pages and objects store.

export type GradientDirection =
  'down' | 'up' | 'right' | 'left' | 'downRight' | 'downLeft' | 'upRight' | 'upLeft' | 'radial'

/** Position and opacity in whole percent. */
export interface GradientStop {
  position: number
  color: string
  opacity: number
}

/** The shading that an operator lays over a background picture. */
export interface BackgroundGradient {
  direction: GradientDirection
  stops: GradientStop[]
  /** Radial only, in percent of the box. */
  center?: { x: number; y: number }
}

export interface ImportedGradient {
  /** Degrees; 0 runs left to right, 90 top to bottom. Ignored when `radial` is there. */
  angle?: number
  radial?: [x: number, y: number]
  /** Colours with eight digits, opacity last. */
  stops: { offset: number; color: string }[]
}

export interface ImportedPattern {
  preset: string
  foreground: string
  background: string
}
