// The cues of one saved flow, to be searched and looked at. One of them is chosen, and can be shown in the panel.

import { type Cue, type FlowEntry, kinds } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import {
  actionIcon,
  button,
  element,
  emptyState,
  renderIcon,
  searchBox,
  setupSearchKeys,
  writeText,
} from '../../common/ui-actions.ts'
import { controlsBusy, guarded } from '../busy.ts'
import { given } from '../given.ts'
import { switchTab } from '../list/choice.ts'
import { documentPage } from '../list/cues.ts'
import { chooseFlow } from '../list/flows.ts'
import { flowSections } from '../list/play-order.ts'
import { deckRow } from '../panel/deck-row.ts'
import { revealFlowItem } from '../panel/panel.ts'
import { pickItem } from '../panel/preview.ts'
import { joined, titleLine } from '../panel/row-parts.ts'
import { focusRow } from '../row-focus.ts'
import { state } from '../state.ts'
import { filterCues } from './cue-filter.ts'
import { closeFlowWorkspace } from './leaving.ts'
import { moveInSection, navigateManagerRows } from './row-keys.ts'

/**
 * A kind that the table does not know is shown under its raw name.
 */
const kindLabel = ({ kind }: Pick<Cue, 'kind'>): string => t(kinds[kind] ?? kind)

function positionMark(): HTMLElement {
  const mark = element('span', 'flow-cue-position')
  const icon = element('span')
  renderIcon(icon, 'locate')
  mark.append(icon, t('播放位置'))
  return mark
}

interface CueRowOptions {
  /** In the list, counted from 0. */
  index: number
  /**
   * The heading of the section already stands for the document, so its pages leave out their kind.
   */
  inSection: boolean
  /** The list has been played up to here. */
  isPosition: boolean
  choose(): void
}

function cueRow(cue: Cue, { index, inSection, isPosition, choose }: CueRowOptions): HTMLElement {
  const kind = inSection && documentPage(cue) ? '' : kindLabel(cue)
  const row = button('', choose, 'flow-cue row')
  // The link from a row back to its cue: findRow searches by it, and the view button reads it.
  row.dataset.cueId = cue.id
  row.ariaPressed = 'false'
  // Every row starts outside the Tab order. showChosen then lets in a single one.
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
function kindFilter(cues: readonly Cue[]): HTMLSelectElement | undefined {
  // The map keeps one entry for each kind, in the order in which the kinds first appear in the
  // flow.
  const present = [...new Map(cues.map(cue => [cue.kind, kindLabel(cue)]))]
  if (present.length < 2) return undefined
  const filter = element('select')
  filter.id = 'flow-manager-cue-kind'
  filter.ariaLabel = t('筛选项目类型')
  filter.dataset.compactSelect = ''
  filter.append(new Option(t('全部类型'), ''), ...present.map(([kind, label]) => new Option(label, kind)))
  return filter
}

/** Scrolls the list until the row stands at its top, unless it is in sight already. */
function bringUp(list: HTMLElement, row: HTMLElement): void {
  const [place, frame] = [row.getBoundingClientRect(), list.getBoundingClientRect()]
  // Enough for a freshly drawn list, which starts at its top, so a hidden row can only be below. A
  // row at 900 in a frame that begins at 200 scrolls the list by 700.
  if (place.bottom > frame.bottom) list.scrollTop += place.top - frame.top
}

async function viewManagerCue(flowId: string, cueId: string | undefined): Promise<void> {
  if (cueId === undefined || controlsBusy()) return
  // A flow that is not the current one has to be opened first, since state.items holds the cues of
  // the current flow. When that does not succeed, the room stays as it is.
  if (flowId !== state.owner.id && !(await chooseFlow(flowId))) return
  const cue = state.items.find(({ id }) => id === cueId)
  // The list was drawn from a record that may have changed since.
  if (!cue) throw new Error(t('项目已更改，请重新打开流程。'))
  closeFlowWorkspace(false)
  given.openWorkbench()
  switchTab('queue')
  pickItem(cue)
  // Comes last, because the row can take the focus only when the room is closed and its tab is
  // showing.
  focusRow(revealFlowItem(cue.id, { expand: true }))
}

/** `active` for the flow that the assistant works on. */
export function renderFlowQueue(
  content: HTMLElement,
  entry: FlowEntry,
  { liveQueue: cues, cursor }: { liveQueue: readonly Cue[]; cursor?: string },
  active: boolean,
): void {
  const countText = t('{0} 个项目', [cues.length])
  const count = element('span', 'pill', countText)
  count.role = 'status'
  const toolbar = element('div', 'flow-toolbar')
  toolbar.append(element('h4', '', t('待播清单')), count)
  content.append(toolbar)
  if (!cues.length) {
    content.append(emptyState('list', element('p', '', t('这份流程还没有待播项目。'))))
    return
  }

  const { box, field: search } = searchBox(t('搜索项目名称或序号'))
  search.id = 'flow-manager-cue-search'
  const filter = kindFilter(cues)
  const viewLabel = active ? t('在播控中查看') : t('打开流程并查看')
  // Reads the shown row at the click, not now: shown is declared further down and changes with
  // each choice.
  const viewChosen = () => guarded(() => viewManagerCue(entry.id, shown?.dataset.cueId))
  const view = actionIcon(button(viewLabel, viewChosen, active ? 'primary' : ''), 'eye')
  view.id = 'flow-manager-view-cue'
  toolbar.append(box, ...(filter ? [filter] : []), view)
  const list = element('ol', 'flow-cues')
  list.ariaLabel = t('待播清单')
  const noMatch = element('p', 'empty-text', t('没有匹配项。'))
  noMatch.role = 'status'
  content.append(list, noMatch)

  // Kept apart from the marked row, so that a filter that hides the chosen cue does not make the
  // list forget it.
  let chosen = cursor
  /** The row of the chosen cue. While that is out of sight, the first one stands in. */
  let shown: HTMLElement | undefined

  // The id is escaped, since a quote or backslash in it would break the selector.
  const findRow = (id: string | undefined) =>
    id === undefined ? null : list.querySelector<HTMLElement>(`[data-cue-id="${CSS.escape(id)}"]`)

  function markRow(row: HTMLElement | undefined, isChosen: boolean): void {
    if (!row) return
    row.ariaPressed = String(isChosen)
    row.tabIndex = isChosen ? 0 : -1
  }

  // Runs after every choice and every draw. Without a match, or with all cues in folded sections,
  // no cue row exists and the view button is disabled.
  function showChosen(): void {
    markRow(shown, false)
    shown = findRow(chosen) ?? list.querySelector<HTMLElement>('.flow-cue') ?? undefined
    markRow(shown, true)
    view.disabled = !shown
    const title = cues.find(({ id }) => id === shown?.dataset.cueId)?.title
    view.title = view.ariaLabel = joined(viewLabel, title)
  }

  function row(index: number, inSection = false): HTMLElement {
    // The index counts in the whole flow, also under a filter: the film of a five-cue flow keeps
    // its 05 when it is the only match.
    const cue = cues[index]!
    const choose = () => {
      chosen = cue.id
      showChosen()
    }
    return cueRow(cue, { index, inSection, isPosition: cue.id === cursor, choose })
  }

  function sectionRows(): HTMLElement[] {
    const place = { queue: cues, inWorkbench: false, ...(cursor !== undefined && { position: cursor }) }
    return flowSections(cues).flatMap(section => {
      const { start, end, pages } = section
      // Both ends belong to the section: from 1 to 3 makes three rows.
      const rows = (inSection: boolean) =>
        Array.from({ length: end - start + 1 }, (_, offset) => row(start + offset, inSection))
      // Folding a single page would save no room, so such a section is listed as plain rows.
      if (pages < 2) return rows(false)
      // Folding replaces all rows, so the present scroll position is handed on and the list does
      // not jump.
      const redraw = () => draw(list.scrollTop)
      return deckRow(section, entry.id, () => rows(true), redraw, place)
    })
  }

  /** `place` is where the list is scrolled to. To set it takes a layout of all rows. */
  function draw(place?: number): void {
    const kind = filter?.value ?? ''
    const isFiltered = search.value.trim() !== '' || kind !== ''
    const matching = filterCues(cues, { search: search.value, kind })
    // Matches are listed flat, without their sections, so that none stays hidden in a folded
    // document.
    list.replaceChildren(...(isFiltered ? matching.map(index => row(index)) : sectionRows()))
    list.hidden = !matching.length
    noMatch.hidden = matching.length > 0
    if (place !== undefined) list.scrollTop = place
    writeText(count, isFiltered ? t('显示 {0} / {1} 项', [matching.length, cues.length]) : countText)
    // The rows are new and unmarked, so the choice has to be put on them again.
    showChosen()
  }

  search.addEventListener('input', () => draw(0))
  filter?.addEventListener('change', () => draw(0))
  setupSearchKeys(search, () => {
    // Whichever comes first in the list: a document heading above the chosen cue wins over it.
    const first = list.querySelector<HTMLElement>('.section-toggle, .flow-cue[aria-pressed="true"]')
    first?.focus()
  })
  list.addEventListener('keydown', event => {
    const { isComposing, altKey, ctrlKey, metaKey, shiftKey } = event
    if (isComposing || altKey || ctrlKey || metaKey || shiftKey) return
    // Keys that open, close or enter a section go first. What they leave over moves between the
    // rows.
    if (moveInSection(event)) event.preventDefault()
    else navigateManagerRows(event, list, '.section-toggle, .flow-cue')
  })

  draw()
  // In a folded section the position has no row of its own, and the list stays at its top.
  const position = findRow(cursor)
  if (position) bringUp(list, position)
}
