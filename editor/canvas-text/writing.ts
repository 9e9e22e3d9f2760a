// Whether a text is written on the canvas. Whoever begins something else ends that first.

let writing: AbortController | undefined

/** Answers what tells the text that it has to end. Only one is written at a time. */
export function beginWriting(): AbortSignal {
  finishCanvasText()
  writing = new AbortController()
  return writing.signal
}

export function finishCanvasText(): void {
  const ended = writing
  writing = undefined
  ended?.abort()
}

export const isWritingOnCanvas = (): boolean => writing !== undefined
