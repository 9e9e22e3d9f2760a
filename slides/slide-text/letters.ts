// Draws letters in the font and colour that are set, with their outline below them.
import type { TextStyle } from '../types.ts'

type LetterContext = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D

/** Letters wider than `room` are made narrower. */
export function drawLetters(
  ctx: LetterContext,
  text: string,
  x: number,
  y: number,
  { textOutline }: Pick<TextStyle, 'textOutline'>,
  room?: number,
): void {
  if (textOutline && textOutline.width > 0) {
    ctx.strokeStyle = textOutline.color
    ctx.lineWidth = textOutline.width
    ctx.lineJoin = 'round'
    ctx.strokeText(text, x, y, room)
  }
  ctx.fillText(text, x, y, room)
}
