// Finds passages while a service runs: by reference, by words, or from the books.

import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import type { Assistant } from './assistant.ts'
import { scrollKeys } from './moving-keys.ts'
import type { Direction, LookupOperations } from './operations.ts'
import type { ScriptureCue } from './options.ts'
import { findRow, focusRow } from './row-focus.ts'
import { createScripturePicker } from './scripture-picker.ts'

/**
 * Runs the passage lookup from typed text to preview. Typing clears the former results at once and
 * starts a timer of this many milliseconds; then `search` fills `state.results`, and a single hit
 * is picked straight away. Enter, or a verse chosen in the picker, skips the wait and picks the
 * first result. Arrow keys move the selection through the same results. The handlers share one
 * timer, and those on the field and the section act only while the scripture view is open.
 */
const searchDelayMs = 120

/**
 * Other keys give undefined, so the lookup also tells whether a key is a step.
 */
const steps: Partial<Record<string, Direction>> = { ArrowUp: -1, ArrowDown: 1 }

export function createLookup({ options, state, operations }: Assistant): LookupOperations {
  const section = $('#live-assistant')
  const field = $<HTMLInputElement>('#assistant-search')
  const region = $('#assistant-scripture-results')
  const area = $('#assistant-viewport')
  const list = $('#assistant-list')
  const preview = $('#assistant-cue-preview')
  const picker = createScripturePicker(options, reference => {
    // Setting the value from code fires no input event, so clearing and searching are called here
    // by hand.
    field.value = reference
    clearScriptureResults()
    field.focus()
    previewScriptureSearch()
  })
  let timer: ReturnType<typeof setTimeout> | undefined
  /** Grows with every search, so that its results have ids of their own. */
  let queryVersion = 0

  const isShown = () => state.tab === 'scripture'
  const query = () => field.value.trim()

  function showResults(kind: 'result' | 'recent', found: readonly ScriptureCue[]): void {
    queryVersion += 1
    // The third result of search 4 becomes "result-4-2". A selection left from an earlier search
    // can therefore not match a new row.
    state.results = found.map((cue, index) => ({ ...cue, id: `${kind}-${queryVersion}-${index}` }))
  }

  function showRecentScripture(): void {
    showResults('recent', options.recentScripture())
    state.scriptureEmptyText = t('可按章节、关键词查找，也可按卷章节点选。')
    operations.feedback(state.results.length ? t('本场最近投影的经文') : '')
  }

  /** What was found belongs to the former text of the field. */
  function clearScriptureResults(): void {
    clearTimeout(timer)
    state.results = []
    state.selected = undefined
    operations.closeCuePreview()
    operations.feedback()
    if (query()) state.scriptureEmptyText = t('正在查找…')
    else showRecentScripture()
    operations.render()
  }

  function search(): void {
    clearTimeout(timer)
    if (!query()) showRecentScripture()
    else {
      try {
        showResults('result', options.searchScripture(query()))
        const { length } = state.results
        // Set even when something was found; the list shows this text only while it has no rows.
        state.scriptureEmptyText = t('没有找到经文。换个关键词或检查经文位置。')
        operations.feedback(length > 1 ? t('显示 {0} 条经文。', [length]) : '')
      } catch (error) {
        state.results = []
        state.scriptureEmptyText = interfaceErrorMessage(error, '读取清单失败，请重试。')
      }
    }
    operations.render()
  }

  function queueScriptureSearch(): void {
    // Also stops the timer of the keystroke before, so quick typing ends in one search after the
    // last key. With an empty field it has already listed the recent passages, and nothing is left
    // to do.
    clearScriptureResults()
    if (!query()) return
    picker.close()
    region.scrollTop = 0
    timer = setTimeout(() => {
      search()
      const [only, ...others] = state.results
      if (only && !others.length) operations.pickItem(only)
    }, searchDelayMs)
  }

  /** Shows the first passage at once, without waiting for the search. */
  function previewScriptureSearch(): void {
    clearTimeout(timer)
    // A passage that is already in the preview stays, so Enter doesn't jump back to the first
    // result.
    if (state.selected !== undefined && !preview.hidden) return
    // Results that are there fit the field, because each edit clears them. In an empty field they
    // are the recent passages, and Enter shows the first of those.
    if (!state.results.length) search()
    const [first] = state.results
    if (first) operations.pickItem(first)
  }

  /** Scrolls no further than the whole row needs. */
  function showRow(row: HTMLElement): void {
    const container = area.scrollHeight > area.clientHeight ? area : region
    const { top, bottom } = row.getBoundingClientRect()
    const view = container.getBoundingClientRect()
    // With the view's top at 100 and the row's at 80, the container scrolls up by 20. The top is
    // tested first, so it wins when a row sticks out at both ends.
    if (top < view.top) container.scrollTop += top - view.top
    else if (bottom > view.bottom) container.scrollTop += bottom - view.bottom
  }

  function moveScriptureResult(delta: Direction, focusResult: boolean): void {
    const { results, selected } = state
    const index = results.findIndex(({ id }) => id === selected)
    // With nothing selected `index` is -1: down leads to 0, and up, with five results, to 4. The
    // next line holds the position within the list, and with no results it reads position -1,
    // which is undefined.
    const wanted = index < 0 && delta < 0 ? results.length - 1 : index + delta
    const target = results[Math.min(Math.max(wanted, 0), results.length - 1)]
    if (!target) return
    if (target.id !== selected) operations.pickItem(target)
    const row = findRow(target.id, list)
    if (focusResult) focusRow(row)
    // The list can be hidden, as for a single direct hit, and then there is nothing to scroll to.
    if (row?.checkVisibility()) showRow(row)
  }

  field.addEventListener('input', event => {
    if (!isShown()) return
    // Half-composed text is not searched. The results are cleared, and the search waits for the
    // end of the composition.
    if ((event as InputEvent).isComposing) clearScriptureResults()
    else queueScriptureSearch()
  })
  field.addEventListener('compositionstart', () => {
    if (isShown()) clearScriptureResults()
  })
  field.addEventListener('compositionend', () => {
    if (isShown()) queueScriptureSearch()
  })
  section.addEventListener('keydown', event => {
    if (!isShown() || event.defaultPrevented || event.isComposing) return
    const { key, altKey, ctrlKey, metaKey } = event
    const target = event.target as HTMLElement
    const take = () => {
      event.preventDefault()
      event.stopPropagation()
    }
    if (key === 'Escape') {
      take()
      // The first Escape closes an open picker and gives it the focus; without one, Escape leaves
      // the view.
      if (!picker.close({ focus: true })) operations.leaveBrowse()
    } else if (key === 'Enter' && target === field && !altKey) {
      event.preventDefault()
      previewScriptureSearch()
    } else if (!altKey && !ctrlKey && !metaKey) {
      const step = steps[key]
      const isInList = list.contains(target)
      if (step && (target === field || isInList)) {
        take()
        // From the field the focus stays there for more typing, while from a row it moves along
        // with the selection.
        moveScriptureResult(step, isInList)
      } else if (scrollKeys.includes(key) && region.contains(target)) event.stopPropagation()
    }
  })

  return {
    openScripture() {
      options.openWorkbench()
      if (!isShown()) operations.switchTab('scripture')
      else if (!field.value && state.selected === undefined) {
        showRecentScripture()
        operations.render()
      }
      field.focus()
      field.select()
    },
    enterLookup() {
      picker.reset()
      showRecentScripture()
    },
    // A search still waiting would otherwise write its results after the view has changed.
    leaveLookup: () => clearTimeout(timer),
  }
}
