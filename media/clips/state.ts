// What the parts of the media workspace share: its state, the console's audio player, and what the console gives.
import type { VideoFrame } from '../../common/frames/media.ts'
import { t } from '../../common/i18n.ts'
import { followed } from '../../common/signals.ts'
import type { MediaItem, MediaList, MediaType } from '../records.ts'
import type { ConsoleAudio } from './audio-player.ts'
import type { MediaWorkspaceOptions } from './surroundings.ts'

interface MediaState {
  /** The shown type. */
  type: MediaType
  /** As this window last read or wrote them; absent until the first load. */
  lists: Readonly<Partial<Record<MediaType, MediaList>>>
  selected: MediaItem | undefined
  /** The id that was selected last, by type. */
  remembered: Readonly<Partial<Record<MediaType, string>>>
  queries: Readonly<Record<MediaType, string>>
  /** What the sounds that are shown are for. */
  purpose: string
  /** A list is being written; everything that changes one rests. */
  isBusy: boolean
  listFailed: boolean
  /** The film on the preview, as the console last gave it: the screens' while it is live. */
  liveVideo: VideoFrame | undefined
  repeatVideo: boolean
  /** Grows whenever a player has moved, which no other field tells. */
  moves: number
}

export const state = followed<MediaState>({
  type: 'audio',
  lists: {},
  selected: undefined,
  remembered: {},
  queries: { audio: '', video: '' },
  purpose: 'all',
  isBusy: false,
  listFailed: false,
  liveVideo: undefined,
  repeatVideo: false,
  moves: 0,
})

export let options: MediaWorkspaceOptions
export let audio: ConsoleAudio

export function giveMedia(given: MediaWorkspaceOptions, player: ConsoleAudio): void {
  options = given
  audio = player
}

export function playerMoved(): void {
  state.moves += 1
}

export function searchFor(text: string): void {
  state.queries = { ...state.queries, [state.type]: text }
}

export const currentItems = (): readonly MediaItem[] => state.lists[state.type]?.items ?? []

/** The film is on the screens. */
export function isOnAir(id: string): boolean {
  const shown = options.screens.shown()
  return shown?.kind === 'video' && shown.mediaId === id
}

/** Why the entry must stay in its list; empty when it may go. */
export function removalReason(id: string): string {
  if (audio.loadedId() === id && !audio.course().paused) return t('请先暂停音频再移除')
  return isOnAir(id) ? t('请先切换大屏内容或收起投影再移除') : ''
}
