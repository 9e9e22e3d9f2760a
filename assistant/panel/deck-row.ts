// The row of a section: it stands for the cues that belong together, and holds their rows while it is open.

import type { Cue } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { button, element, renderIcon } from '../../common/ui-actions.ts'
import { guarded } from '../busy.ts'
import { deckExpanded, setDeckExpanded } from '../list/choice.ts'
import { documentPage } from '../list/cues.ts'
import { type FlowSection, flowSections } from '../list/play-order.ts'
import { reorderFlowSection } from '../list/reordering.ts'
import { findRow, focusRow } from '../row-focus.ts'
import { type Direction, state } from '../state.ts'
import { mountFlowDrag, mountFlowDrop } from './dragging.ts'
import { describeBy, joined, restsWhileBusy, rowAction, titleLine } from './row-parts.ts'

export interface SectionRowOptions {
  /** The list that holds the section. */
  queue: readonly Cue[]
  /** The cue at the position of the list. */
  position?: string
  /**
   * The cue that comes next; a closed section names it when it doesn't hold the position itself.
   */
  nextId?: string
  /** The sections before and after it. With them it can be moved. */
  neighbors?: [FlowSection | undefined, FlowSection | undefined]
  /**
   * Leaves out the icons for the document and for the badge.
   */
  inWorkbench: boolean
}

function iconBefore(name: string): HTMLElement {
  const icon = element('span', 'deck-icon')
  renderIcon(icon, name)
  return icon
}

/** What a closed section holds of the service's course. */
function badgeText({ start, end }: FlowSection, { queue, position, nextId }: SectionRowOptions): string | undefined {
  // The end is inclusive: a section from 3 to 5 is cut with slice(3, 6) and gives three cues.
  const cues = queue.slice(start, end + 1)
  const find = (id: string | undefined) => (id === undefined ? undefined : cues.find(cue => cue.id === id))
  const place = (cue: Cue) => (documentPage(cue) ? t('第 {0} 页', [cue.state.page]) : cue.title)
  const [current, next] = [find(position), find(nextId)]
  // The position wins over the next cue when the section holds both. With neither the result is
  // undefined, and the row gets no badge.
  if (current) return joined(t('播放位置'), place(current))
  return next && joined(t('下一项'), place(next))
}

/** Past the section beside it, as the list is now. */
async function moveSection(id: string, direction: Direction): Promise<void> {
  // The sections are worked out again at the click, because the list may have changed since the
  // row was drawn. A section that is gone is not moved.
  const sections = flowSections(state.items, state.owner.deckId)
  const index = sections.findIndex(section => section.id === id)
  const section = sections[index]
  if (section) await reorderFlowSection(section, sections[index + direction], direction > 0)
}

function mountDeckReordering(
  line: HTMLElement,
  { id, title }: FlowSection,
  [previous, next]: NonNullable<SectionRowOptions['neighbors']>,
): void {
  const mover = (label: string, icon: string, direction: Direction, neighbor: FlowSection | undefined) => {
    const control = rowAction(label, icon, joined(label, title), () => guarded(() => moveSection(id, direction)))
    // Only a button that has a neighbor is tied to the busy state. At either end of the list it is
    // disabled outright.
    if (neighbor) return restsWhileBusy(control)
    control.disabled = true
    return control
  }
  // A lone section gets no buttons, but it can still be dragged and be a target for drops.
  if (previous || next) {
    const actions = element('span', 'row-actions')
    actions.append(mover(t('上移整份文档'), 'moveUp', -1, previous), mover(t('下移整份文档'), 'moveDown', 1, next))
    line.append(actions)
  }
  mountFlowDrag(line, { id, deck: true })
  mountFlowDrop(line, sections => sections.find(section => section.id === id))
}

/** `rerender` draws the list anew. */
export function deckRow(
  section: FlowSection,
  flowId: string,
  childRows: () => HTMLElement[],
  rerender: () => void,
  options: SectionRowOptions,
): HTMLElement {
  const { title } = section
  const { neighbors, inWorkbench } = options
  // Fixed for this drawing. A click stores the opposite and draws the list anew, which builds
  // another row with the new value.
  const isOpen = deckExpanded(flowId, section)
  const count = t('{0} 页', [section.pages])

  const toggle = button(
    '',
    () => {
      // The parent is read before the redraw, which may take this row out of the list. The new row
      // is then found there by the same item id and gets the focus back.
      const list = item.parentElement ?? document
      setDeckExpanded(flowId, section, !isOpen)
      rerender()
      focusRow(findRow(item.dataset.itemId!, list))
    },
    'section-toggle',
  )
  toggle.ariaLabel = joined(title, count)
  toggle.ariaExpanded = String(isOpen)
  if (!inWorkbench) toggle.append(iconBefore('slides'))
  toggle.append(titleLine(title), element('span', 'deck-count', count))

  const line = element('div', 'deck-line row')
  line.append(toggle)
  // An open section shows its own rows, so only a closed one needs the badge.
  const text = isOpen ? undefined : badgeText(section, options)
  if (text) {
    const badge = element('small', 'deck-badge', text)
    badge.title = text
    if (!inWorkbench) badge.prepend(iconBefore('locate'))
    describeBy(toggle, [badge])
    toggle.append(badge)
  }
  if (neighbors) mountDeckReordering(line, section, neighbors)

  const rows = element('ol')
  rows.hidden = !isOpen
  // The rows are built only for an open section; a closed one keeps an empty, hidden list.
  if (isOpen) rows.append(...childRows())
  const item = element('li', 'deck-row')
  // The prefix keeps the row of a section apart from a cue whose id is the same as the section's.
  item.dataset.itemId = `deck:${section.id}`
  item.append(line, rows)
  return item
}
