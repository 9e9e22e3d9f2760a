// The pinned items: what every service needs, one click away.

import { type PinnableContent, readShortcuts, type Shortcut, shortcutKey } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { change } from '../../common/signals.ts'
import { storage } from '../../common/storage.ts'
import { feedback, setBusy } from '../busy.ts'
import { type Direction, state } from '../state.ts'
import { sameSource } from './cues.ts'
import { forgetInsertion } from './undo.ts'

/**
 * Each call makes a new id, also for the same source. `addShortcut` relies on that to tell whether
 * its item was stored.
 */
function newShortcut(source: PinnableContent): Shortcut {
  const { title, duration } = source
  const common = { id: `shortcut:${crypto.randomUUID()}`, title, ...(duration !== undefined && { duration }) }
  if (source.kind === 'hymn') return { ...common, kind: 'hymn', state: source.state }
  if (source.kind === 'countdown') return { ...common, kind: 'countdown', task: source.task }
  return { ...common, kind: source.kind, mediaId: source.mediaId }
}

/**
 * Undefined on both sides for other kinds, so for them the source alone decides.
 */
const versionOf = (item: PinnableContent) => (item.kind === 'countdown' ? item.task.revision : undefined)

/** As it is now: a countdown plays as it was pinned, whatever was changed on it since. */
export const isPinned = (source: PinnableContent, items: readonly Shortcut[] = state.shortcuts): boolean =>
  items.some(item => sameSource(item, source) && versionOf(item) === versionOf(source))

/** False when something else was being written or started. */
export async function writeShortcuts(update: (items: Shortcut[]) => Shortcut[]): Promise<boolean> {
  if (state.saving || state.playing) return false
  setBusy(true)
  try {
    const shortcuts = await storage.write(async access => {
      // `update` works on what is stored, not on `state.shortcuts`, which another window may have
      // outdated.
      const stored = readShortcuts(await access.get('preferences', shortcutKey, { files: false }))
      const next = update(stored)
      // Compared by identity: an `update` that changes nothing must return the same array to avoid
      // a write.
      if (next !== stored) access.put('preferences', shortcutKey, next)
      return next
    })
    change(state, { shortcuts, managingShortcuts: state.managingShortcuts && shortcuts.length > 0 })
    return true
  } finally {
    // Also runs when the write throws; the error itself goes on to the caller.
    setBusy(false)
  }
}

export async function addShortcut(
  source: PinnableContent,
  { quiet = false }: { quiet?: boolean } = {},
): Promise<boolean> {
  const item = newShortcut(source)
  // A countdown pinned at another revision is replaced, and the new item comes first.
  const isWritten = await writeShortcuts(items =>
    isPinned(item, items) ? items : [item, ...items.filter(each => !sameSource(each, item))],
  )
  if (!isWritten) return false
  forgetInsertion()
  // When the item was pinned already, the list came back unchanged and the new id is not in it.
  const isNew = state.shortcuts.some(({ id }) => id === item.id)
  if (!quiet) feedback(isNew ? t('已固定到常用。') : t('此素材已固定。'))
  return true
}

export async function removeShortcut({ id }: Shortcut): Promise<boolean> {
  const isWritten = await writeShortcuts(items => items.filter(item => item.id !== id))
  if (isWritten) feedback(t('已从常用移除。'))
  return isWritten
}

export function moveShortcut({ id }: Shortcut, delta: Direction): Promise<boolean> {
  return writeShortcuts(items => {
    const from = items.findIndex(item => item.id === id)
    const neighbor = items[from + delta]
    // Moving B by -1 in A, B, C puts A at 1 and B at 0. At either end there is no neighbor, and
    // nothing is written. An unknown id needs its own check, as -1 + 1 would find the first item.
    return from < 0 || !neighbor ? items : items.with(from, neighbor).with(from + delta, items[from]!)
  })
}
