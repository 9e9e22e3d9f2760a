// Live control of a song: screens, cue labels, credits and lyric style.

import type { HymnFrame } from '../common/frames/hymn.ts'
import type { Screens } from '../common/screens.ts'
import { $ } from '../common/ui-actions.ts'
import { openAppearance } from './hymn-live/appearance.ts'
import { setupCredits } from './hymn-live/credits.ts'
import { setupCueEditor } from './hymn-live/cue-editor.ts'
import { createOpenDialog } from './hymn-live/dialog.ts'
import { completeSong, createDraft, isLyricSong } from './hymn-live/draft.ts'
import { createPages } from './hymn-live/pages.ts'

export { carryCues } from './song-cues.ts'

export interface HymnLiveOptions {
  screens: Screens
  getBase(): HymnFrame | undefined
  active(): boolean
  /** Shows the song in the preview. */
  change(): void
  /** Puts it on the screens, and then into the preview. */
  send(): void
  canSend(): boolean
}

export interface HymnLiveControls {
  /** The frame that the live controls would send; anything but a lyric song passes unchanged. */
  decorate<T extends HymnFrame | undefined>(song: T): T
  /** A song that is not being shown, with the look, credits and names that are stored for it. */
  complete<T extends HymnFrame>(song: T): T
  sync(): void
  syncProjection(state?: { onAir: boolean }): void
  reset(): void
  /** The dialog of the song's lyric style; nothing without a song. */
  openAppearance(): void
}

export function createHymnLiveControls(options: HymnLiveOptions): HymnLiveControls {
  const draft = createDraft(options.screens, () => {
    cueEditor.close()
    pages.report()
  })
  const pages = createPages(options, draft)
  const changed = (message = '') => {
    options.change()
    pages.report(message)
  }
  const openDialog = createOpenDialog(draft, changed)
  const cueEditor = setupCueEditor(draft, changed, pages.report)
  setupCredits(draft, openDialog)
  const showAppearance = () => openAppearance(draft, openDialog)
  $('#hymn-style-edit').addEventListener('click', showAppearance)

  return {
    decorate(base) {
      if (!isLyricSong(base)) return base
      draft.take(base)
      const { sections, lyricStyle, lyricPage, lyricCredits, lyricTitlePage } = draft.song!
      return { ...base, sections, lyricStyle, lyricPage, lyricCredits, lyricTitlePage }
    },
    complete: completeSong,
    sync() {
      const base = options.getBase()
      const isShown = options.active() && isLyricSong(base)
      if (isShown) draft.take(base)
      else cueEditor.close()
      pages.sync(isShown)
    },
    syncProjection: pages.syncProjection,
    reset: draft.forget,
    openAppearance: showAppearance,
  }
}
