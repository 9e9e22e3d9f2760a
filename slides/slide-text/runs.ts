// Runs are pieces of text with a look of their own. These work on every kind of run, and count in code units
// as the selection of a text field does.
import { characterEnds } from './characters.ts'

export interface Run {
  text: string
}

export const joinedText = (runs: readonly Run[]): string => runs.map(run => run.text).join('')

/** The pieces of the runs inside a range, as copies. */
export function runsInSelection<T extends Run>(
  runs: readonly T[],
  { start, end }: { start: number; end: number },
): T[] {
  const pieces: T[] = []
  let runStart = 0
  for (const run of runs) {
    const from = Math.max(0, start - runStart)
    const to = end - runStart
    if (from < run.text.length && to > from) pieces.push({ ...structuredClone(run), text: run.text.slice(from, to) })
    runStart += run.text.length
  }
  return pieces
}

/** Copies of the runs, cut at the range, with the change made to the pieces inside it. */
export function formatTextRange<T extends Run>(
  runs: readonly T[],
  start: number,
  end: number,
  change: (piece: T) => T | undefined,
): T[] {
  const result: T[] = []
  let runStart = 0
  for (const run of runs) {
    const { text } = run
    const from = Math.max(0, start - runStart)
    const to = Math.min(text.length, end - runStart)
    runStart += text.length
    if (from >= to) {
      result.push(structuredClone(run))
      continue
    }
    const piece = (pieceStart: number, pieceEnd?: number): T => ({
      ...structuredClone(run),
      text: text.slice(pieceStart, pieceEnd),
    })
    const changed = change(piece(from, to))
    for (const part of [piece(0, from), changed, piece(to)]) if (part?.text) result.push(part)
  }
  return result
}

/** Where a text can be cut between characters. */
const cuts = (text: string): number[] => [0, ...characterEnds(text)]

/** How much two texts have in common from their start, without cutting a character of either. */
function commonStart(one: string, other: string): number {
  let length = 0
  while (length < one.length && length < other.length && one[length] === other[length]) length += 1
  const cutsOfOne = new Set(cuts(one))
  return cuts(other).findLast(cut => cut <= length && cutsOfOne.has(cut))!
}

/** The same from their end, leaving alone what lies before `start`. */
function commonEnd(one: string, other: string, start: number): number {
  const most = Math.min(one.length, other.length) - start
  let length = 0
  while (length < most && one[one.length - 1 - length] === other[other.length - 1 - length]) length += 1
  const lengthsOfOne = new Set(cuts(one).map(cut => one.length - cut))
  return cuts(other)
    .map(cut => other.length - cut)
    .find(left => left <= length && lengthsOfOne.has(left))!
}

/** Runs that spell the new text: what stayed at its beginning and end keeps its look. */
export function replaceTextRuns<T extends Run>(runs: readonly T[], text: string): T[] {
  const old = joinedText(runs)
  if (old === text) return structuredClone(runs) as T[]
  const kept = commonStart(old, text)
  const left = commonEnd(old, text, kept)
  const beginning = runsInSelection(runs, { start: 0, end: kept })
  const end = runsInSelection(runs, { start: old.length - left, end: old.length })
  const inserted = text.slice(kept, text.length - left)
  if (!inserted) return [...beginning, ...end]
  const replaced = runsInSelection(runs, { start: kept, end: old.length - left })
  const look = beginning.at(-1) ?? replaced[0] ?? end[0]
  return [...beginning, { ...structuredClone(look), text: inserted } as T, ...end]
}

/** Neighbours that look the same as one run, since letters join, move closer and make words only inside a run. */
export function joinRuns<T extends Run>(runs: readonly T[]): T[] {
  const lookOf = ({ text: _, ...look }: T) => JSON.stringify(look)
  const joined: T[] = []
  for (const run of runs) {
    const last = joined.at(-1)
    if (last && lookOf(last) === lookOf(run)) last.text += run.text
    else joined.push({ ...run })
  }
  return joined
}
