// Takes back the last insertion and the last removal.

import { t } from '../../common/i18n.ts'
import type { Assistant } from './assistant.ts'
import type { UndoOperations } from './operations.ts'
import { focusRow, focusView } from './row-focus.ts'

export function createUndo({ state, operations }: Assistant): UndoOperations {
  const undoState: UndoOperations['undoState'] = isBusy => {
    const { undoInsert, removed, owner, items, lastPlayed } = state
    // An insertion can be taken back in the list it was made in, while its cue is still there.
    // Once that cue is the position, the button stays but is disabled, just as `undoInsertion`
    // then does nothing.
    const isListed = undoInsert?.owner === owner.id && items.some(({ id }) => id === undoInsert.id)
    const isPlayed = undoInsert?.id === lastPlayed
    let insertion: 'hidden' | 'disabled' | 'enabled' = 'hidden'
    if (isListed) insertion = isPlayed || isBusy ? 'disabled' : 'enabled'
    return { insertion, removal: removed?.owner === owner.id }
  }

  return {
    undoState,
    async undoInsertion() {
      const { undoInsert } = state
      if (!undoInsert || undoInsert.id === state.lastPlayed) return
      // Looked up before the removal, because afterwards this index holds the cue that followed.
      // For the last of three it is 2, past the two that are left, and the final one takes the
      // focus.
      const position = state.items.findIndex(({ id }) => id === undoInsert.id)
      await operations.mutate(list => list.filter(({ id }) => id !== undoInsert.id), undoInsert.owner)
      if (state.insertionAnchor === undoInsert.id) state.insertionAnchor = undefined
      // Reached once `mutate` has succeeded. If it throws, say because the list was switched, the
      // insertion is still remembered.
      state.undoInsert = undefined
      operations.renderNow()
      operations.feedback(t('已撤销插入。'))
      // The button that was pressed is gone.
      const neighbor = state.items[position] ?? state.items.at(-1)
      const row = neighbor && operations.revealFlowItem(neighbor.id)
      if (row) focusRow(row)
      else focusView()
    },
    forgetInsertion() {
      state.undoInsert = undefined
      operations.render()
    },
    async undoRemoval() {
      const { removed } = state
      if (!removed) return
      // If the list has become shorter than `index`, the cue goes to its end. `mutate` keeps the
      // position at the earlier cue it fell back to, so `wasPosition` is needed to bring it back
      // to this one.
      const { item, index, owner, wasPosition } = removed
      await operations.mutate(
        list => (list.some(({ id }) => id === item.id) ? list : list.toSpliced(index, 0, item)),
        owner,
      )
      state.removed = undefined
      // Still on the screens: the next step would only show it again.
      if (wasPosition && operations.matches(item)) await operations.saveCursor(item, owner)
      operations.renderNow()
      operations.feedback(t('已恢复移除的项目。'))
      // The button that was pressed is gone.
      focusRow(operations.revealFlowItem(item.id))
    },
  }
}
