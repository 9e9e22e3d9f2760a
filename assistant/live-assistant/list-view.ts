// The rows of the view that is open. While a service goes on, only those rows are made anew that show something else
// than before: a long list would hold up the next step.

import type { Cue } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { $, writeHidden, writeText } from '../../common/ui-actions.ts'
import type { Assistant } from './assistant.ts'
import type { Draw } from './operations.ts'
import { type FlowSection, flowSections } from './play-order.ts'
import { createRestingRows } from './resting-rows.ts'
import { hasRunOut } from './targets.ts'

/**
 * Redraws the rows of the open view and builds as few of them as it can. Each draw reads a basis,
 * the values that the whole list depends on. If one of them differs from the last draw, `makeRows`
 * builds the list again; otherwise `updateRows` compares each tracked row's `look` with the one it
 * was drawn with and replaces the rows that differ. Rows get tracked as they are built, through
 * `track`. The looks read `nextId` and `course`, so both must be set before either path runs.
 */
interface DrawnRow {
  element: HTMLElement
  /** Of what the row shows now, apart from what the whole list stands on. */
  look(): string
  drawn: string
  make(): HTMLElement
}

/** Answers what redraws it. */
export function createListView({ options, state, operations }: Assistant): Draw {
  const list = $('#assistant-list')
  const area = $('#assistant-viewport')
  const empty = $('#assistant-empty')
  const lookup = $('#assistant-scripture-results')
  const search = $<HTMLInputElement>('#assistant-search')
  const resting = createRestingRows(list)
  // Starts empty, and `readBasis` answers at least three values, so the first draw can't match and
  // builds the list.
  let basis: unknown[] = []
  let rows: DrawnRow[] = []
  let nextId: string | undefined
  /** How the sound and the countdown on the screens go, which their rows tell. */
  let course = ''

  function track(look: () => string, make: () => HTMLElement): HTMLElement {
    const element = make()
    rows.push({ element, look, drawn: look(), make })
    return element
  }

  function cueRow(cue: Cue, index: number, inSection: boolean): HTMLElement {
    const { id } = cue
    const look = () => {
      const isOnAir = state.activeCueIds.has(id)
      // A selected cue that is neither next nor on air gives "true,false,false". `course` enters
      // the look of cues on air alone, so a pause replaces their rows and leaves the others.
      return [state.selected === id, nextId === id, isOnAir && course].join()
    }
    return track(look, () => operations.row(cue, index, { nextId, inSection }))
  }

  function sectionRow(sections: readonly FlowSection[], index: number): HTMLElement {
    const section = sections[index]!
    const { items: queue, owner } = state
    // `end` is the position of the last cue, hence the + 1: a section from 3 to 5 is slice(3, 6),
    // three cues.
    const cues = queue.slice(section.start, section.end + 1)
    const isOpen = operations.deckExpanded(owner.id, section)
    const ids = new Set(cues.map(({ id }) => id))
    // Answers the id when it lies in this section, otherwise false. A closed section thus looks
    // like "false,c7" while c7 is next inside it, and stays "false,false" while the service moves
    // elsewhere.
    const within = (id: string | undefined) => id !== undefined && ids.has(id) && id
    // An open section's own line stays the same wherever the service is.
    const look = () => (isOpen ? '' : [within(state.lastPlayed), within(nextId)].join())
    // `offset` counts within the section, but rows need the position in the whole list: the second
    // cue of a section that starts at 3 gets 4.
    const childRows = () => cues.map((cue, offset) => cueRow(cue, section.start + offset, true))
    // The options are put together inside the callback, so a row that is made again gets the
    // current `lastPlayed` and `nextId`, not those of the first build.
    return track(look, () =>
      operations.deckRow(section, owner.id, childRows, operations.renderNow, {
        queue,
        position: state.lastPlayed,
        nextId,
        neighbors: section.documentGroup ? undefined : [sections[index - 1], sections[index + 1]],
        inWorkbench: true,
      }),
    )
  }

  function flowRows(): HTMLElement[] {
    const sections = flowSections(state.items, state.owner.deckId)
    return sections.flatMap((section, index) => {
      if (section.key !== undefined) return sectionRow(sections, index)
      const cues = state.items.slice(section.start, section.end + 1)
      return cues.map((cue, offset) => cueRow(cue, section.start + offset, false))
    })
  }

  function pinnedRows(): HTMLElement[] {
    const items = operations.listedShortcuts()
    return items.map((item, index) => operations.shortcutRow(item, index, items.length))
  }

  function makeRows(): HTMLElement[] {
    if (state.tab === 'queue') return flowRows()
    if (state.tab === 'shortcuts') return pinnedRows()
    // Neither these rows nor the pinned ones are tracked. Whatever changes how they look must
    // therefore be in the basis, as `selected` is.
    if (state.tab === 'scripture') return state.results.map(operations.scriptureRow)
    return []
  }

  /** When one of these changes, all rows are made anew. */
  function readBasis(): unknown[] {
    // The values are compared with ===, so a list counts as changed when another array takes its
    // place, not when it is altered in place.
    const { tab, owner, items, shortcuts, results, selected } = state
    if (tab === 'queue') {
      // The open sections are joined into one string because a new array would differ from the
      // last one at every draw. `selected` is left out here, since the look of each cue row covers
      // it.
      return [tab, items, owner.id, owner.deckId, [...(state.expandedFlowDecks.get(owner.id) ?? [])].join('\n')]
    }
    if (tab === 'scripture') return [tab, results, selected]
    const { shortcutFilter, managingShortcuts, returnState } = state
    const mark = options.getOnAir()?.assistantInterruption
    return [tab, shortcuts, selected, shortcutFilter, managingShortcuts, search.value, returnState, mark, course]
  }

  function updateRows(): void {
    for (const row of rows) {
      const look = row.look()
      if (look === row.drawn) continue
      // Keeps the old element, which has to be replaced in the document after `row.element`
      // already points to the new one.
      const { element } = row
      row.drawn = look
      row.element = row.make()
      resting.receive(row.element)
      element.replaceWith(row.element)
    }
  }

  function drawRows(): void {
    const { paused, ended, id } = options.audio.state() ?? {}
    // One string, so that it compares by value. It must be worked out before `readBasis`, which
    // takes it in for the pinned items.
    course = JSON.stringify([id, paused, ended, hasRunOut(options.screens.live())])
    const current = readBasis()
    const isSame = current.length === basis.length && current.every((value, index) => value === basis[index])
    if (isSame) {
      updateRows()
      return
    }
    basis = current
    // Read before the rows are exchanged and written back afterwards, as an emptied list can lose
    // its scroll position.
    const { scrollTop } = area
    // Must be emptied before `makeRows`, which fills it again by way of `track`.
    rows = []
    list.replaceChildren(...makeRows())
    resting.receive(list)
    area.scrollTop = scrollTop
  }

  function emptyText(): string {
    const { tab, items, shortcuts } = state
    if (tab === 'queue') return items.length ? '' : t('点「添加内容」，把幻灯片或其他素材排入本场流程。')
    // Counts the rows in the document, so this has to run after `drawRows`.
    if (list.childElementCount) return ''
    if (tab === 'scripture') return state.scriptureEmptyText
    if (!shortcuts.length) return ''
    return search.value.trim() ? t('没有匹配的素材。') : t('此分类暂无固定素材。')
  }

  /** The preview of the one passage that was looked for stands alone. */
  const isDirectHit = () =>
    state.tab === 'scripture' &&
    state.selected !== undefined &&
    search.value.trim() !== '' &&
    state.results.length === 1

  return ({ next, isBusy }) => {
    nextId = next?.id
    drawRows()
    resting.follow(isBusy)
    const text = emptyText()
    writeText(empty, text)
    writeHidden(empty, !text)
    writeHidden(list, !list.childElementCount)
    lookup.toggleAttribute('data-preview', state.tab === 'scripture' && state.selected !== undefined)
    const isHidden = state.tab === 'add' || (state.tab === 'shortcuts' && !state.shortcuts.length) || isDirectHit()
    // The focus moves to the search field before the area is hidden, because a hidden element
    // can't keep it.
    if (isHidden && state.tab === 'scripture' && area.contains(document.activeElement)) search.focus()
    writeHidden(area, isHidden)
  }
}
