// What the media workspace is given and what it answers.
import type { VideoFrame } from '../../common/frames/media.ts'
import type { Screens } from '../../common/screens.ts'
import type { AudioCue, BackgroundAudio, MediaItem, MediaType } from '../records.ts'

export interface MediaWorkspaceOptions {
  /** Says which film is live, and which file the screens still need. */
  screens: Screens
  renderIcon(element: Element, name: string): void
  /** Moves the selected film, on the screens while it is there, else in the preview. */
  videoCommand(action: 'seek' | 'toggle' | 'loop', value?: number | boolean): void
  preview: HTMLElement
  /** Leads to the media workspace, and there to the sound that plays. */
  openAudio(): void
}

export interface MediaWorkspace {
  /** Reads the lists once. */
  open(): Promise<void>
  focusAudio(): void
  /** The selected film as a frame; without its playback. */
  current(): VideoFrame | undefined
  selection(): { type: MediaType; item: MediaItem | undefined }
  /** Selects the film also where the list has lost it. */
  selectVideo(state: VideoFrame): void
  /** Reads the lists again after another part of the console has written them. */
  refreshLibrary(): Promise<void>
  /** The state of the film that the preview shows. */
  sync(state: VideoFrame | undefined): void
  refreshProgress(): void

  /** Other sound takes over; the file stays loaded. */
  pauseAudio(): void
  playBackground(cue: AudioCue): Promise<void>
  backgroundState(): BackgroundAudio | undefined
  toggleBackground(): Promise<void>
  muteBackground(): void
  stopBackground(): void
  /** From 0 to 1. */
  backgroundVolume(value: number): void
}
