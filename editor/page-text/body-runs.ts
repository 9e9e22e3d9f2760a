// Between the runs of a page's body and the spans in its field.

import { slideFontFamily } from '../../common/slide-fonts.ts'
import { element, isHexColor, luminance } from '../../common/ui-actions.ts'
import { cleanRun } from '../../slides/slide-text.ts'
import type { PageTextRun } from '../../slides/types.ts'

type RunStyle = Omit<PageTextRun, 'text'>

/** With a contrast of 4.5 to 1 against the field, light and dark. */
const darkestOnDark = 0.248
const lightestOnLight = 0.183

/** With six digits, which is all that a colour field takes. */
export const fullColor = (color: string): string =>
  (/^#[\da-f]{3}$/i.test(color) ? color.replace(/[\da-f]/gi, '$&$&') : color).toLowerCase()

/** The colour of slide text in the interface: its own where it can be read, else that of all text. */
export function editorColor(color: string): string {
  const hex = fullColor(color)
  if (!isHexColor(hex)) return 'var(--ink)'
  const light = luminance(hex)
  const shown = (isLegible: boolean) => (isLegible ? hex : 'var(--ink)')
  return `light-dark(${shown(light <= lightestOnLight)}, ${shown(light >= darkestOnDark)})`
}

function runSpan(value: PageTextRun): HTMLElement {
  const { text, bold, italic, underline, color, highlight, font } = cleanRun(value)
  const span = element('span', undefined, text)
  const { style, dataset } = span
  if (bold !== undefined) style.fontWeight = bold ? '700' : '400'
  if (italic !== undefined) style.fontStyle = italic ? 'italic' : 'normal'
  if (underline !== undefined) style.textDecoration = underline ? 'underline' : 'none'
  if (color) {
    dataset.color = color
    style.color = editorColor(color)
  }
  if (highlight) {
    dataset.highlight = highlight
    if (highlight !== 'none') style.backgroundColor = highlight
  }
  if (font) {
    dataset.font = font
    style.fontFamily = slideFontFamily(font)
  }
  return span
}

export function bodyFragment(runs: readonly PageTextRun[]): DocumentFragment {
  const fragment = document.createDocumentFragment()
  fragment.append(...runs.map(runSpan))
  return fragment
}

const isBold = new Map([
  ['700', true],
  ['bold', true],
  ['400', false],
  ['normal', false],
])
const isItalic = new Map([
  ['italic', true],
  ['normal', false],
])
const isUnderlined = new Map([
  ['underline', true],
  ['none', false],
])

/** The colours are read from where they are kept: what is shown may be another one. */
function styleOf(node: HTMLElement, inherited: RunStyle): RunStyle {
  const { style, dataset } = node
  const bold = isBold.get(style.fontWeight) ?? (node.matches('b, strong') || undefined)
  const italic = isItalic.get(style.fontStyle) ?? (node.matches('i, em') || undefined)
  const underline = isUnderlined.get(style.textDecorationLine) ?? (node.matches('u') || undefined)
  const { color, highlight, font } = dataset
  return {
    ...inherited,
    ...(bold !== undefined && { bold }),
    ...(italic !== undefined && { italic }),
    ...(underline !== undefined && { underline }),
    ...(isHexColor(color) && { color }),
    ...((highlight === 'none' || isHexColor(highlight)) && { highlight }),
    ...(font !== undefined && { font }),
  }
}

export function readBodyRuns(root: Node, initial: RunStyle = {}): PageTextRun[] {
  const runs: PageTextRun[] = []
  let lastBreak: PageTextRun | undefined

  function read(node: Node, style: RunStyle): void {
    if (node instanceof Text) {
      if (node.data) runs.push(cleanRun({ ...style, text: node.data }))
      return
    }
    if (!(node instanceof HTMLElement || node instanceof DocumentFragment)) return
    if (node instanceof HTMLBRElement) {
      lastBreak = { text: '\n' }
      runs.push(lastBreak)
      return
    }
    // The root itself shows the look of the whole body.
    let own = style
    if (node instanceof HTMLElement && node !== root) {
      if (node.matches('script, style, iframe')) return
      if (node.matches('p, div, li') && runs.length && !runs.at(-1)!.text.endsWith('\n')) runs.push({ text: '\n' })
      own = styleOf(node, style)
    }
    for (const child of node.childNodes) read(child, own)
  }

  read(root, initial)
  // The browser needs one to show that a line follows, and leaves one behind where all text is gone.
  if (lastBreak && runs.at(-1) === lastBreak) runs.pop()
  return runs
}
