// Takes back the last insertion and the last removal.

import type { Cue } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { change } from '../../common/signals.ts'
import { feedback, ownerId } from '../busy.ts'
import { state } from '../state.ts'
import { matches, saveCursor } from './position.ts'
import { mutate } from './store.ts'

/** Whether each is offered, and can be taken. */
export function undoState(isBusy: boolean): { insertion: 'hidden' | 'disabled' | 'enabled'; removal: boolean } {
  const { undoInsert, removed, owner, items, lastPlayed } = state
  const isListed = undoInsert?.owner === owner.id && items.some(({ id }) => id === undoInsert.id)
  const isPlayed = undoInsert?.id === lastPlayed
  let insertion: 'hidden' | 'disabled' | 'enabled' = 'hidden'
  if (isListed) insertion = isPlayed || isBusy ? 'disabled' : 'enabled'
  return { insertion, removal: removed?.owner === owner.id }
}

/** Answers what stands in its place then. */
export async function undoInsertion(): Promise<Cue | undefined> {
  const { undoInsert } = state
  if (!undoInsert || undoInsert.id === state.lastPlayed) return undefined
  const position = state.items.findIndex(({ id }) => id === undoInsert.id)
  await mutate(list => list.filter(({ id }) => id !== undoInsert.id), undoInsert.owner)
  const { insertionAnchor, items } = state
  change(state, {
    insertionAnchor: insertionAnchor === undoInsert.id ? undefined : insertionAnchor,
    undoInsert: undefined,
  })
  feedback(t('已撤销插入。'))
  return items[position] ?? items.at(-1)
}

/** For messages about another item: the button stands beside them, and would take out one that they don't name. */
export function forgetInsertion(): void {
  state.undoInsert = undefined
}

/** It can be taken back. */
export async function removeCue({ id }: Cue, index: number): Promise<boolean> {
  const owner = ownerId()
  const item = state.items.find(cue => cue.id === id)
  const { removed, lastPlayed } = state
  // Known before the list is free again: else a document that was looked at takes the place of an emptied one.
  if (item) state.removed = { item, index, owner, wasPosition: lastPlayed === id }
  try {
    await mutate(list => list.filter(cue => cue.id !== id), owner)
  } catch (error) {
    state.removed = removed
    throw error
  }
  if (!item || owner !== ownerId()) return false
  feedback(t('已从清单移除，原素材仍保留。'))
  return true
}

/** Answers what is back. */
export async function undoRemoval(): Promise<Cue | undefined> {
  const { removed } = state
  if (!removed) return undefined
  const { item, index, owner, wasPosition } = removed
  await mutate(list => (list.some(({ id }) => id === item.id) ? list : list.toSpliced(index, 0, item)), owner)
  state.removed = undefined
  // Still on the screens: the next step would only show it again.
  if (wasPosition && matches(item)) await saveCursor(item, owner)
  feedback(t('已恢复移除的项目。'))
  return item
}
