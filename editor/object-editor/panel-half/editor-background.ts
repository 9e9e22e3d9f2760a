// A background on which text of a colour can be read.

import { luminance } from '../../../common/ui-actions.ts'
import { defaultTextStyle } from '../../../slides/slide-text.ts'

const backgrounds = { dark: '#171b28', light: '#f8f9fc' }

const contrast = (one: number, other: number) => (Math.max(one, other) + 0.05) / (Math.min(one, other) + 0.05)

/** Any colour that a page can hold, without its transparency. */
function hexColor(color: string | undefined): string {
  const context = document.createElement('canvas').getContext('2d')!
  context.fillStyle = defaultTextStyle.color
  // What is no colour changes nothing.
  if (color) context.fillStyle = color
  const { fillStyle } = context
  if (typeof fillStyle !== 'string' || fillStyle.startsWith('#')) return String(fillStyle)
  const channels = fillStyle.match(/[\d.]+/g)?.slice(0, 3) ?? []
  return `#${channels.map(channel => Math.round(Number(channel)).toString(16).padStart(2, '0')).join('')}`
}

/** Dark or light, so that text of this colour can be read on it. */
export function canvasEditorBackground(color?: string): string {
  const text = luminance(hexColor(color))
  const { dark, light } = backgrounds
  return contrast(text, luminance(dark)) >= contrast(text, luminance(light)) ? dark : light
}
