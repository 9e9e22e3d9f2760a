// Where the keys lead that go by the drawn lines. The text area itself has lines of its own, which nobody sees.

import { caretPlace, lineOf, offsetAt, type WrittenLine } from './lines.ts'

export interface CaretStep {
  /** The other fields are valid only while the caret stands here. */
  caret?: number
  /** The end of a line that goes on, not the start of the next one. */
  meansEnd?: boolean
  /** From line to line the caret keeps its distance from the side, also past shorter ones. */
  x?: number
}

export function caretAfterKey(
  key: string,
  lines: readonly WrittenLine[],
  caret: number,
  { meansEnd, x = caretPlace(lineOf(lines, caret, meansEnd), caret).x }: CaretStep,
): (Required<Pick<CaretStep, 'caret'>> & CaretStep) | undefined {
  const line = lineOf(lines, caret, meansEnd)
  if (key === 'Home') return { caret: line.start }
  if (key === 'End') return { caret: line.end, meansEnd: true }
  if (key !== 'ArrowUp' && key !== 'ArrowDown') return undefined
  const next = lines[lines.indexOf(line) + (key === 'ArrowUp' ? -1 : 1)]
  if (!next) return { caret: key === 'ArrowUp' ? lines[0]!.start : lines.at(-1)!.end, meansEnd: true }
  const offset = offsetAt(next, x)
  return { caret: offset, x, meansEnd: offset > next.start }
}
