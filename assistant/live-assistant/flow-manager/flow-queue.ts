// The cues of one saved flow, to be searched and looked at. One of them is chosen, and can be shown in the panel.

import { type Cue, type FlowEntry, kinds, type ListRecord } from '../../../common/flow-records.ts'
import { t } from '../../../common/i18n.ts'
import { actionIcon, button, element, renderIcon, writeText } from '../../../common/ui-actions.ts'
import type { Assistant } from '../assistant.ts'
import { documentPage } from '../cues.ts'
import { flowSections } from '../play-order.ts'
import { joined, titleLine } from '../row-parts.ts'
import { filterCues } from './cue-filter.ts'
import { navigateManagerRows } from './row-keys.ts'

/**
 * Draws the cues of one flow into a given container, as a toolbar above a list in which one cue
 * row is pressed. Typing in the search box or changing the kind runs the inner draw function,
 * which builds all rows anew and then marks the chosen one again. The choice lives in the closure
 * of one rendering and starts from the record's cursor, so a new rendering forgets it. The view
 * button takes the pressed row at the time of the click, opens that flow if it isn't the current
 * one, and leads to the cue in the queue tab.
 */
type RenderFlowQueue = (content: HTMLElement, entry: FlowEntry, record: ListRecord, active: boolean) => void

const kindLabel = ({ kind }: Pick<Cue, 'kind'>): string => t(kinds[kind] ?? kind)

function positionMark(): HTMLElement {
  const mark = element('span', 'flow-cue-position')
  const icon = element('span')
  renderIcon(icon, 'locate')
  mark.append(icon, t('播放位置'))
  return mark
}

function searchBox(): { box: HTMLElement; search: HTMLInputElement } {
  const box = element('div', 'search-box')
  const icon = element('span')
  icon.dataset.icon = 'search'
  renderIcon(icon, 'search')
  const search = element('input')
  search.id = 'flow-manager-cue-search'
  search.type = 'search'
  search.autocomplete = 'off'
  search.placeholder = search.ariaLabel = t('搜索项目名称或序号')
  box.append(icon, search)
  return { box, search }
}

/** Nothing for a flow of one kind. */
function kindFilter(cues: readonly Cue[]): HTMLSelectElement | undefined {
  // The map keeps one entry for each kind, in the order of first appearance: two songs around a
  // video give two entries, so a filter is made.
  const present = [...new Map(cues.map(cue => [cue.kind, kindLabel(cue)]))]
  if (present.length < 2) return undefined
  const filter = element('select')
  filter.id = 'flow-manager-cue-kind'
  filter.ariaLabel = t('筛选项目类型')
  filter.dataset.compactSelect = ''
  filter.append(new Option(t('全部类型'), ''), ...present.map(([kind, label]) => new Option(label, kind)))
  return filter
}

/** Left and right close and open a section, and lead to its head and its first cue. Answers whether the key was one. */
function moveInSection({ key, target }: KeyboardEvent): boolean {
  const section = target instanceof Element ? target.closest('.deck-row') : null
  const toggle = section?.querySelector<HTMLElement>('.section-toggle')
  if (!toggle || (key !== 'ArrowLeft' && key !== 'ArrowRight')) return false
  // On the head, left closes an open section and right opens a closed one; right on an open one
  // goes to its first cue, and left on a closed one does nothing. From a cue, left leads to the
  // head. Right does nothing there, but still counts as handled.
  const isOpen = toggle.ariaExpanded === 'true'
  if (target !== toggle) {
    if (key === 'ArrowLeft') toggle.focus()
  } else if (isOpen === (key === 'ArrowLeft')) toggle.click()
  else if (isOpen) {
    const first = section?.querySelector<HTMLElement>('.flow-cue')
    first?.click()
    first?.focus()
  }
  return true
}

export function createFlowQueue({ options, state, operations }: Assistant): RenderFlowQueue {
  async function viewManagerCue(flowId: string, cueId: string | undefined): Promise<void> {
    if (cueId === undefined || operations.controlsBusy()) return
    // chooseFlow answers undefined while the controls are busy, which ends the visit here without
    // an error.
    if (flowId !== state.owner.id && !(await operations.chooseFlow(flowId))) return
    // Looked up only after the switch, when the state holds the list of this flow. The drawn row
    // may come from an older record, so the cue can be gone.
    const cue = state.items.find(({ id }) => id === cueId)
    if (!cue) throw new Error(t('项目已更改，请重新打开流程。'))
    operations.closeFlowWorkspace(false)
    options.openWorkbench()
    operations.switchTab('queue')
    operations.pickItem(cue)
    operations.renderNow()
    const row = operations.revealFlowItem(cue.id, { expand: true })
    row?.querySelector<HTMLElement>('.cue-select')?.focus({ preventScroll: true })
  }

  return (content, entry, { liveQueue: cues, cursor }, active) => {
    const heading = element('h4', '', t('待播清单'))
    const count = element('span', 'pill', t('{0} 个项目', [cues.length]))
    count.role = 'status'
    const toolbar = element('div', 'flow-toolbar')
    toolbar.append(heading, count)
    content.append(toolbar)
    if (!cues.length) {
      content.append(element('p', 'empty-text', t('这份流程还没有待播项目。')))
      return
    }

    const { box, search } = searchBox()
    const filter = kindFilter(cues)
    const viewLabel = active ? t('在播控中查看') : t('打开流程并查看')
    const view = actionIcon(
      button(
        viewLabel,
        () => void operations.guarded(() => viewManagerCue(entry.id, chosenRow()?.dataset.cueId)),
        active ? 'primary' : '',
      ),
      'eye',
    )
    view.id = 'flow-manager-view-cue'
    toolbar.append(box, ...(filter ? [filter] : []), view)
    const list = element('ol', 'flow-cues')
    list.ariaLabel = t('待播清单')
    const noMatch = element('p', 'empty-text', t('没有匹配项。'))
    noMatch.role = 'status'
    content.append(list, noMatch)

    // Only a press on a row changes this. When a search hides the chosen cue, the first row is
    // pressed instead, but the id stays, so clearing the search brings the choice back.
    let chosen = cursor
    const cueRows = () => [...list.querySelectorAll<HTMLElement>('.flow-cue')]
    const chosenRow = () => list.querySelector<HTMLElement>('.flow-cue[aria-pressed="true"]')

    /** The first row stands in for a chosen cue that is out of sight. */
    function markChosen(): void {
      const rows = cueRows()
      const row = rows.find(each => each.dataset.cueId === chosen) ?? rows[0]
      for (const each of rows) {
        each.ariaPressed = String(each === row)
        // Just one row can be reached with Tab; the arrow keys lead to the others.
        each.tabIndex = each === row ? 0 : -1
      }
      view.disabled = !row
      view.title = view.ariaLabel = joined(viewLabel, cues.find(({ id }) => id === row?.dataset.cueId)?.title)
    }

    function cueRow(index: number, inSection: boolean): HTMLElement {
      // Indexes count in the whole flow, also in a filtered list, so a cue keeps its number: a
      // match at index 7 is shown as 08.
      const cue = cues[index]!
      const isPosition = cue.id === cursor
      const kind = inSection && documentPage(cue) ? '' : kindLabel(cue)
      const row = button(
        '',
        () => {
          chosen = cue.id
          markChosen()
        },
        'flow-cue row',
      )
      row.dataset.cueId = cue.id
      row.ariaLabel = joined(t('第 {0} 项', [index + 1]), cue.title, kind, isPosition ? t('播放位置') : '')
      const number = element('span', 'row-number', String(index + 1).padStart(2, '0'))
      row.append(number, titleLine(cue.title))
      if (kind) row.append(element('small', 'flow-cue-kind', kind))
      if (isPosition) row.append(positionMark())
      const item = element('li')
      item.append(row)
      return item
    }

    // Both ends are included: start 3 and end 5 give the rows 3, 4 and 5.
    const cueRowsOf = (start: number, end: number, inSection: boolean) =>
      Array.from({ length: end - start + 1 }, (_, offset) => cueRow(start + offset, inSection))

    function sectionRows(): HTMLElement[] {
      return flowSections(cues).flatMap(section => {
        const { id, start, end, pages } = section
        if (pages < 2) return cueRowsOf(start, end, false)
        // The old head is gone after the drawing, so the new one is looked up by its id and handed
        // back.
        const redraw = () => {
          draw(list.scrollTop)
          return (
            list.querySelector<HTMLElement>(`[data-item-id="${CSS.escape(`deck:${id}`)}"] .section-toggle`) ?? undefined
          )
        }
        const place = { queue: cues, inWorkbench: false, ...(cursor !== undefined && { position: cursor }) }
        return operations.deckRow(section, entry.id, () => cueRowsOf(start, end, true), redraw, place)
      })
    }

    /** `place` is where the list is scrolled to. To set it takes a layout of all rows. */
    function draw(place?: number): void {
      const isFiltered = search.value.trim() !== '' || (filter?.value ?? '') !== ''
      const matching = filterCues(cues, { search: search.value, kind: filter?.value ?? '' })
      // A filtered list is flat, without sections, so that no match is hidden in a closed one.
      list.replaceChildren(...(isFiltered ? matching.map(index => cueRow(index, false)) : sectionRows()))
      list.hidden = !matching.length
      noMatch.hidden = matching.length > 0
      // Must follow the replacement of the rows, because the browser limits the value to the
      // height of the content.
      if (place !== undefined) list.scrollTop = place
      writeText(
        count,
        isFiltered ? t('显示 {0} / {1} 项', [matching.length, cues.length]) : t('{0} 个项目', [cues.length]),
      )
      // New rows have no pressed state until this has run, and the view button depends on it.
      markChosen()
    }

    search.addEventListener('input', () => draw(0))
    filter?.addEventListener('change', () => draw(0))
    search.addEventListener('keydown', event => {
      // Keys pressed during composition belong to the input method.
      if (event.isComposing) return
      if (event.key === 'Escape' && search.value) {
        event.preventDefault()
        search.value = ''
        // Setting the value from code fires no input event, so the list is drawn by hand.
        draw(0)
      } else if (event.key === 'ArrowDown') {
        event.preventDefault()
        // Takes whichever comes first in the list, so a section head above the pressed cue gets
        // the focus.
        list.querySelector<HTMLElement>('.section-toggle, .flow-cue[aria-pressed="true"]')?.focus()
      }
    })
    list.addEventListener('keydown', event => {
      const { isComposing, altKey, ctrlKey, metaKey, shiftKey } = event
      if (isComposing || altKey || ctrlKey || metaKey || shiftKey) return
      if (moveInSection(event)) event.preventDefault()
      else navigateManagerRows(event, list, '.section-toggle, .flow-cue', true)
    })

    draw()
    // Finds nothing without a cursor or when the cue has no row in the list; the list then stays
    // at the top.
    const position = cueRows().find(row => row.dataset.cueId === cursor)
    if (!position) return
    const below = position.getBoundingClientRect().bottom - list.getBoundingClientRect().bottom
    // Scrolls only when the row ends below the visible part, and then puts it at the top. With a
    // list from 100 to 500 and a row from 620 to 660, `below` is 160 and the list scrolls by 520.
    if (below > 0) list.scrollTop += position.getBoundingClientRect().top - list.getBoundingClientRect().top
  }
}
