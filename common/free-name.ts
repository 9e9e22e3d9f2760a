/** The name itself, or where others have it the first free one with a number. The pattern has places for both. */
export function freeName(name: string, taken: readonly string[], pattern: string, first = 2): string {
  let free = name
  for (let number = first; taken.includes(free); number++) {
    free = pattern.replace('{1}', String(number)).replace('{0}', () => name)
  }
  return free
}
