// The selection inside an editable element, counted in characters of its text as the page's runs do.

import { readBodyRuns } from './body-runs.ts'

export interface Offsets {
  start: number
  end: number
}

function lengthUpTo(root: HTMLElement, node: Node, offset: number): number {
  const range = document.createRange()
  range.selectNodeContents(root)
  range.setEnd(node, offset)
  return readBodyRuns(range.cloneContents()).reduce((length, { text }) => length + text.length, 0)
}

export function readSelection(root: HTMLElement): Offsets | undefined {
  const selection = getSelection()
  const range = selection?.rangeCount ? selection.getRangeAt(0) : undefined
  if (!range || !root.contains(range.startContainer) || !root.contains(range.endContainer)) return undefined
  const start = lengthUpTo(root, range.startContainer, range.startOffset)
  return { start, end: range.collapsed ? start : lengthUpTo(root, range.endContainer, range.endOffset) }
}

function placeIn(root: HTMLElement, offset: number): [node: Node, offset: number] | undefined {
  const texts = document.createTreeWalker(root, NodeFilter.SHOW_TEXT)
  let start = 0
  for (let node = texts.nextNode(); node instanceof Text; node = texts.nextNode()) {
    if (start + node.length >= offset) return [node, offset - start]
    start += node.length
  }
  return undefined
}

/** Focuses the element. Answers what is selected now: a place that isn't there gives way to the end of the text. */
export function writeSelection(root: HTMLElement, { start, end }: Offsets): Offsets | undefined {
  root.focus({ preventScroll: true })
  const from = placeIn(root, start)
  const to = placeIn(root, end)
  const selection = getSelection()
  if (from && to) selection?.setBaseAndExtent(...from, ...to)
  else {
    selection?.selectAllChildren(root)
    selection?.collapseToEnd()
  }
  return readSelection(root)
}
