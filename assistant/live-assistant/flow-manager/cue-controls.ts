// What the list of a saved flow is made of: its rows, and the filter above them.

import { type Cue, kinds } from '../../../common/flow-records.ts'
import { t } from '../../../common/i18n.ts'
import { button, element, renderIcon } from '../../../common/ui-actions.ts'
import { documentPage } from '../list/cues.ts'
import { joined, titleLine } from '../panel/row-parts.ts'

const kindLabel = ({ kind }: Pick<Cue, 'kind'>): string => t(kinds[kind] ?? kind)

function positionMark(): HTMLElement {
  const mark = element('span', 'flow-cue-position')
  const icon = element('span')
  renderIcon(icon, 'locate')
  mark.append(icon, t('播放位置'))
  return mark
}

export interface CueRowOptions {
  /** In the list, counted from 0. */
  index: number
  inSection: boolean
  /** The list has been played up to here. */
  isPosition: boolean
  choose(): void
}

export function cueRow(cue: Cue, { index, inSection, isPosition, choose }: CueRowOptions): HTMLElement {
  const kind = inSection && documentPage(cue) ? '' : kindLabel(cue)
  const row = button('', choose, 'flow-cue row')
  row.dataset.cueId = cue.id
  row.ariaPressed = 'false'
  row.tabIndex = -1
  row.ariaLabel = joined(t('第 {0} 项', [index + 1]), cue.title, kind, isPosition ? t('播放位置') : '')
  const number = element('span', 'row-number', String(index + 1).padStart(2, '0'))
  row.append(number, titleLine(cue.title))
  if (kind) row.append(element('small', 'flow-cue-kind', kind))
  if (isPosition) row.append(positionMark())
  const item = element('li')
  item.append(row)
  return item
}

/** Nothing for a flow of one kind. */
export function kindFilter(cues: readonly Cue[]): HTMLSelectElement | undefined {
  const present = [...new Map(cues.map(cue => [cue.kind, kindLabel(cue)]))]
  if (present.length < 2) return undefined
  const filter = element('select')
  filter.id = 'flow-manager-cue-kind'
  filter.ariaLabel = t('筛选项目类型')
  filter.dataset.compactSelect = ''
  filter.append(new Option(t('全部类型'), ''), ...present.map(([kind, label]) => new Option(label, kind)))
  return filter
}
