// The row of a passage that the lookup has found, with the words that were looked for.

import type { Cue } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { button, element } from '../../common/ui-actions.ts'
import { normalizeText } from '../../scripture/scripture.ts'
import { state } from '../state.ts'
import { pickItem } from './preview.ts'
import { titleLine } from './row-parts.ts'

/** Shown before the first word that was found. */
const leadLength = 12

interface Piece {
  text: string
  isFound: boolean
}

interface Slice {
  start: number
  end: number
}

/** For each character of the search key, the character of the text that it comes from. */
function keySources(text: string): Slice[] {
  let start = 0
  return [...text].flatMap(character => {
    const source = { start, end: start + character.length }
    start = source.end
    return Array.from({ length: normalizeText(character).length }, () => source)
  })
}

/** The verse from shortly before the first of the terms, which are written as search keys. */
function excerpt(text: string, terms: readonly string[] = []): Piece[] {
  const key = normalizeText(text)
  const sources = keySources(text)
  const found = terms
    .flatMap(term => {
      const index = term ? key.indexOf(term) : -1
      const [first, last] = [sources[index], sources[index + term.length - 1]]
      return first && last ? { start: first.start, end: last.end } : []
    })
    .sort((one, other) => one.start - other.start || other.end - one.end)

  let position = Math.max(0, (found[0]?.start ?? 0) - leadLength)
  const pieces: Piece[] = [{ text: position ? '…' : '', isFound: false }]
  for (const { start, end } of found) {
    if (start < position) continue
    pieces.push({ text: text.slice(position, start), isFound: false }, { text: text.slice(start, end), isFound: true })
    position = end
  }
  pieces.push({ text: text.slice(position), isFound: false })
  return pieces.filter(piece => piece.text)
}

function excerptLine(cue: Cue): HTMLElement[] {
  const verse = cue.kind === 'scripture' ? cue.state.groups?.[0]?.[0] : undefined
  if (cue.kind !== 'scripture' || !verse) return []
  const line = element('small')
  line.lang = verse.language
  const pieces = excerpt(verse.text, cue.highlights)
  line.append(...pieces.map(({ text, isFound }) => (isFound ? element('mark', '', text) : text)))
  return [line]
}

export function scriptureRow(result: Cue, index: number): HTMLElement {
  const { id, title } = result
  const isSelected = state.selected === id
  const select = button('', () => pickItem(result), 'cue-select')
  select.ariaLabel = t('预览 {0}', [title])
  select.ariaPressed = String(isSelected)
  // One stop for the Tab key; the arrow keys lead on.
  select.tabIndex = isSelected || (state.selected === undefined && index === 0) ? 0 : -1
  const words = element('span', 'row-text')
  words.append(titleLine(title), ...excerptLine(result))
  select.append(words)

  const row = element('li', 'cue-row row')
  row.dataset.itemId = id
  if (isSelected) row.dataset.state = 'chosen'
  row.append(select)
  return row
}
