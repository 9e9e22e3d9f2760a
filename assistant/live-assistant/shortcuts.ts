// The pinned items: what every service needs, one click away.

import { type PinnableContent, readShortcuts, type Shortcut, shortcutKey } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { storage } from '../../common/storage.ts'
import { $ } from '../../common/ui-actions.ts'
import type { Assistant } from './assistant.ts'
import { normalize, shortcutSource } from './cues.ts'
import type { ShortcutOperations } from './operations.ts'
import { findRow } from './row-focus.ts'

/**
 * Copies just what the kind needs, under an id made anew at each call: a hymn keeps its state, a
 * countdown its task, the other kinds their mediaId. Two pins of one source thus differ in id, and
 * a duplicate is known by its source.
 */
function newShortcut(source: PinnableContent): Shortcut {
  const { title, duration } = source
  const common = { id: `shortcut:${crypto.randomUUID()}`, title, ...(duration !== undefined && { duration }) }
  if (source.kind === 'hymn') return { ...common, kind: 'hymn', state: source.state }
  if (source.kind === 'countdown') return { ...common, kind: 'countdown', task: source.task }
  return { ...common, kind: source.kind, mediaId: source.mediaId }
}

export function createShortcuts({ state, operations }: Assistant): ShortcutOperations {
  const search = $<HTMLInputElement>('#assistant-search')

  const rowButtons = (row: Element | null | undefined) => [
    ...(row?.querySelectorAll<HTMLButtonElement>('button:enabled') ?? []),
  ]

  // Returns false, with nothing written, while a save or a start is under way; a storage failure
  // rejects after the busy mark is lifted. `update` gets the list as stored now, not the one in
  // the state, so a pin that another window has added is kept.
  async function writeShortcuts(update: (items: Shortcut[]) => Shortcut[]): Promise<boolean> {
    if (state.saving || state.playing) return false
    operations.setBusy(true)
    try {
      state.shortcuts = await storage.write(async access => {
        const stored = readShortcuts(await access.get('preferences', shortcutKey, { files: false }))
        const next = update(stored)
        // A change is told by identity: to leave the list alone, `update` must return the very
        // array it was given. An equal copy would be written.
        if (next !== stored) access.put('preferences', shortcutKey, next)
        return next
      })
      return true
    } finally {
      operations.setBusy(false)
    }
  }

  return {
    listedShortcuts() {
      const { shortcuts, shortcutFilter, managingShortcuts } = state
      if (managingShortcuts) return shortcuts
      const text = normalize(search.value)
      return shortcuts.filter(
        ({ kind, title }) => (shortcutFilter === 'all' || kind === shortcutFilter) && normalize(title).includes(text),
      )
    },
    writeShortcuts,
    async addShortcut(source, { quiet = false } = {}) {
      const item = newShortcut(source)
      const isKnown = (items: Shortcut[]) => items.some(each => shortcutSource(each) === shortcutSource(item))
      const isWritten = await writeShortcuts(items => (isKnown(items) ? items : [item, ...items]))
      if (!isWritten) return false
      operations.forgetInsertion()
      // The new id is in the list if this call put it there. When the source was pinned before,
      // the older item has stayed under its own id.
      const isNew = state.shortcuts.some(({ id }) => id === item.id)
      if (!quiet) operations.feedback(isNew ? t('已固定到常用。') : t('此素材已固定。'))
      return true
    },
    async removeShortcut({ id }) {
      const position = state.shortcuts.findIndex(item => item.id === id)
      if (!(await writeShortcuts(items => items.filter(item => item.id !== id)))) return
      operations.renderNow()
      operations.feedback(t('已从常用移除。'))
      // The row that has taken its place goes on with the same work.
      const rows = document.querySelectorAll('#assistant-list > [data-item-id]')
      // If the last of three rows goes, position is 2 and two rows are left, so row 1 is taken.
      // With no rows the index is -1, which finds nothing, and the add button takes the focus.
      const next = rowButtons(rows[Math.min(position, rows.length - 1)]).at(-1)
      ;(next ?? $('#assistant-add-shortcut')).focus()
    },
    async moveShortcut({ id }, delta) {
      const isWritten = await writeShortcuts(items => {
        const from = items.findIndex(item => item.id === id)
        const neighbor = items[from + delta]
        // For A, B, C, moving C by -1 gives A, B, B and then A, C, B. An unknown id yields -1, and
        // -1 + 1 would find the first item, hence the test of `from`. Past either end the same
        // array goes back, so nothing is written.
        return from < 0 || !neighbor ? items : items.with(from, neighbor).with(from + delta, items[from]!)
      })
      // At an end of the list its button is of no more use.
      if (!isWritten || document.activeElement !== document.body) return
      rowButtons(findRow(id, $('#assistant-list')))[0]?.focus()
    },
  }
}
