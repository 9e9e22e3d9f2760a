// Pages and groups are put in order by dragging: a page between two others or onto a group, a group onto another group.

import { $ } from '../../common/ui-actions.ts'
import type { Slide, SlideGroup } from '../../slides/types.ts'
import { session } from '../given.ts'
import { gapAt } from './card-gaps.ts'
import { finishGroupChange, movePageBeside, movePageToGroup, reorderGroup } from './group-changes.ts'
import { itemOf, positionOf } from './list-items.ts'
import { groupOf } from './page-label.ts'

/** What letting go does, and what shows it: a group, or the side of a card. */
interface Drop {
  item: HTMLElement
  side?: string
  run(): void
}

export function setupDragging(): void {
  const groupList = $('#slide-group-list')
  const pageList = $('#slide-page-list')
  // Set at the start of a drag and cleared by end. At most one of the two is set, which tells
  // dropOnGroup what is being moved.
  let draggedPage: Slide | undefined
  let draggedGroup: SlideGroup | undefined
  let marked: HTMLElement | undefined

  const groupAt = ({ dataset }: HTMLElement) => session.model?.groups?.find(({ id }) => id === dataset.groupId)
  const pageAt = (item: HTMLElement) => session.model?.slides[positionOf(item)]

  function dropBetween(page: Slide, event: DragEvent): Drop | undefined {
    const gap = gapAt(pageList, event)
    const target = gap && pageAt(gap.card)
    if (!gap || !target || target === page) return undefined
    const { card: item, isAfter, side } = gap
    // The neighbour on the side of the gap is the dragged page itself: with a1 a2, dropping a1
    // before a2 would change nothing, so no gap is offered.
    const isInPlace = session.model?.slides[positionOf(item) + (isAfter ? 1 : -1)] === page
    return isInPlace ? undefined : { item, side, run: () => movePageBeside(page, target, isAfter) }
  }

  function dropOnGroup(item: HTMLElement): Drop | undefined {
    // Kept in constants because the drop handler calls end, which clears the shared variables,
    // before it calls run.
    const page = draggedPage
    const group = draggedGroup
    const { groupId = '' } = item.dataset
    if (page) {
      if (groupOf(page) === groupId) return undefined
      return { item, run: () => movePageToGroup(page, groupId) }
    }
    const target = groupAt(item)
    if (!group || !target || target === group) return undefined
    const run = () => {
      // Read before the groups change their order, so that the same page stays current.
      const current = session.slide()
      session.change(() => {
        // The dragged group takes the place that the target had: in a b c, dropping c on a gives c
        // a b, and dropping a on c gives b c a.
        reorderGroup(group, session.model!.groups!.indexOf(target))
        finishGroupChange(current)
      })
    }
    return { item, run }
  }

  /** Nothing where letting go would change nothing. */
  function dropAt(event: DragEvent): Drop | undefined {
    if (!session.isReady()) return undefined
    // currentTarget is the list that is listening, whatever element the pointer is over. A group
    // dragged over the pages finds no drop.
    if (event.currentTarget === pageList) return draggedPage && dropBetween(draggedPage, event)
    const item = itemOf(event)
    return item ? dropOnGroup(item) : undefined
  }

  function mark(drop?: Drop): void {
    // The attribute is removed only when the item changes. Moving from one side of a card to the
    // other just overwrites its value.
    if (marked !== drop?.item) marked?.removeAttribute('data-drop-target')
    marked = drop?.item
    marked?.setAttribute('data-drop-target', drop?.side ?? '')
  }

  function end(): void {
    draggedPage = draggedGroup = undefined
    mark()
  }

  for (const list of [groupList, pageList]) {
    list.addEventListener('dragstart', event => {
      const item = itemOf(event)
      if (!item || !event.dataTransfer) return
      if (!session.isReady()) {
        event.preventDefault()
        return
      }
      draggedGroup = groupAt(item)
      // A group is looked for first, and the item counts as a page only if there is none.
      draggedPage = draggedGroup ? undefined : pageAt(item)
      event.dataTransfer.effectAllowed = 'move'
      event.dataTransfer.setData('text/plain', draggedGroup ? 'group' : 'page')
    })
    list.addEventListener('dragover', event => {
      const drop = dropAt(event)
      mark(drop)
      // The browser refuses a drop unless dragover is cancelled, so the drop event comes only
      // where a change is possible.
      if (drop) event.preventDefault()
    })
    list.addEventListener('dragleave', ({ relatedTarget }) => {
      // The event also fires on the way from one child to another. The mark goes only when the
      // pointer has really left the list.
      if (!(relatedTarget instanceof Node && list.contains(relatedTarget))) mark()
    })
    list.addEventListener('drop', event => {
      // Has to come before end, which forgets what was dragged.
      const drop = dropAt(event)
      // The dragged element goes with the change, and never hears of the end.
      end()
      if (!drop) return
      event.preventDefault()
      drop.run()
    })
    // Also clears the mark when the drag is given up without a drop.
    list.addEventListener('dragend', end)
  }
}
