// The moment at which a text that counts seconds reads otherwise.

/** A timer may fire a moment early: the second has not changed then, and is waited for again. */
const shortestPauseMs = 16

/** Calls once, when the next second of the time that is left begins; never when there is none. Answers its end. */
export function atNextSecond(leftMs: number, changed: () => void): () => void {
  if (!leftMs) return () => {}
  const timer = setTimeout(changed, Math.max(shortestPauseMs, leftMs % 1000 || 1000))
  return () => clearTimeout(timer)
}
