// The keys on the cards of pages and on the rows of groups.

import { $ } from '../../common/ui-actions.ts'
import { session } from '../given.ts'
import { editGroupPage, selectGroup, selectPage } from './choosing.ts'
import { itemOf, positionOf } from './list-items.ts'
import { openGroupMenu, openPageMenu } from './menus.ts'

/** The menu then opens beside what it belongs to. */
const noPoint = { clientX: 0, clientY: 0 }

const asksForMenu = ({ key, shiftKey }: KeyboardEvent): boolean => key === 'ContextMenu' || (key === 'F10' && shiftKey)

/** How far the key leads in a list of rows with that many columns; the ends are beyond every list. */
function distance(key: string, columns: number): number | undefined {
  // With 4 columns ArrowDown leads from index 2 to 6. A key that is not listed gives undefined,
  // which the callers take as not theirs.
  const distances: Record<string, number> = {
    ArrowLeft: -1,
    ArrowRight: 1,
    ArrowUp: -columns,
    ArrowDown: columns,
    Home: -Infinity,
    End: Infinity,
  }
  return distances[key]
}

export function setupPageKeys(): void {
  const pageList = $('#slide-page-list')
  const groupList = $('#slide-group-list')

  // Leaves alone what another listener has handled, and keys that belong to an input method while
  // it composes text.
  const isOurs = (event: KeyboardEvent) => !event.defaultPrevented && !event.isComposing && session.isReady()

  function neighbour(item: Element, key: string, columns: number): HTMLElement | undefined {
    const items = [...item.parentElement!.querySelectorAll<HTMLElement>(':scope > li')]
    const way = distance(key, columns)
    if (way === undefined) return undefined
    // An infinite way cannot be added to an index, so Home and End pick the first and last item
    // directly.
    if (!Number.isFinite(way)) return way < 0 ? items[0] : items.at(-1)
    // Past either end the index finds nothing: from the first item ArrowLeft asks for -1 and gets
    // undefined.
    return items[items.indexOf(item as HTMLElement) + way]
  }

  // Decides without acting yet. The returned function is what the key does; undefined leaves the
  // key to the browser.
  function pressOnPage(event: KeyboardEvent, item: HTMLElement): (() => void) | undefined {
    const { key, ctrlKey, metaKey, shiftKey } = event
    const position = positionOf(item)
    const press = (command: string) => () => {
      // The command buttons work on the current page, so the page of this card has to become
      // current before the click.
      if (position !== session.index) selectPage(position, true)
      $(command).click()
    }
    // Other combinations with Ctrl or Meta end here, so Ctrl+Home or Ctrl+Delete stays with the
    // browser.
    if (ctrlKey || metaKey) return key.toLowerCase() === 'd' && !shiftKey ? press('#slide-copy') : undefined
    if (asksForMenu(event)) return () => openPageMenu(position, noPoint)
    if (key === 'Delete' || key === 'Backspace') return press('#slide-remove')
    if (key === 'Enter' && session.viewingGroupPages) return () => editGroupPage(position)
    const { gridTemplateColumns } = getComputedStyle(pageList)
    // The computed style of a grid lists one width per column: "200px 200px 200px" gives 3. In the
    // rail the cards stand in one column.
    const columns = session.viewingGroupPages ? gridTemplateColumns.split(' ').length : 1
    if (distance(key, columns) === undefined) return undefined
    const target = neighbour(item, key, columns)
    // Returned even without a target, so that an arrow at the end of the list is still taken from
    // the browser and does not scroll.
    return () => {
      if (target) selectPage(positionOf(target), true)
    }
  }

  function pressOnGroup(event: KeyboardEvent, row: HTMLElement): (() => void) | undefined {
    const id = row.dataset.groupId!
    if (asksForMenu(event)) return () => openGroupMenu(id, noPoint)
    // The menu key works on the whole row, but arrows count only on the toggle, not on the move
    // and menu buttons beside it.
    const isOnToggle = event.target instanceof Element && event.target.matches('.slide-group-toggle')
    if (!isOnToggle || event.ctrlKey || event.metaKey || distance(event.key, 1) === undefined) return undefined
    const target = neighbour(row, event.key, 1)
    return () => {
      if (target) selectGroup(target.dataset.groupId!)
    }
  }

  const listen = (list: HTMLElement, pressOn: typeof pressOnPage) =>
    list.addEventListener('keydown', event => {
      const item = itemOf(event)
      const action = item && !event.altKey && isOurs(event) ? pressOn(event, item) : undefined
      if (!action) return
      event.preventDefault()
      action()
    })
  listen(pageList, pressOnPage)
  listen(groupList, pressOnGroup)
}
