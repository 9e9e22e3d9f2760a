// Live control of a song: screens, names of sections, credits and lyric style.

import type { HymnFrame } from '../common/frames/hymn.ts'
import type { Screens } from '../common/screens.ts'
import { whenChanged } from '../common/signals.ts'
import { $ } from '../common/ui-actions.ts'
import { openAppearance } from './hymn-live/appearance.ts'
import { setupCredits } from './hymn-live/credits.ts'
import { createOpenDialog } from './hymn-live/dialog.ts'
import { completeSong, createDraft, isLyricSong } from './hymn-live/draft.ts'
import { createPages } from './hymn-live/pages.ts'
import { setupSectionEditor } from './hymn-live/section-editor.ts'

export * from './section-notes.ts'

export interface HymnLiveOptions {
  screens: Screens
  getBase(): HymnFrame | undefined
  active(): boolean
  /** The preview shows the very screen that is live. */
  isLive(): boolean
  /** Puts what the preview shows on the screens. */
  send(): void
  canSend(): boolean
  /** The kit's colour field: the screens load this area as well, and have no kit. */
  enhanceTextColor(input: HTMLInputElement, label: string): void
}

export interface HymnLiveControls {
  /** The frame that the live controls would send; anything but a lyric song passes unchanged. */
  decorate<T extends HymnFrame | undefined>(song: T): T
  /** A song that is not being shown, with the look, credits and names that are stored for it. */
  complete<T extends HymnFrame>(song: T): T
  reset(): void
  /** The dialog of the song's lyric style; nothing without a song. */
  openAppearance(): void
}

export function createHymnLiveControls(options: HymnLiveOptions): HymnLiveControls {
  let forgetWork = () => {}
  const draft = createDraft(options.screens, options.getBase, () => forgetWork())
  const isShown = () => options.active() && isLyricSong(options.getBase())
  const { report } = createPages(options, draft, isShown)
  const openDialog = createOpenDialog(draft, report)
  const sectionEditor = setupSectionEditor(draft, report)
  forgetWork = () => {
    sectionEditor.close()
    report()
  }
  whenChanged(isShown, shown => {
    if (!shown) sectionEditor.close()
  })
  setupCredits(draft, openDialog)
  const showAppearance = () => openAppearance(draft, openDialog, options.enhanceTextColor)
  $('#hymn-style-edit').addEventListener('click', showAppearance)

  return {
    decorate(base) {
      if (!isLyricSong(base) || !draft.song) return base
      const { sections, lyricStyle, lyricPage, lyricCredits, lyricTitlePage } = draft.song
      return { ...base, sections, lyricStyle, lyricPage, lyricCredits, lyricTitlePage }
    },
    complete: completeSong,
    reset: draft.forget,
    openAppearance: showAppearance,
  }
}
