// The steps of one opening: what undo and redo go through.

import type { EditorDraft, Signature } from '../types.ts'

const historyLimit = 60

export interface Checkpoint {
  signature: Signature
  draft: EditorDraft
  /** Recorded while an input method was putting a word together: the next state takes its place. */
  isHalfWord: boolean
}

export function sameSignature(one: Signature | undefined, other: Signature | undefined): boolean {
  if (!one || !other || one.document !== other.document || one.pages.length !== other.pages.length) return false
  return one.pages.every((page, position) => {
    const twin = other.pages[position]
    return page === twin || page.text === twin?.text
  })
}

export interface History {
  clear(): void
  current(): Checkpoint | undefined
  /** Drops what could be done again. */
  add(checkpoint: Checkpoint): void
  /** The step that far away, if there is one. */
  at(delta: 1 | -1): Checkpoint | undefined
  move(delta: 1 | -1): void
}

export function createHistory(): History {
  let checkpoints: Checkpoint[] = []
  let position = -1
  return {
    clear() {
      checkpoints = []
      position = -1
    },
    current: () => checkpoints[position],
    add(checkpoint) {
      const kept = checkpoints[position]?.isHalfWord ? position : position + 1
      checkpoints = [...checkpoints.slice(0, kept), checkpoint].slice(-historyLimit)
      position = checkpoints.length - 1
    },
    at: delta => checkpoints[position + delta],
    move(delta) {
      position += delta
    },
  }
}
