// Pages and groups are put in order by dragging: a page onto another page or a group, a group onto another group.

import { $ } from '../../common/ui-actions.ts'
import type { Slide, SlideGroup } from '../../slides/types.ts'
import type { Editor } from '../types.ts'
import type { GroupChanges } from './group-changes.ts'
import { itemOf, positionOf } from './list-items.ts'
import { groupOf } from './page-label.ts'

export function setupDragging(editor: Editor, { movePageBefore }: GroupChanges): void {
  const { session } = editor
  const lists = [$('#slide-group-list'), $('#slide-page-list')]
  let draggedPage: Slide | undefined
  let draggedGroup: SlideGroup | undefined
  let marked: HTMLElement | undefined

  const groupAt = ({ dataset }: HTMLElement) => session.model?.groups?.find(({ id }) => id === dataset.groupId)
  const pageAt = (item: HTMLElement) => session.model?.slides[positionOf(item)]

  /** What letting go there does; nothing when it would change nothing. */
  function dropOn(item: HTMLElement | null): (() => void) | undefined {
    const page = draggedPage
    const group = draggedGroup
    if (!item || !session.isReady()) return undefined
    const { groupId } = item.dataset
    if (page && groupId !== undefined) {
      return groupOf(page) === groupId ? undefined : () => editor.operations.movePageToGroup(page, groupId)
    }
    if (page) {
      const target = pageAt(item)
      const isInPlace = target === page || session.model?.slides[positionOf(item) - 1] === page
      return target && !isInPlace ? () => movePageBefore(page, target) : undefined
    }
    const target = groupAt(item)
    if (!group || !target || target === group) return undefined
    return () => {
      const current = session.slide()
      session.change(() => {
        editor.operations.reorderGroup(group, session.model!.groups!.indexOf(target))
        editor.operations.finishGroupChange(current)
      })
    }
  }

  function mark(item?: HTMLElement): void {
    if (marked === item) return
    marked?.removeAttribute('data-drop-target')
    item?.setAttribute('data-drop-target', '')
    marked = item
  }

  function end(): void {
    draggedPage = draggedGroup = undefined
    mark()
  }

  for (const list of lists) {
    list.addEventListener('dragstart', event => {
      const item = itemOf(event)
      if (!item || !event.dataTransfer) return
      if (!session.isReady()) {
        event.preventDefault()
        return
      }
      draggedGroup = groupAt(item)
      draggedPage = draggedGroup ? undefined : pageAt(item)
      event.dataTransfer.effectAllowed = 'move'
      event.dataTransfer.setData('text/plain', draggedGroup ? 'group' : 'page')
    })
    list.addEventListener('dragover', event => {
      const item = itemOf(event)
      const drop = dropOn(item)
      mark(drop && item ? item : undefined)
      if (drop) event.preventDefault()
    })
    list.addEventListener('dragleave', ({ relatedTarget }) => {
      if (!(relatedTarget instanceof Node && list.contains(relatedTarget))) mark()
    })
    list.addEventListener('drop', event => {
      const drop = dropOn(itemOf(event))
      // The dragged element goes with the change, and never hears of the end.
      end()
      if (!drop) return
      event.preventDefault()
      drop()
    })
    list.addEventListener('dragend', end)
  }
}
