// Finds passages while a service runs: by reference, by words, or from the books. What is typed is debounced.

import type { Cue } from '../../common/flow-records.ts'
import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import { drawNow, whenChanged } from '../../common/signals.ts'
import { $, createVersePicker, scrollKeys, type VersePicker, whenTyped } from '../../common/ui-actions.ts'
import { feedback } from '../busy.ts'
import { given } from '../given.ts'
import { choose, setQuery, showResults, switchTab } from '../list/choice.ts'
import type { ScriptureCue } from '../options.ts'
import { pickItem } from '../panel/preview.ts'
import { leaveBrowse } from '../panel/views.ts'
import { findRow, focusRow } from '../row-focus.ts'
import { type Direction, state } from '../state.ts'

/**
 * Counted from the latest keystroke: each queued search first clears the timer of the one before.
 */
const searchDelayMs = 120

/**
 * A key that isn't listed gives undefined. Both directions are truthy, so a plain test of the step
 * is enough.
 */
const steps: Partial<Record<string, Direction>> = { ArrowUp: -1, ArrowDown: 1 }

const panel = $('#live-assistant')
const field = $<HTMLInputElement>('#assistant-search')
const region = $('#assistant-scripture-results')
const area = $('#assistant-viewport')
const list = $('#assistant-list')
const preview = $('#assistant-cue-preview')
const choices = $<HTMLDetailsElement>('#assistant-scripture-picker')
let picker: VersePicker

/**
 * The query is set first, because the clearing and the search below both read it. The preview at
 * the end then searches at once and leaves no timer running.
 */
function findPicked(reference: string): void {
  setQuery(reference)
  drawNow()
  clearScriptureResults()
  field.focus()
  previewScriptureSearch()
}

let timer: ReturnType<typeof setTimeout> | undefined
/** Grows with every search, so that its results have ids of their own. */
let queryVersion = 0

const isShown = () => state.tab === 'scripture'
const query = () => state.query.trim()

/**
 * Copies the cues under fresh ids such as result-7-0. The same passage found again in a later
 * search gets another id, so a selection from former results can't match it.
 */
function listed(kind: 'result' | 'recent', found: readonly ScriptureCue[]): Cue[] {
  queryVersion += 1
  return found.map((cue, index) => ({ ...cue, id: `${kind}-${queryVersion}-${index}` }))
}

function showRecentScripture(): void {
  showResults(listed('recent', given.recentScripture()), t('可按章节、关键词查找，也可按卷章节点选。'))
  feedback(state.results.length ? t('本场最近投影的经文') : '')
}

/** What was found belongs to the former text of the field. */
function clearScriptureResults(): void {
  clearTimeout(timer)
  choose(undefined)
  feedback()
  if (query()) showResults([], t('正在查找…'))
  else showRecentScripture()
}

/**
 * Clearing the timer first lets a search started by Enter replace the queued one, which would
 * otherwise run again and give the results new ids.
 */
function search(): void {
  clearTimeout(timer)
  if (!query()) showRecentScripture()
  else {
    try {
      const found = listed('result', given.searchScripture(query()))
      const { length } = found
      showResults(found, t('没有找到经文。换个关键词或检查经文位置。'))
      feedback(length > 1 ? t('显示 {0} 条经文。', [length]) : '')
    } catch (error) {
      showResults([], interfaceErrorMessage(error, '读取清单失败，请重试。'))
    }
  }
}

/**
 * An emptied field stops after the clearing, which has already put the recent passages there.
 * Otherwise the timer runs the search and picks a passage only when it is the sole result; with
 * two or more the choice stays with the operator.
 */
function queueScriptureSearch(): void {
  clearScriptureResults()
  if (!query()) return
  choices.open = false
  region.scrollTop = 0
  timer = setTimeout(() => {
    search()
    const [only, ...others] = state.results
    if (only && !others.length) pickItem(only)
  }, searchDelayMs)
}

/** Shows the first passage at once, without waiting for the search. */
function previewScriptureSearch(): void {
  clearTimeout(timer)
  // A passage that is already selected and visible is kept. Otherwise results that are still
  // listed are used again, and only an empty list causes a search.
  if (state.selected !== undefined && !preview.hidden) return
  if (!state.results.length) search()
  const [first] = state.results
  if (first) pickItem(first)
}

/** Scrolls no further than the whole row needs. */
function showRow(row: HTMLElement): void {
  // The outer area scrolls only when its content overflows it; otherwise the results region does.
  const container = area.scrollHeight > area.clientHeight ? area : region
  const { top, bottom } = row.getBoundingClientRect()
  const view = container.getBoundingClientRect()
  // A row top at 80 in a view that begins at 100 scrolls back by 20; a row bottom at 530 in a view
  // that ends at 500 scrolls on by 30.
  if (top < view.top) container.scrollTop += top - view.top
  else if (bottom > view.bottom) container.scrollTop += bottom - view.bottom
}

function moveScriptureResult(delta: Direction, focusResult: boolean): void {
  const { results, selected } = state
  const index = results.findIndex(({ id }) => id === selected)
  // Without a selection the index is -1, so down gives 0, the first row, and up is sent to the
  // last. The clamp below keeps a step past either end on the end row; with no results it yields
  // -1, hence no target.
  const wanted = index < 0 && delta < 0 ? results.length - 1 : index + delta
  const target = results[Math.min(Math.max(wanted, 0), results.length - 1)]
  if (!target) return
  if (target.id !== selected) pickItem(target)
  const row = findRow(target.id, list)
  if (focusResult) focusRow(row)
  if (row?.checkVisibility()) showRow(row)
}

export function openScripture(): void {
  given.openWorkbench()
  // By its key a passage is looked up for now, also while the library is open.
  if (state.tab === 'add') switchTab(state.libraryOrigin)
  // Switching the tab lets the watcher in the setup fill the list. On a tab that is already shown
  // nothing changes, so an untouched list is refreshed here.
  if (!isShown()) switchTab('scripture')
  else if (!field.value && state.selected === undefined) showRecentScripture()
  drawNow()
  field.focus()
  field.select()
}

export function setupLookup(): void {
  picker = createVersePicker(choices, $('#assistant-scripture-choices'), given.scriptureDirectory, picked => {
    findPicked(`${picked.book} ${picked.chapter}:${picked.verse}`)
  })
  whenChanged(isShown, isOpening => {
    // What is pending must not answer any more.
    clearTimeout(timer)
    if (!isOpening) return
    picker.reset()
    showRecentScripture()
  })
  $('#assistant-find-scripture').addEventListener('click', openScripture)
  const ifShown = (act: () => void) => () => {
    if (isShown()) act()
  }
  whenTyped(field, ifShown(queueScriptureSearch), ifShown(clearScriptureResults))
  panel.addEventListener('keydown', event => {
    // While an input method composes text, Enter and the arrows belong to it.
    if (!isShown() || event.defaultPrevented || event.isComposing) return
    const { key, altKey, ctrlKey, metaKey } = event
    const target = event.target as HTMLElement
    const take = () => {
      event.preventDefault()
      event.stopPropagation()
    }
    if (key === 'Escape') {
      take()
      // The first Escape only closes the open picker and returns to its summary; the next one
      // leaves.
      if (!choices.open) return leaveBrowse()
      choices.open = false
      choices.querySelector('summary')?.focus()
    } else if (key === 'Enter' && target === field && !altKey) {
      event.preventDefault()
      previewScriptureSearch()
    } else if (!altKey && !ctrlKey && !metaKey) {
      const step = steps[key]
      const isInList = list.contains(target)
      if (step && (target === field || isInList)) {
        take()
        // Focus follows the selection only when it was already in the list. From the field it
        // stays there, so typing can go on.
        moveScriptureResult(step, isInList)
      } else if (scrollKeys.includes(key) && region.contains(target)) event.stopPropagation()
    }
  })
}
