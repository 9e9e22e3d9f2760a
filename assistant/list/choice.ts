// The view that is open, and what is chosen in it.

import type { Cue, Shortcut, ShortcutKind } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { change } from '../../common/signals.ts'
import { controlsBusy, feedback } from '../busy.ts'
import { given } from '../given.ts'
import { type Origin, state, type View } from '../state.ts'
import { normalize } from './cues.ts'

/** The pinned items that search and filter leave; all while they are managed. */
export function listedShortcuts(): readonly Shortcut[] {
  const { shortcuts, shortcutFilter, managingShortcuts, query } = state
  if (managingShortcuts) return shortcuts
  const text = normalize(query)
  return shortcuts.filter(
    ({ kind, title }) => (shortcutFilter === 'all' || kind === shortcutFilter) && normalize(title).includes(text),
  )
}

export function selectedCue(): Cue | undefined {
  const { tab, items, results, selected } = state
  if (selected === undefined || tab === 'add') return undefined
  const entries = { queue: items, shortcuts: listedShortcuts(), scripture: results }[tab]
  return entries.find(({ id }) => id === selected)
}

/** Its preview follows. */
export function choose(id: string | undefined): void {
  state.selected = id
  if (id !== undefined && state.items.some(cue => cue.id === id)) state.insertionAnchor = id
}

/** The lookup has found these. */
export function showResults(results: readonly Cue[], emptyText = state.scriptureEmptyText): void {
  change(state, { results, scriptureEmptyText: emptyText })
}

export function replaceResult(result: Cue): void {
  state.results = state.results.map(each => (each.id === result.id ? result : each))
}

export function setQuery(text: string): void {
  state.query = text
}

export function switchTab(view: View): void {
  const { tab, scriptureOrigin } = state
  // Clears the message first, since what the new view starts may write one.
  feedback()
  change(state, {
    tab: view,
    query: '',
    managingShortcuts: false,
    selected: undefined,
    results: [],
    scriptureOrigin: view === 'scripture' && tab !== 'scripture' ? tab : scriptureOrigin,
  })
}

/** The lookup finds a passage for the list, not for this moment. */
export const addsPassage = (): boolean => state.tab === 'scripture' && state.scriptureOrigin === 'add'

/** Something new goes after it, else to the end of the list. */
export const insertionNeighbor = (): Cue | undefined => state.items.find(({ id }) => id === state.insertionAnchor)

export function insertionPlace(): string {
  const before = insertionNeighbor()
  return before ? t('插入到「{0}」之后', [before.title]) : t('添加到流程末尾')
}

/** From the list, or from the pinned items and then with their kind. */
export function openLibrary(origin: Origin, kind: ShortcutKind = 'video'): void {
  if (controlsBusy() || state.tab === 'add') return
  given.openWorkbench()
  if (origin === 'queue') state.insertionAnchor = selectedCue()?.id
  change(state, { libraryOrigin: origin, libraryKind: kind })
  switchTab('add')
}

/** The list of the pinned items changes under the choice. */
export function manageShortcuts(on: boolean): void {
  change(state, { managingShortcuts: on, selected: undefined })
}

export function filterShortcuts(filter: 'all' | ShortcutKind): void {
  if (filter !== state.shortcutFilter) change(state, { shortcutFilter: filter, selected: undefined })
}

/** Sections are known by their keys, which only those have that can be opened. */
export const deckExpanded = (flowId: string, { key }: { key?: string }): boolean =>
  key !== undefined && state.expandedFlowDecks.get(flowId)?.has(key) === true

export function setDeckExpanded(flowId: string, { key }: { key?: string }, expanded: boolean): void {
  if (key === undefined) return
  const keys = new Set(state.expandedFlowDecks.get(flowId))
  if (expanded) keys.add(key)
  else keys.delete(key)
  const decks = new Map(state.expandedFlowDecks)
  if (keys.size) decks.set(flowId, keys)
  else decks.delete(flowId)
  state.expandedFlowDecks = decks
}
