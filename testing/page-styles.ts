// The real style sheets, for tests that depend on how a part is drawn.
import { resolve } from 'node:path'
import { assemble } from '../scripts/assemble.ts'

const pages = resolve(import.meta.dirname, '../pages')

export const pageStyles = ['appearance.css', 'styles.css', 'rooms.css']
  .map(name => assemble(resolve(pages, name)))
  .join('')
