// Pages and texts made from scripture, songs, files and notes.

import { t } from '../common/i18n.ts'
import { whenChanged } from '../common/signals.ts'
import { $ } from '../common/ui-actions.ts'
import { session } from './given.ts'
import { setupAddPages } from './insertion/add-pages.ts'
import { renderInsertKind } from './insertion/hide-panels.ts'
import { insertContent } from './insertion/insert-content.ts'
import { setupInsertPanel } from './insertion/insert-panel.ts'
import { currentChoice, renderInsertPicker, setupInsertPicker } from './insertion/insert-picker.ts'
import { setupMediaPages } from './insertion/media-pages.ts'
import { setupOutline } from './insertion/outline.ts'
import { findChoice } from './insertion/song-preview.ts'

/**
 * The session must have been given before this runs, since the watcher below reads it.
 */
export function setupInsertion(): void {
  setupAddPages()
  setupInsertPicker()
  const confirm = $<HTMLButtonElement>('#slide-insert-confirm')
  confirm.addEventListener('click', () => {
    // The choice is taken at the click, so a later change in the picker doesn't alter what is
    // being inserted.
    const choice = session.isReady() && !confirm.disabled ? currentChoice() : undefined
    if (!choice) return
    void insertContent(async () => {
      // Looks the choice up again, because the library may have changed since it was shown. The
      // text is the message for a choice that is gone.
      const { pages } = await findChoice(choice, t('所选内容已发生变化，请重新选择。'))
      // Songs load their pages here, after they have been confirmed.
      return typeof pages === 'function' ? pages() : pages
    })
  })
  setupOutline()
  setupMediaPages()
  setupInsertPanel()
  // Both renderings are repeated whenever the session becomes busy or free.
  whenChanged(
    () => session.busy,
    () => {
      renderInsertKind()
      renderInsertPicker()
    },
  )
}
