// Puts the operator's colours and font on the frame of a text scene.

import type { TextAppearance } from '../common/frames/text-appearance.ts'
import { projectionFont } from '../common/projection-text-style.ts'

export function applyTextAppearance(frame: HTMLElement, appearance: TextAppearance): void {
  const { background, color, titleColor, sectionColor, font } = appearance
  frame.dataset.textAppearance = ''
  // Without a background, neither the marker nor the variable is set here, while the title, body
  // and section colours are written on every call.
  if (background) {
    frame.dataset.textBackground = ''
    frame.style.setProperty('--projection-text-bg', background)
  }
  frame.style.setProperty('--projection-text-title', titleColor)
  frame.style.setProperty('--projection-text-body', color)
  // Sections share the title's colour only when theirs is null or undefined.
  frame.style.setProperty('--projection-text-section', sectionColor ?? titleColor)
  frame.style.fontFamily = projectionFont(font)
}
