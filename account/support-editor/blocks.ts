// The text of a support message: as blocks, as they are stored and sent, and as elements of the page.
import type { SupportBlock, SupportRun } from '../../common/account-records.ts'
import { element } from '../../common/ui-actions.ts'

export function supportHasContent(blocks: readonly SupportBlock[]): boolean {
  return blocks.some(block => block.type === 'image' || block.runs.some(({ text }) => text.trim()))
}

function markedText({ text, bold, italic }: SupportRun): Node {
  let node: Node = new Text(text)
  for (const mark of [italic && 'i', bold && 'b'] as const) {
    if (!mark) continue
    const marked = element(mark)
    marked.append(node)
    node = marked
  }
  return node
}

/** Its place shows line feeds (`white-space: pre-wrap`). */
export function supportParagraph(runs: readonly SupportRun[]): HTMLParagraphElement {
  const paragraph = element('p')
  paragraph.append(...(runs.length ? runs.map(markedText) : [element('br')]))
  return paragraph
}

/** The browser writes some marks as a style when it splits the marked text. */
const isMarked = (style: string, byElement: boolean): boolean => (style ? style !== 'normal' : byElement)

/** What stands in the editor's field. A picture's element carries the id of its file. */
export function readBlocks(field: HTMLElement): SupportBlock[] {
  const blocks: SupportBlock[] = []
  let runs: SupportRun[] = []

  function closeParagraph(): void {
    if (runs.length) blocks.push({ type: 'paragraph', runs })
    runs = []
  }

  function readElement(node: HTMLElement, bold: boolean, italic: boolean): void {
    if (node.dataset.file) {
      closeParagraph()
      blocks.push({ type: 'image', attachment: node.dataset.file })
      return
    }
    const isParagraph = node.matches('p, div')
    if (isParagraph) closeParagraph()
    const { fontWeight, fontStyle } = node.style
    readContent(
      node,
      isMarked(fontWeight, bold || node.matches('b, strong')),
      isMarked(fontStyle, italic || node.matches('i, em')),
    )
    if (isParagraph) closeParagraph()
  }

  function readContent(parent: Node, bold: boolean, italic: boolean): void {
    for (const node of parent.childNodes) {
      if (node instanceof HTMLBRElement) runs.push({ text: '\n', bold, italic })
      else if (node instanceof HTMLElement) readElement(node, bold, italic)
      // The browser writes a line break within a paragraph into the text.
      else for (const text of node.nodeValue?.match(/\n|[^\n]+/g) ?? []) runs.push({ text, bold, italic })
    }
  }

  readContent(field, false, false)
  closeParagraph()
  return blocks
}
