// The console's own player for sounds. It plays in every mode, never on the screens, and serves the media
// workspace as well as the playback assistant.
import { t } from '../../common/i18n.ts'
import { serviceDay } from '../../common/service-day.ts'
import { followed } from '../../common/signals.ts'
import { localState, readLocal } from '../../common/storage.ts'
import { disposeMedia } from './player.ts'

const playbackKey = 'hanxing-media-playback-v1'

interface PlaybackSettings {
  audioLoop: boolean
  videoLoop: boolean
  /** 0 to 1. */
  volume: number
  muted: boolean
  /** The service at which it was made loud or silent. Silence ends with it. None where this was written elsewhere. */
  day?: number
}

export function readPlaybackSettings(): PlaybackSettings {
  const stored = readLocal<Partial<Record<keyof PlaybackSettings, unknown>>>(playbackKey, {})
  const { audioLoop, videoLoop, volume, muted, day } = stored
  const isVolume = typeof volume === 'number' && volume >= 0 && volume <= 1
  return {
    audioLoop: audioLoop === true,
    videoLoop: videoLoop === true,
    volume: isVolume ? volume : 1,
    muted: muted === true,
    day: typeof day === 'number' ? day : undefined,
  }
}

/** Nobody hears it, also while it plays. */
export const isSilent = ({ muted, volume }: { muted?: boolean; volume?: number }): boolean =>
  muted === true || volume === 0

export interface ConsoleAudio {
  readonly element: HTMLAudioElement
  /** Media id of the loaded file. Can be followed, and so can its course. */
  loadedId(): string | undefined
  course(): Pick<HTMLAudioElement, 'paused' | 'ended' | 'volume' | 'muted'>
  /** Begins something new; an older load or call then finds itself overtaken. */
  begin(): () => boolean
  /** Takes the place of the loaded file; never starts to play. */
  load(id: string, file: Blob): void
  release(): void
  isPlaying(): boolean
  /** Fails with a sentence when the file can't be played. */
  play(): Promise<void>
  /** Other sound takes over. What was about to play has watched for it. */
  silence(): void
  /** Answers the question whether other sound has taken over since this call. */
  watchSilence(): () => boolean
  /** Fails when the settings can't be stored. */
  save(videoLoop: boolean): void
}

export function createConsoleAudio(): ConsoleAudio {
  const element = document.createElement('audio')
  const { audioLoop, videoLoop, volume, muted, day: silentSince } = readPlaybackSettings()
  element.preload = 'metadata'
  element.loop = audioLoop
  element.volume = volume
  element.muted = muted
  let day = silentSince ?? serviceDay()
  element.addEventListener('volumechange', () => {
    day = serviceDay()
  })
  endSilence()
  if (silentSince === undefined && isSilent(element)) {
    try {
      // Else it would come back at every service.
      save(videoLoop)
    } catch {
      // It holds for this one all the same.
    }
  }
  // In the page, where a reload for another language finds that something plays.
  element.hidden = true
  document.body.append(element)

  const player = followed<{ loaded?: { id: string; url: string }; events: number }>({ loaded: undefined, events: 0 })
  for (const event of ['play', 'pause', 'ended', 'volumechange']) {
    element.addEventListener(event, () => {
      player.events += 1
    })
  }
  let begun = 0
  let silences = 0

  /** Who plays music at the next service doesn't look for why nobody hears it. */
  function endSilence(): void {
    if (day === serviceDay()) return
    element.muted = false
    element.volume ||= 1
  }

  function save(videoLoop: boolean): void {
    const { loop, volume, muted } = element
    localState.setItem(playbackKey, JSON.stringify({ audioLoop: loop, videoLoop, volume, muted, day }))
  }

  function release(): void {
    if (player.loaded) disposeMedia(element, player.loaded.url)
    player.loaded = undefined
  }

  return {
    element,
    loadedId: () => player.loaded?.id,
    course() {
      void player.events
      const { paused, ended, volume, muted } = element
      return { paused, ended, volume, muted }
    },
    begin() {
      const own = ++begun
      return () => own === begun
    },
    load(id, file) {
      release()
      const url = URL.createObjectURL(file)
      element.src = url
      player.loaded = { id, url }
    },
    release,
    isPlaying: () => player.loaded !== undefined && !element.paused,
    async play() {
      // The console may have been left open since.
      endSilence()
      try {
        await element.play()
      } catch (error) {
        // A pause or another file in the meantime is no failure.
        if ((error as DOMException).name === 'AbortError') return
        throw new Error(t('无法播放音频，请检查文件格式。'))
      }
    },
    silence() {
      silences++
      element.pause()
    },
    watchSilence() {
      const before = silences
      return () => silences !== before
    },
    save,
  }
}
