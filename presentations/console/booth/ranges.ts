// Which pages of the document are offered: those of one group, or those of a custom show in its own order.

import type { PresentationFrame } from '../../../common/frames/presentation.ts'
import { t } from '../../../common/i18n.ts'
import { computed, drawn, followed } from '../../../common/signals.ts'
import { $, button, element, moveInList, writeHidden } from '../../../common/ui-actions.ts'
import type { Area, PickOptions } from '../area.ts'
import { countPages } from './labels.ts'
import { customShows, pageGroups } from './outline.ts'
import type { Shown } from './shown.ts'

/**
 * Narrows the offered pages to one group, and lets a custom show be picked instead. The row list
 * and the select both go through `chooseGroup`, which sets the id in `filter`; `pages` is computed
 * from that id and the groups of the outline. A custom show does not touch the filter: it goes out
 * through `pick` with a scope holding its pages and position. Drawing the entries is kept apart
 * from marking the chosen one, so a new choice need not rebuild the lists.
 */
export interface Ranges {
  /** Counted from 1. */
  pages(): readonly number[]
  /** Another document begins with all its pages. */
  reset(): void
  /** The chosen page is always among the offered ones. */
  include(page: number): void
}

export function setupRanges(
  { open, chosen }: Shown,
  { selection }: Area,
  pick: (page: number, options?: PickOptions) => void,
): Ranges {
  const navigation = $('#booth-groups')
  const groupChoice = $<HTMLSelectElement>('#booth-group-filter')
  const showChoice = $<HTMLSelectElement>('#booth-show')
  /** The id of the chosen group. */
  const filter = followed<{ group: string | undefined }>({ group: undefined })

  const groups = computed(() => pageGroups(open.outline, open.document?.pages ?? 0))
  const shows = computed(() => customShows(open.outline, open.document?.hiddenPages))
  const pages = computed(() => {
    const all = Array.from({ length: open.document?.pages ?? 0 }, (_, index) => index + 1)
    // No group, or an id the outline does not have, falls back to all pages: a document of 3 pages
    // gives 1, 2, 3.
    return groups().find(({ id }) => id === filter.group)?.pages ?? all
  })

  function chooseGroup(id: string): void {
    // The entry for all pages has the id '', which is kept as undefined in the filter; both sides
    // are brought to '' for comparing.
    if (id === (filter.group ?? '')) return
    filter.group = id || undefined
    const [first] = pages()
    // `pages()` already follows the new filter here. With a group of pages 4 to 6, a current page
    // 2 moves to 4, while 5 stays chosen. Without a current page, 0 is in no group and the first
    // page is picked.
    if (first && !pages().includes(selection.current()?.page ?? 0)) pick(first)
  }

  // An id without a show, such as the '' of the first entry, picks the same page again with the
  // show fields cleared.
  function chooseShow(id: string, state: PresentationFrame): void {
    const show = shows().find(show => show.id === id)
    if (show) {
      const { id, pages, position } = show
      // The position counts within the show's own order, not in page numbers: with pages 5, 2, 9
      // and position 1, page 2 is picked.
      pick(pages[position]!, { scope: { showId: id, showPages: pages, showPosition: position } })
    } else pick(state.page, { scope: { showId: undefined, showPages: undefined } })
  }

  function drawGroups(): void {
    const hasGroups = groups().length > 1
    writeHidden(navigation, !hasGroups)
    writeHidden($('#booth-group-field'), !hasGroups)
    const entries = [{ id: '', name: t('全部页面'), count: open.document?.pages ?? 0 }].concat(
      groups().map(({ id, name, pages }) => ({ id, name, count: pages.length })),
    )
    navigation.replaceChildren(
      ...entries.map(({ id, name, count }) => {
        const entry = button('', () => chooseGroup(id), 'row booth-group')
        entry.dataset.group = id
        const label = element('span', 'row-text booth-group-name', name)
        label.title = name
        entry.append(label, element('span', 'booth-group-count', String(count)))
        return entry
      }),
    )
    groupChoice.replaceChildren(
      ...entries.map(({ id, name, count }) => new Option(`${name} · ${countPages(count)}`, id)),
    )
  }

  function markGroup(): void {
    // The entries may just have been drawn anew.
    groups()
    const { group = '' } = filter
    for (const entry of navigation.querySelectorAll<HTMLElement>('.booth-group')) {
      entry.ariaPressed = String(entry.dataset.group === group)
    }
    groupChoice.value = group
  }

  function drawShows(): void {
    showChoice.replaceChildren(new Option(t('全部幻灯片'), ''), ...shows().map(({ id, name }) => new Option(name, id)))
    writeHidden($('#booth-show-field'), !shows().length)
  }

  function markShow(): void {
    const { showId } = chosen() ?? {}
    // A show the outline does not have falls back to the first entry; an unknown value would leave
    // the select blank.
    showChoice.value = shows().find(({ id }) => id === showId)?.id ?? ''
  }

  groupChoice.addEventListener('change', () => chooseGroup(groupChoice.value))
  navigation.addEventListener('keydown', event => moveInList(event, [...navigation.querySelectorAll('button')]))
  showChoice.addEventListener('change', () => {
    const state = chosen()
    if (state) chooseShow(showChoice.value, state)
  })
  // The lists are drawn before they are marked, since replacing the options of a select loses its
  // choice.
  for (const draw of [drawGroups, markGroup, drawShows, markShow]) drawn(draw)

  return {
    pages,
    reset() {
      filter.group = undefined
    },
    include(page) {
      // A group that holds the page stays. Otherwise the first group with the page is taken, and
      // if none has it the filter is cleared, which offers all pages.
      if (!pages().includes(page)) filter.group = groups().find(({ pages }) => pages.includes(page))?.id
    },
  }
}
