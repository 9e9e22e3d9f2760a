// The rows of the view that is open. While a service goes on, only those rows are made anew that show something else
// than before: a long list would hold up the next step.

import type { Cue } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { drawNow } from '../../common/signals.ts'
import { $, createLongList, type LongRow, writeHidden, writeText } from '../../common/ui-actions.ts'
import { isSilent } from '../../media/clips.ts'
import { controlsBusy } from '../busy.ts'
import { given } from '../given.ts'
import { deckExpanded, listedShortcuts } from '../list/choice.ts'
import { type FlowSection, flowSections } from '../list/play-order.ts'
import { flowTarget, liveCues } from '../list/position.ts'
import { state } from '../state.ts'
import { deckRow } from './deck-row.ts'
import { drawnInPlace } from './kept-focus.ts'
import { createRestingRows } from './resting-rows.ts'
import { row } from './rows.ts'
import { scriptureRow } from './scripture-row.ts'
import { shortcutRow, shownInterruption } from './shortcut-row.ts'

interface DrawnRow {
  element: HTMLElement
  /** Sums up what the row shows, apart from `readBasis`. When it changes, the row is made anew. */
  look(): string
  drawn: string
  make(): HTMLElement
}

const list = $('#assistant-list')
const area = $('#assistant-viewport')
const empty = $('#assistant-empty')
const lookup = $('#assistant-scripture-results')
const search = $<HTMLInputElement>('#assistant-search')
const pinned = createLongList(list)
const resting = createRestingRows(list)
let basis: unknown[] = []
let rows: DrawnRow[] = []
let nextId: string | undefined
/** How the sound and the countdown on the screens go, which their rows tell. */
let course = ''
/** What is on the screens, or sounds in the console. */
let live: ReadonlySet<string> = new Set()

/** How far each list was scrolled when its view was left. */
const offsets = new Map<string, number>()
const listKey = () => (state.tab === 'queue' ? state.owner.id : state.tab)
let shownList = ''

/** Before the view moves the list to another place, where it would begin at its top. */
export function keepScrolled(): void {
  if (shownList !== listKey()) offsets.set(shownList, area.scrollTop)
}

function track(look: () => string, make: () => HTMLElement): HTMLElement {
  const element = make()
  rows.push({ element, look, drawn: look(), make })
  return element
}

function cueRow(cue: Cue, index: number, inSection: boolean): HTMLElement {
  const { id } = cue
  const look = () => [state.selected === id, nextId === id, live.has(id) && course].join()
  return track(look, () => row(cue, index, { isCurrent: live.has(id), isNext: nextId === id, inSection }))
}

function sectionRow(sections: readonly FlowSection[], index: number): HTMLElement {
  const section = sections[index]!
  const { items: queue, owner } = state
  const cues = queue.slice(section.start, section.end + 1)
  const isOpen = deckExpanded(owner.id, section)
  const ids = new Set(cues.map(({ id }) => id))
  const within = (id: string | undefined) => id !== undefined && ids.has(id) && id
  // An open section's own line stays the same wherever the service is.
  const look = () => (isOpen ? '' : [within(state.lastPlayed), within(nextId)].join())
  const childRows = () => cues.map((cue, offset) => cueRow(cue, section.start + offset, true))
  return track(look, () =>
    deckRow(section, owner.id, childRows, drawNow, {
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

function pinnedRows(): LongRow[] {
  const items = listedShortcuts()
  return items.map((item, index) => {
    const { element, complete } = shortcutRow(item, index, items.length)
    return {
      element,
      complete() {
        complete()
        resting.receive(element)
      },
    }
  })
}

function replaceRows(formerTab: unknown): void {
  const { tab, results } = state
  if (tab === 'shortcuts') {
    if (formerTab !== tab) list.replaceChildren()
    pinned.show(pinnedRows())
    return
  }
  const found = tab === 'scripture' ? results.map(scriptureRow) : []
  list.replaceChildren(...(tab === 'queue' ? flowRows() : found))
  resting.receive(list)
}

/** When one of these changes, all rows are made anew. */
function readBasis(): unknown[] {
  const { tab, owner, items, shortcuts, results, selected } = state
  if (tab === 'queue') {
    return [tab, items, owner.id, owner.deckId, [...(state.expandedFlowDecks.get(owner.id) ?? [])].join('\n')]
  }
  if (tab === 'scripture') return [tab, results, selected]
  const { shortcutFilter, managingShortcuts, query, returnState } = state
  const mark = shownInterruption()
  return [tab, shortcuts, selected, shortcutFilter, managingShortcuts, query, returnState, mark, course]
}

function updateRows(): void {
  for (const row of rows) {
    const look = row.look()
    if (look === row.drawn) continue
    const { element } = row
    row.drawn = look
    row.element = row.make()
    resting.receive(row.element)
    element.replaceWith(row.element)
  }
}

/** Screens, sound and position change one after another while an item is being played. */
function followService(): void {
  const { paused, ended, id, ...sound } = given.audio.state() ?? {}
  course = JSON.stringify([id, paused, ended, isSilent(sound), state.hasRunOut])
  live = liveCues()
  nextId = flowTarget(1)?.id
}

/** Answers where a new list is to be scrolled to, once it can be seen. */
function drawRows(): number | undefined {
  const current = readBasis()
  const isSame = current.length === basis.length && current.every((value, index) => value === basis[index])
  if (isSame) {
    updateRows()
    return undefined
  }
  const [formerTab] = basis
  basis = current
  const key = listKey()
  const scrollTop = key === shownList ? area.scrollTop : (offsets.get(key) ?? 0)
  shownList = key
  rows = []
  replaceRows(formerTab)
  return scrollTop
}

function emptyText(): string {
  const { tab, shortcuts, query } = state
  if (tab === 'queue' || list.childElementCount) return ''
  if (tab === 'scripture') return state.scriptureEmptyText
  if (!shortcuts.length) return ''
  return query.trim() ? t('没有匹配的素材。') : t('此分类暂无固定素材。')
}

/** The preview of the one passage that was looked for stands alone. */
const isDirectHit = () =>
  state.tab === 'scripture' && state.selected !== undefined && state.query.trim() !== '' && state.results.length === 1

function drawList(): void {
  // Each row that this concerns is then made anew once, with the outcome.
  if (!state.playing) followService()
  const scrollTop = drawRows()
  resting.follow(controlsBusy())
  const text = emptyText()
  writeText(empty, text)
  writeHidden(empty, !text)
  writeHidden(list, !list.childElementCount)
  lookup.toggleAttribute('data-preview', state.tab === 'scripture' && state.selected !== undefined)
  const isHidden = state.tab === 'add' || (state.tab === 'shortcuts' && !state.shortcuts.length) || isDirectHit()
  if (isHidden && state.tab === 'scripture' && area.contains(document.activeElement)) search.focus()
  writeHidden(area, isHidden)
  if (scrollTop !== undefined) area.scrollTop = scrollTop
}

export function setupListView(): void {
  drawnInPlace(drawList)
}
