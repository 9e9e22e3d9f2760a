/** The first units of a text, without half a character at the cut. */
export function cutText(text: string, units: number): string {
  return text.length > units ? text.slice(0, units).replace(/[\ud800-\udbff]$/, '') : text
}
