// A list of any length. All its rows stand in the page from the start, with what keys, screen readers and a search in
// the page find them by. What else they show is made when they come near the view.
import { element, keepAction } from './dom.ts'

/** Made at once: else a list would open with bare names. */
const firstRows = 20

export interface LongListOptions {
  /** Makes the rest of a row, once. */
  complete(row: HTMLElement): void
  /** So many rows are laid out together. */
  groupSize?: number
  /** Of the elements that hold so many rows each. */
  groupClass?: string
}

export interface LongList {
  /** Shows these rows, in this order. The list stays scrolled as it is, and the focus on the same action. */
  show(rows: readonly HTMLElement[]): void
}

export function createLongList(
  list: HTMLElement,
  { complete, groupSize = 20, groupClass = 'rows' }: LongListOptions,
): LongList {
  const completed = new WeakSet<HTMLElement>()
  /** The groups that the browser lays out. */
  const near = new WeakSet<EventTarget>()
  let shown: readonly HTMLElement[] = []

  function completeRows(rows: Iterable<HTMLElement>): void {
    for (const row of rows) {
      if (completed.has(row)) continue
      completed.add(row)
      complete(row)
    }
  }

  const rowsOf = (group: Element) => group.children as HTMLCollectionOf<HTMLElement>

  function addGroup(): HTMLElement {
    const group = element('div', `${groupClass} row-group`)
    group.role = 'none'
    group.addEventListener('contentvisibilityautostatechange', event => {
      // Rows may have states of their own.
      if (event.target !== group) return
      if ((event as ContentVisibilityAutoStateChangeEvent).skipped) near.delete(group)
      else {
        near.add(group)
        completeRows(rowsOf(group))
      }
    })
    return group
  }

  /** Only what stands elsewhere is moved. */
  function fill(group: HTMLElement, rows: readonly HTMLElement[]): void {
    for (const [place, row] of rows.entries()) {
      const there = rowsOf(group)[place] ?? null
      if (there === row) continue
      if (row.isConnected && group.isConnected) group.moveBefore(row, there)
      else group.insertBefore(row, there)
    }
    group.style.setProperty('--rows', String(rows.length))
    if (near.has(group)) completeRows(rows)
  }

  function place(rows: readonly HTMLElement[]): void {
    const wanted = new Set(rows)
    for (const row of shown) if (!wanted.has(row)) row.remove()
    shown = rows
    completeRows(rows.slice(0, firstRows))
    const groups = Math.ceil(rows.length / groupSize)
    for (let index = 0; index < groups; index += 1) {
      const group = (list.children[index] as HTMLElement | undefined) ?? addGroup()
      fill(group, rows.slice(index * groupSize, (index + 1) * groupSize))
      if (!group.isConnected) list.append(group)
    }
    while (list.children.length > groups) list.lastElementChild!.remove()
  }

  return { show: rows => keepAction(list, () => place(rows)) }
}
