// What the console gives the playback assistant. `console/workspaces/assistant` fills it.

import type { CueContent, HymnContent, ScriptureContent } from '../common/flow-records.ts'
import type { HymnFormat } from '../common/frames/hymn.ts'
import type { Frame, LiveState } from '../common/frames/live-state.ts'
import type { DeckDetails, PresentationFrame } from '../common/frames/presentation.ts'
import type { DeliveryResult, Screens } from '../common/screens.ts'
import type { VerseDirectory } from '../common/ui-actions.ts'
import type { QuickFlow } from '../editor/surroundings.ts'
import type { StoredTask } from '../media/countdown.ts'
import type { BackgroundAudio } from '../media/records.ts'

/** How long the check of a cue may take: what passes it before the service must not be refused at its step. */
export const checkTimeoutMs = 12_000

export interface OutputReadiness {
  screens: string
  onAir: boolean
  /** Problems that stand in the way of the service. */
  blocking: number
  testing: boolean
  canTest: boolean
}

/** The check of the screens and of single cues before a service, and its test picture. */
export interface OutputChecks {
  inspect(options?: { refreshScreens?: boolean }): Promise<OutputReadiness>
  /** Changes whenever the output is set up in another way. */
  revision(): string
  /** Fails with the reason why the cue can't be shown on this machine. */
  checkItem(cue: CueContent, signal: AbortSignal, options?: { download?: boolean }): Promise<void>
  test(): Promise<string>
  stopTest(): Promise<void>
  /** Ends when the dialog of the displays has closed. */
  chooseDisplay(opener?: Element | null): Promise<void>
}

export type ScriptureCue = ScriptureContent & { title: string }
export type HymnCue = HymnContent & { title: string }

/** A frame to come back to, with its positions as they were. */
export type CapturedFrame = Frame & {
  frameId?: string
  /** Of a countdown: the version that was on the screens. */
  task?: StoredTask
}

/** Something to play, from a list or not. */
export type Playable = CueContent & { id?: string }

export interface PlayOptions {
  /** Given for a frame that only interrupts; it carries this mark. */
  interruption?: string
  /** What it interrupts. */
  original?: CapturedFrame
}

export interface AssistantOptions {
  screens: Screens
  outputChecks: OutputChecks
  /** The displays that are to show the frame and don't. */
  missingScreens(frame: LiveState): number[]
  /** The text on the screens is longer than they are. */
  isTextLong(): boolean
  /** Its end is still below them. */
  goesOnBelow(): boolean
  /** Scrolls it on by nearly a whole screen. */
  showTextBelow(): void
  /** The screens that have been unplugged, in words, when no other stands in for them; else nothing. */
  lostScreens(): string
  /** The page of a document that this session has shown last. */
  lastPage(): PresentationFrame | undefined
  /** People have seen something since the console was started, and the operator hasn't ended it. */
  sessionActive(): boolean
  /** The operator has ended the last service, and people have seen nothing since. */
  hasEnded(): boolean
  /** One line for any frame. */
  describe(frame: Frame): string

  searchScripture(query: string): ScriptureCue[]
  /** What was on the screens in this session, the newest first. */
  recentScripture(): ScriptureCue[]
  /** With its end moved by so many verses; nothing when there is none. */
  adjustScripture(cue: ScriptureCue, delta: 1 | -1): ScriptureCue | undefined
  scriptureDirectory: VerseDirectory
  searchHymns(query: string, format: HymnFormat, limit: number): Promise<HymnCue[]>

  /** Answers nothing for a cue that plays in the background. Fails with a message for the operator. */
  play(cue: Playable, options?: PlayOptions): Promise<DeliveryResult | undefined>
  restore(frame: CapturedFrame, options?: { resumeMedia?: boolean }): Promise<DeliveryResult>
  captureLive(): Promise<CapturedFrame>
  /** Fails with a message to show in the stage. */
  preview(cue: CueContent, stage: HTMLElement): Promise<void>
  releasePreview(stage: HTMLElement): void

  /** The page that the presentation workspace and the booth have selected. */
  getPresentation(): PresentationFrame | undefined
  selectPresentation(page: PresentationFrame): Promise<void>
  importPresentation(file: File, progress: (text: string) => void): Promise<DeckDetails>
  openQuickPage(opener: HTMLElement | null, flow: QuickFlow): void
  /** The documents that were on the screens, the newest first. */
  projectedDocuments(): string[]

  /** The sound that plays in the console. */
  audio: {
    state(): BackgroundAudio | undefined
    toggle(): Promise<void>
    stop(): void
    mute(): void
    /** From 0 to 1. */
    volume(value: number): void
  }

  /** Opens the drawer, and in it the assistant's panel. */
  openWorkbench(): void
  refreshMediaLibrary(): Promise<void>
  /** Documents, media and countdowns, after an import of a whole service. */
  refreshLibraries(): Promise<void>
}
