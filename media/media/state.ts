// What the parts of the media workspace share: its state, the console's audio player, and each other's calls.
import type { VideoFrame } from '../../common/frames/media.ts'
import type { MediaItem, MediaList, MediaType } from '../records.ts'
import type { ConsoleAudio } from './audio-player.ts'
import type { MediaWorkspaceOptions } from './surroundings.ts'

export interface MediaState {
  /** The shown type. */
  type: MediaType
  /** As this window last read or wrote them; absent until the first load. */
  lists: Readonly<Partial<Record<MediaType, MediaList>>>
  selected: MediaItem | undefined
  /** The id that was selected last, by type. */
  remembered: Partial<Record<MediaType, string>>
  queries: Record<MediaType, string>
  /** A list is being written; everything that changes one rests. */
  isBusy: boolean
  listFailed: boolean
  /** The film on the preview, as the console last gave it: the screens' while it is live. */
  liveVideo: VideoFrame | undefined
  repeatVideo: boolean
}

/** Filled whole by `createMediaWorkspace`. */
export interface MediaCalls {
  /** Draws the workspace anew. */
  render(): void
  /** What moves with the playback: badges, texts, sliders. */
  refresh(): void
  report(text: string, state?: 'working' | 'error' | ''): void
  /** Settles when a chosen sound is loaded, or was overtaken by another one. */
  select(item: MediaItem | undefined): Promise<void>
  /**
   * Writes the shown list with this sequence of entries; `added` are the new ones' files by id, `skipped` names of
   * files that were not accepted. Answers nothing while another update runs, else whether it succeeded.
   */
  updateItems(
    items: readonly MediaItem[],
    added?: readonly (readonly [id: string, file: File])[],
    removed?: readonly string[],
    skipped?: readonly string[],
  ): Promise<boolean | undefined>
  /** Why the entry must stay in its list; empty when it may go. */
  removalReason(id: string): string
  requestRemoval(item: MediaItem): void
  /** `moveFocus` also brings the keyboard back to where the panel was opened. */
  closeRemoval(moveFocus?: boolean): void
  closeRename(moveFocus?: boolean): void
  savePlayback(): void
}

export interface MediaContext {
  options: MediaWorkspaceOptions
  state: MediaState
  audio: ConsoleAudio
  calls: MediaCalls
}

export const currentItems = ({ type, lists }: MediaState): readonly MediaItem[] => lists[type]?.items ?? []

/** The film is on the screens. */
export function isOnAir({ screens }: MediaWorkspaceOptions, id: string): boolean {
  const shown = screens.shown()
  return shown?.kind === 'video' && shown.mediaId === id
}
