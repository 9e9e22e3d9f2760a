// Puts the letters of a text area where the canvas draws them. Both centre a line, but each in its own way: the canvas by
// the letters, a text area by all that their font may need.

import { element } from '../../common/ui-actions.ts'

/** From the middle of a line down to the foot of its letters. */
function footInTextArea(input: HTMLTextAreaElement, font: string): number {
  const line = element('div', undefined, input.value || ' ')
  line.lang = input.lang
  const foot = element('span')
  Object.assign(line.style, { position: 'absolute', visibility: 'hidden', whiteSpace: 'nowrap', font })
  foot.style.display = 'inline-block'
  line.prepend(foot)
  input.after(line)
  const { top, height } = line.getBoundingClientRect()
  const { bottom } = foot.getBoundingClientRect()
  line.remove()
  return bottom - top - height / 2
}

function footOnCanvas(font: string): number {
  const context = document.createElement('canvas').getContext('2d')!
  context.font = font
  const ascent = (baseline: CanvasTextBaseline) => {
    context.textBaseline = baseline
    return context.measureText(' ').fontBoundingBoxAscent
  }
  return ascent('alphabetic') - ascent('middle')
}

/** The area reaches higher instead, so that it still covers what is drawn beneath it. */
export function alignLetters(input: HTMLTextAreaElement): void {
  const { font } = getComputedStyle(input)
  const lower = footInTextArea(input, font) - footOnCanvas(font)
  input.style.marginTop = `${-lower}px`
  input.style.height = `calc(${input.style.height} + ${lower}px)`
}
