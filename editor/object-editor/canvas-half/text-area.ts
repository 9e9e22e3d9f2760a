// The text area that lies over a text while it is edited on the canvas: its look, its menu and its end.

import { element, luminance } from '../../../common/ui-actions.ts'
import { slidePageSize } from '../../../slides/slide-geometry.ts'
import type { TextRegion } from '../../../slides/slide-objects.ts'
import { defaultTextStyle } from '../../../slides/slide-text.ts'
import type { ScreenPoint } from '../../types.ts'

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

type LetterLook = Pick<TextRegion, 'font' | 'weight' | 'color' | 'align' | 'lineHeight'>

/** Looks like the text on the page, on a background on which it can be read. */
export function canvasTextArea(label: string, text: string, look: LetterLook): HTMLTextAreaElement {
  const input = element('textarea', 'slide-canvas-text-editor')
  input.ariaLabel = label
  input.spellcheck = false
  // Pages are drawn without a language, and where their font is missing another one would stand in for it here.
  input.lang = ''
  input.value = text
  const { font, weight, color, align, lineHeight } = look
  Object.assign(input.style, {
    fontFamily: font,
    fontWeight: weight,
    color,
    backgroundColor: canvasEditorBackground(color),
    textAlign: align,
    lineHeight: String(lineHeight || defaultTextStyle.lineHeight),
  })
  return input
}

const smallestFontPx = 12

/** Pixels of the screen for a unit of the page. */
export const shownScale = (canvas: HTMLElement): number => canvas.getBoundingClientRect().width / slidePageSize().width

/** As large as the canvas shows them, unless nobody could read what they write. */
export function sizeLetters(input: HTMLTextAreaElement, canvas: HTMLElement, size: number): void {
  input.style.fontSize = `${Math.max(smallestFontPx, size * shownScale(canvas))}px`
}

/** Fits the letters to the canvas, now and whenever it shows in another size. The answer ends that. */
export function followCanvasSize(canvas: HTMLElement, fitLetters: () => void): () => void {
  fitLetters()
  const observer = new ResizeObserver(fitLetters)
  observer.observe(canvas)
  return () => observer.disconnect()
}

/** Ends the writing when the field is left and with its keys; Escape takes back first what was written. */
export function bindWritingEnd(
  input: HTMLTextAreaElement,
  canvas: HTMLElement,
  { end, takeBack }: { end(): void; takeBack(): void },
): void {
  input.addEventListener('blur', () => {
    // Somebody who looks into another program comes back to go on writing.
    if (document.activeElement !== input) end()
  })
  input.addEventListener('keydown', event => {
    if (event.defaultPrevented || event.isComposing) return
    const isCancelled = event.key === 'Escape'
    if (!isCancelled && !(event.key === 'Enter' && (event.ctrlKey || event.metaKey))) return
    event.preventDefault()
    event.stopPropagation()
    if (isCancelled) takeBack()
    canvas.focus({ preventScroll: true })
    end()
  })
}

/** Opens a menu on a right click or Shift+F10, and keeps the selected words meanwhile. */
export function bindCanvasTextMenu(input: HTMLTextAreaElement, open: (point: ScreenPoint) => void): void {
  const keepSelection = (event: MouseEvent) => {
    if (event.button === 2) event.preventDefault()
  }
  input.addEventListener('pointerdown', keepSelection)
  input.addEventListener('mousedown', keepSelection)
  input.addEventListener('contextmenu', event => {
    event.preventDefault()
    event.stopPropagation()
    open(event)
  })
  input.addEventListener('keydown', event => {
    if (event.key !== 'F10' || !event.shiftKey || event.defaultPrevented) return
    event.preventDefault()
    event.stopPropagation()
    const { left, bottom } = input.getBoundingClientRect()
    open({ clientX: left, clientY: bottom })
  })
}
