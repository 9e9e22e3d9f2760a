// Finds the passage that goes onto the canvas: by what is typed (debounced), or by book, chapter and verse.

import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import { $, button, createVersePicker, element, iconButton, namedGroup, whenTyped } from '../../common/ui-actions.ts'
import { options, session } from '../given.ts'
import type { CanvasScripturePicker, InsertState, PassageMatch } from '../types.ts'
import { insertState } from './insert-state.ts'
import { scriptureBooks, verseDirectory } from './library-books.ts'
import { passageSearchBox, type VersePlace } from './scripture-search.ts'

const searchDelayMs = 120

/** The end of the chosen passage moved by one verse, across chapters but not out of the book. */
function adjacentEnd(state: InsertState, delta: 1 | -1): { endChapter: number; endVerse: number } | undefined {
  const { book, chapter, verse, endChapter, endVerse } = state.insertSelection
  // A single verse can't shrink: from 3:16 to 3:16, a step of -1 gives nothing.
  if (delta < 0 && chapter === endChapter && verse === endVerse) return undefined
  const chapters = scriptureBooks(state).find(({ id }) => id === book)?.chapters ?? []
  // Puts the verses of the book in one row, so that a step from the last verse of a chapter
  // reaches the first of the next.
  const verses = chapters.flatMap(({ number, verses }) =>
    verses.map(verse => ({ endChapter: number, endVerse: verse.number })),
  )
  const position = verses.findIndex(each => each.endChapter === endChapter && each.endVerse === endVerse)
  // An end that isn't in the book must be caught here: -1 + 1 would give the first verse. A step
  // beyond either end of the row gives undefined by itself.
  return position < 0 ? undefined : verses[position + delta]
}

/** Fills the host with its controls; `render` shows what is chosen after each change. */
export function createCanvasScripturePicker(host: HTMLElement, render: () => void): CanvasScripturePicker {
  // Takes the key listener off the host, which stays in the page when the picker is disposed of.
  const life = new AbortController()
  let searchTimer: ReturnType<typeof setTimeout> | undefined
  /** Goes up with every change of the text: what was searched for before is dropped. */
  let searchVersion = 0
  let found: readonly PassageMatch[] = []
  /** The chosen one of them, or -1. */
  let active = -1
  // Kept apart from `active`, because a verse chosen in the directory is a selection without a
  // result.
  let hasSelection = false

  const { line: searchLine, input: search } = passageSearchBox('slide-resource-search')
  const clear = iconButton(t('清除查找'), 'close', () => {
    search.value = ''
    // Setting the value from code fires no input event, so the search has to be reset by hand.
    updateQuery()
    search.focus()
  })
  clear.hidden = true
  searchLine.append(clear)

  const directory = element('details', 'slide-resource-directory')
  const choices = element('div')
  directory.append(element('summary', '', t('按卷章节点选')), choices)
  createVersePicker(directory, choices, verseDirectory(insertState), ({ id, book, chapter, verse, label }) => {
    search.value = `${book} ${chapter}:${label}`
    // Has to come before `selectRange`, whose selection it would wipe out. With text in the box it
    // also announces a search, hence the empty feedback after it.
    clearQueryResults()
    feedback.textContent = ''
    const place = { id, chapter, number: verse }
    selectRange(place, place)
    search.focus()
  })
  const hint = t('可按章节、关键词查找，也可按卷章节点选。')
  const feedback = element('p', 'slide-resource-feedback', hint)
  feedback.role = 'status'
  const results = namedGroup('slide-resource-results', t('查找经文'))
  results.hidden = true

  const passage = element('section', 'slide-resource-passage')
  passage.hidden = true
  const heading = element('strong')
  const excerpt = element('p')
  const stepper = element('div', 'joined divided')
  const steps = ([-1, 1] as const).map(delta => {
    const step = button(delta < 0 ? '−1' : '+1', () => {
      // At the end of the book there is no neighbour, and assigning undefined changes nothing.
      Object.assign(insertState.insertSelection, adjacentEnd(insertState, delta))
      render()
      // Rendering may have disabled the button just pressed. The focus then moves to the other
      // one, so that the keyboard keeps its place.
      if (step.disabled) stepper.querySelector<HTMLElement>('button:enabled')?.focus()
    })
    step.title = step.ariaLabel = delta < 0 ? t('结束节减一') : t('结束节加一')
    return { step, delta }
  })
  stepper.append(...steps.map(({ step }) => step))
  passage.append(heading, stepper, excerpt)
  host.replaceChildren(searchLine, directory, feedback, results, passage)

  function markActive(): void {
    for (const [position, result] of [...results.children].entries()) {
      // Tab reaches one result, the active one or else the first; the arrow keys do the rest.
      result.ariaPressed = String(position === active)
      ;(result as HTMLElement).tabIndex = position === Math.max(0, active) ? 0 : -1
    }
  }

  function selectRange(start: VersePlace, end: VersePlace, position = -1): void {
    Object.assign(insertState.insertSelection, {
      book: start.id,
      chapter: start.chapter,
      verse: start.number,
      endChapter: end.chapter,
      endVerse: end.number,
    })
    active = position
    hasSelection = true
    markActive()
    render()
  }

  function showOptions(matches: readonly PassageMatch[]): void {
    found = matches
    results.replaceChildren(
      ...matches.map(({ start, end, title }, position) => {
        const result = button('', () => selectRange(start, end, position), 'slide-resource-result')
        result.append(element('strong', '', title), ` ${start.text}`)
        return result
      }),
    )
    // A single match needs no list, as `lookup` selects it at once.
    results.hidden = matches.length < 2
    markActive()
  }

  function clearQueryResults(): void {
    clearTimeout(searchTimer)
    searchTimer = undefined
    // Clearing the timer stops a search that hasn't begun; the new version makes one already under
    // way drop its answer.
    searchVersion += 1
    active = -1
    hasSelection = false
    $('#slide-insert-status').textContent = ''
    showOptions([])
    clear.hidden = !search.value
    feedback.textContent = search.value.trim() ? t('正在查找…') : hint
    render()
  }

  async function lookup(): Promise<void> {
    // Enter can get here before the delay is over, and the same text would be searched twice.
    clearTimeout(searchTimer)
    const text = search.value.trim()
    if (!text) return
    searchVersion += 1
    const version = searchVersion
    try {
      const matches = (await options.searchScripture?.(text)) ?? []
      // If search 4 answers after search 5 has started, its matches are dropped. The same goes for
      // its error below.
      if (version !== searchVersion) return
      showOptions(matches)
      const [only] = matches
      if (!only) feedback.textContent = t('没有找到经文。换个关键词或检查经文位置。')
      else feedback.textContent = matches.length > 1 ? t('显示 {0} 条经文。', [matches.length]) : ''
      if (only && matches.length === 1) selectRange(only.start, only.end, 0)
    } catch (error) {
      if (version !== searchVersion) return
      feedback.textContent = interfaceErrorMessage(error, '无法载入内容列表，请重试。')
    }
  }

  function updateQuery(): void {
    clearQueryResults()
    if (!search.value.trim()) return
    directory.open = false
    searchTimer = setTimeout(lookup, searchDelayMs)
  }

  async function confirmQuery(): Promise<void> {
    // Enter doesn't wait for the delay. Afterwards the first result is taken, unless one is active
    // already.
    if (!found.length) await lookup()
    if (active < 0) results.querySelector('button')?.click()
  }

  function moveThroughResults(delta: 1 | -1, fromResult: boolean): void {
    const last = found.length - 1
    // With three results and none active, down gives 0 and up gives 2. From 2, down stays at 2:
    // the ends don't wrap.
    const next = active < 0 && delta < 0 ? last : Math.min(last, Math.max(0, active + delta))
    const result = results.children[next] as HTMLElement
    // The click selects the passage as a press would. The focus stays in the search box unless the
    // key came from a result.
    result.click()
    if (fromResult) result.focus({ preventScroll: true })
    result.scrollIntoView({ block: 'nearest' })
  }

  function handleKey(event: KeyboardEvent): void {
    const { key, target, altKey, ctrlKey, metaKey, isComposing } = event
    // While a syllable is being composed, Enter and the arrows belong to the input method.
    if (altKey || ctrlKey || metaKey || isComposing) return
    if (key === 'Escape' && directory.open) {
      event.preventDefault()
      // Otherwise the same key would also reach the panels around the picker.
      event.stopPropagation()
      directory.open = false
      directory.querySelector('summary')?.focus()
      return
    }
    const fromResult = results.contains(target as Node)
    if (target !== search && !fromResult) return
    // On a result, Enter is left to the button itself.
    if (key === 'Enter' && target === search && search.value.trim()) {
      event.preventDefault()
      void confirmQuery()
    }
    if ((key !== 'ArrowDown' && key !== 'ArrowUp') || found.length < 2) return
    event.preventDefault()
    moveThroughResults(key === 'ArrowUp' ? -1 : 1, fromResult)
  }

  search.addEventListener('compositionstart', clearQueryResults)
  whenTyped(search, updateQuery, () => {
    // A syllable that was searched is a single letter again.
    if (searchTimer) clearQueryResults()
  })
  host.addEventListener('keydown', handleKey, { signal: life.signal })

  return {
    search,
    hasSelection: () => hasSelection,
    update(choice) {
      search.disabled = clear.disabled = session.busy
      passage.hidden = !choice
      // A step without a verse to go to is disabled, also when nothing is chosen.
      for (const { step, delta } of steps) step.disabled = session.busy || !choice || !adjacentEnd(insertState, delta)
      if (!choice) return
      heading.textContent = t('{0} · {1} 节', [choice.title, choice.verseCount])
      excerpt.textContent = choice.excerpt
    },
    dispose() {
      clearTimeout(searchTimer)
      // An answer still on its way must not render into a picker that is gone.
      searchVersion += 1
      life.abort()
    },
  }
}
