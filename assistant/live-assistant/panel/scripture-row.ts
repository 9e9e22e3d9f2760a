// The row of a passage that the lookup has found, with the words that were looked for.

import type { Cue } from '../../../common/flow-records.ts'
import { t } from '../../../common/i18n.ts'
import { button, element } from '../../../common/ui-actions.ts'
import { state } from '../state.ts'
import { excerpt } from './excerpt.ts'
import { pickItem } from './preview.ts'
import { titleLine } from './row-parts.ts'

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
