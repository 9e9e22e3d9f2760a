// What the program knows of a kind of content wherever it is shown: as a frame on the screens, and as a cue that waits
// for them.

import type { CueContent } from '../../common/flow-records.ts'
import type { FrameContent } from '../../common/frames/live-state.ts'
import type { DisplayRole } from '../../common/projection-status.ts'
import type { AssetReference, StorageSpace } from '../../common/storage.ts'
import type { PresentationRenderOptions } from '../../presentations/pages.ts'

type PageLinks = Pick<PresentationRenderOptions, 'navigate' | 'activateMedia' | 'activateTrigger'>

export interface DrawOptions extends PageLinks {
  /** In the console, where nobody is asked to start what the browser has refused to play. */
  preview?: boolean
  muted?: boolean
  /** What a cue has kept of its picture, for the case that the library has lost it. */
  picture?: AssetReference
}

/** A frame in words, for displays that show no scenes. */
export interface RoleText {
  title: string
  text: string
  /** What follows. */
  next: string
  /** The stage note of a song's section, for those who play. The speaker notes are `script`. */
  notes?: string
  /** The speaker notes of a slide, for the prompter. */
  script?: string
}

export interface FrameKind<Content extends FrameContent> {
  /** The answer, now or later, says whether the frame stands on the stage. */
  draw(stage: HTMLElement, frame: Content, options: DrawOptions & { takeStage: () => void }): boolean | Promise<boolean>
  /** What was there before stays on the stage until the drawing calls `takeStage`. */
  drawsOver?: true
  /** Gives back what a view holds besides its elements: files, players, timers. */
  release?(stage: HTMLElement): void
  /** Text that is too long for the screens is scrolled on them. */
  scrolls?: true
  /** The frame in one line. */
  label(frame: Content): string
  /** Fails when they can't be read. */
  words(frame: Content, role: DisplayRole): RoleText | Promise<RoleText>
  /** Calls once, when the words change by themselves. Answers how to end the waiting. */
  whenWordsChange?(frame: Content, changed: () => void): () => void
}

export interface CheckOptions {
  /** Score pages that are not on this machine may be fetched. */
  download?: boolean
}

export interface CueKind<Content> {
  /** Fails with the reason why the cue can't be shown on this machine. It only reads and decodes. */
  check(cue: Content & Pick<CueContent, 'title'>, signal: AbortSignal, options: CheckOptions): Promise<unknown>
  /** The record of the library is part of what the cue shows. One that carries all of it has no such records. */
  standsOn?(cue: Content, space: StorageSpace, key: string): boolean
}
