// Compares records as the storage would keep them.

type Fields = Record<string, unknown>

/** Equal as JSON text, and quick enough to ask with every answer of a screen. */
export function sameJson(first: unknown, second: unknown): boolean {
  if (first === second) return true
  if (typeof first !== 'object' || typeof second !== 'object' || !first || !second) return false
  if (Array.isArray(first) !== Array.isArray(second)) return false
  const names = new Set([...Object.keys(first), ...Object.keys(second)])
  for (const name of names) {
    if (!sameJson((first as Fields)[name], (second as Fields)[name])) return false
  }
  return true
}
