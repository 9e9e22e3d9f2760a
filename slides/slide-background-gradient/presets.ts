// The shadings that an operator can pick for a background picture.
import type { BackgroundGradient, GradientDirection } from '../background-types.ts'

export interface GradientPreset {
  id: string
  label: string
  category?: 'shade' | 'color'
  /** Absent for the picture as it is. */
  value?: BackgroundGradient
}

type Stops = [position: number, color: string, opacity: number][]

const black = '#000000'

const gradient = (direction: GradientDirection, stops: Stops): BackgroundGradient => ({
  direction,
  stops: stops.map(([position, color, opacity]) => ({ position, color, opacity })),
})

const shade = (id: string, label: string, direction: GradientDirection, stops: [position: number, opacity: number][]) =>
  ({
    id,
    label,
    category: 'shade',
    value: gradient(
      direction,
      stops.map(([position, opacity]) => [position, black, opacity]),
    ),
  }) satisfies GradientPreset

const tint = (id: string, label: string, direction: GradientDirection, stops: Stops) =>
  ({ id, label, category: 'color', value: gradient(direction, stops) }) satisfies GradientPreset

const darkBottom = shade('dark-bottom', '底部压暗', 'down', [
  [0, 0],
  [100, 82],
])

export const gradientPresets: readonly GradientPreset[] = [
  { id: 'default', label: '默认背景' },
  darkBottom,
  shade('dark-left', '左侧压暗', 'left', [
    [0, 0],
    [100, 85],
  ]),
  shade('dark-right', '右侧压暗', 'right', [
    [32, 0],
    [100, 85],
  ]),
  shade('dark-sides', '左右压暗', 'right', [
    [0, 82],
    [32, 0],
    [68, 0],
    [100, 82],
  ]),
  shade('dark-ends', '上下压暗', 'down', [
    [0, 78],
    [28, 0],
    [72, 0],
    [100, 82],
  ]),
  shade('dark-corners', '四角压暗', 'radial', [
    [0, 0],
    [50, 0],
    [100, 82],
  ]),
  tint('navy', '深蓝过渡', 'down', [
    [0, '#1e3a8a', 18],
    [100, '#0f172a', 82],
  ]),
  tint('amber', '暖金过渡', 'down', [
    [0, '#fbbf24', 12],
    [100, '#78350f', 72],
  ]),
  tint('white', '柔白过渡', 'down', [
    [0, '#ffffff', 0],
    [100, '#ffffff', 82],
  ]),
  tint('twilight', '蓝紫暮色', 'downRight', [
    [0, '#0f2547', 70],
    [48, '#54418a', 24],
    [100, '#2b163e', 74],
  ]),
  tint('teal', '青绿留白', 'right', [
    [0, '#0d3c3b', 72],
    [43, '#168274', 18],
    [75, '#168274', 0],
  ]),
]

/** What editing starts from on a page without shading. */
export const initialGradient: BackgroundGradient = darkBottom.value
