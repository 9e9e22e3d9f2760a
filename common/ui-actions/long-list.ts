// A list of any length. All its rows stand in the page from the start, with what keys, screen readers and a search in
// the page find them by. What else they show is made when they come near the view.
import { element } from './dom.ts'
import { keepAction } from './focus.ts'

/** Made at once: else a list would open with bare names. */
const firstRows = 20
/** Rows are made when they are so far from the view, in whatever scrolls them. */
const nearView = '400px 0px'

export interface LongRow {
  readonly element: HTMLElement
  /** Makes the rest of the row. Called once. */
  complete(): void
}

interface LongListOptions {
  /** So many rows are laid out together. */
  groupSize?: number
  /** Of the elements that hold so many rows each. */
  groupClass?: string
}

export interface LongList {
  /** Shows these rows, in this order. The list stays scrolled as it is, and the focus on the same action. */
  show(rows: readonly LongRow[]): void
}

interface Group {
  element: HTMLElement
  rows: readonly LongRow[]
  isNear: boolean
}

export function createLongList(
  list: HTMLElement,
  { groupSize = 20, groupClass = 'rows' }: LongListOptions = {},
): LongList {
  const completed = new WeakSet<LongRow>()
  const groups: Group[] = []
  const sight = new IntersectionObserver(
    entries => {
      for (const { target, isIntersecting } of entries) {
        const group = groups.find(({ element }) => element === target)
        if (!group) continue
        group.isNear = isIntersecting
        if (isIntersecting) completeRows(group.rows)
      }
    },
    { scrollMargin: nearView },
  )

  function completeRows(rows: readonly LongRow[]): void {
    for (const row of rows) {
      if (completed.has(row)) continue
      completed.add(row)
      row.complete()
    }
  }

  function addGroup(): Group {
    const group: Group = { element: element('div', `${groupClass} row-group`), rows: [], isNear: false }
    group.element.role = 'none'
    groups.push(group)
    sight.observe(group.element)
    return group
  }

  /** Only what stands elsewhere is moved. */
  function fill(group: Group, rows: readonly LongRow[]): void {
    const place = group.element
    for (const [index, { element }] of rows.entries()) {
      const there = place.children[index] ?? null
      if (there === element) continue
      if (element.isConnected && place.isConnected) place.moveBefore(element, there)
      else place.insertBefore(element, there)
    }
    if (rows.length !== group.rows.length) place.style.setProperty('--rows', String(rows.length))
    group.rows = rows
    if (group.isNear) completeRows(rows)
  }

  function place(rows: readonly LongRow[]): void {
    const wanted = new Set(rows.map(({ element }) => element))
    for (const { element } of groups.flatMap(group => group.rows)) if (!wanted.has(element)) element.remove()
    completeRows(rows.slice(0, firstRows))
    const count = Math.ceil(rows.length / groupSize)
    for (let index = 0; index < count; index += 1) {
      const group = groups[index] ?? addGroup()
      fill(group, rows.slice(index * groupSize, (index + 1) * groupSize))
      if (!group.element.isConnected) list.append(group.element)
    }
    for (const { element } of groups.splice(count)) {
      sight.unobserve(element)
      element.remove()
    }
  }

  return { show: rows => keepAction(list, () => place(rows)) }
}
