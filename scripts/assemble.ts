// Pages and style sheets are written in parts, one for each area.
import { readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'

/** Puts the parts in place that a page or a style sheet names, each path relative to its file. */
export function assemble(file: string): string {
  const text = readFileSync(file, 'utf8')
  return text.replace(/<!-- include (\S+) -->|@import "([^"]+)";/g, (_, page?: string, style?: string) =>
    assemble(join(dirname(file), page ?? style ?? '')),
  )
}
