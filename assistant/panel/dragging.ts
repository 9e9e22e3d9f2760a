// Dragging cues and whole sections to another place of the list.

import { controlsBusy, guarded } from '../busy.ts'
import { type FlowSection, flowSections, overlaps, type Span } from '../list/play-order.ts'
import { reorderFlowSection } from '../list/reordering.ts'
import { state } from '../state.ts'

/** The row that is dragged: a cue's, or with `deck` that of a section, known by its first cue. */
interface DragSource {
  id: string
  deck: boolean
}

/** Where the drop leads in the list as it is then: to the row's cue, or to the section that it belongs to. */
type ResolveTarget = (sections: readonly FlowSection[], isSection: boolean) => Span | undefined

let dragged: DragSource | undefined
let marked: HTMLElement | undefined

/** A line shows at which edge of the row the dragged one would come to stand. */
function mark(node?: HTMLElement, edge?: 'before' | 'after'): void {
  if (marked) delete marked.dataset.drop
  marked = node
  if (node && edge) node.dataset.drop = edge
}

function findMove({ id, deck }: DragSource, resolveTarget: ResolveTarget): { moving: Span; target: Span } | undefined {
  const sections = flowSections(state.items, state.owner.deckId)
  const start = state.items.findIndex(cue => cue.id === id)
  const moving = deck ? sections.find(section => section.start === start) : { start, end: start }
  const target = resolveTarget(sections, deck)
  return start < 0 || !moving || !target || overlaps(moving, target) ? undefined : { moving, target }
}

export function mountFlowDrag(node: HTMLElement, source: DragSource): void {
  // The redraw that follows lets it be dragged, unless the assistant is busy.
  node.dataset.drags = ''
  node.addEventListener('dragstart', event => {
    if (event.target !== node || !event.dataTransfer) return
    dragged = source
    event.dataTransfer.setData('text/plain', source.id)
    event.dataTransfer.effectAllowed = 'move'
  })
  // On the row itself: when a redraw has taken it away, nothing else hears of the end.
  node.addEventListener('dragend', () => {
    dragged = undefined
    mark()
  })
}

export function mountFlowDrop(node: HTMLElement, resolveTarget: ResolveTarget): void {
  node.addEventListener('dragover', event => {
    if (!dragged) return
    event.preventDefault()
    if (event.dataTransfer) event.dataTransfer.dropEffect = 'move'
    const move = findMove(dragged, resolveTarget)
    const isWhole = move && move.target.end > move.target.start
    const place = isWhole ? (node.closest<HTMLElement>('.deck-row') ?? node) : node
    if (!move) mark()
    else if (place !== marked) mark(place, move.moving.start < move.target.start ? 'after' : 'before')
  })
  node.addEventListener('dragleave', ({ relatedTarget }) => {
    if (!node.contains(relatedTarget as Node | null)) mark()
  })
  node.addEventListener('drop', event => {
    if (!dragged) return
    event.preventDefault()
    event.stopPropagation()
    const move = findMove(dragged, resolveTarget)
    dragged = undefined
    mark()
    if (!move || controlsBusy()) return
    const { moving, target } = move
    void guarded(() => reorderFlowSection(moving, target, moving.start < target.start))
  })
}
