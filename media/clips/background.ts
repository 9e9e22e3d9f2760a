// Background audio for the playback assistant: a cue's file plays in the console while the screens keep their frame.
import { t } from '../../common/i18n.ts'
import { storage } from '../../common/storage.ts'
import type { AudioCue, BackgroundAudio } from '../records.ts'
import { listMedia, loadDefaultLists } from './lists.ts'
import { audio, playerMoved, state } from './state.ts'
import { savePlayback } from './status.ts'

export function createBackground() {
  const { element } = audio
  let backgroundTitle = ''
  /** Two cues at once would change the same list, and the library takes one of them. */
  let keeping: Promise<unknown> = Promise.resolve()

  return {
    /** An overtaken call settles without a sound: what came after it was meant. */
    async playBackground(cue: AudioCue): Promise<void> {
      const isNewest = audio.begin()
      const wasSilenced = audio.watchSilence()
      backgroundTitle = cue.title
      const stored = await storage.get('mediaFiles', cue.mediaId)
      const file = stored instanceof Blob ? stored : cue.file
      if (!file) throw new Error(t('找不到音频文件，请重新导入。'))
      const kept = keeping.then(async () => {
        // The library keeps the cue's file and lists it, so that it is found there later.
        const { mediaId: id, title, duration } = cue
        await listMedia('audio', { id, title, duration, file })
        state.lists = await loadDefaultLists()
      })
      keeping = kept.catch(() => {})
      await kept
      if (!isNewest()) return
      if (audio.loadedId() !== cue.mediaId || element.error) audio.load(cue.mediaId, file)
      if (element.ended) element.currentTime = 0
      if (!wasSilenced()) await audio.play()
      playerMoved()
    },
    pauseAudio: audio.silence,
    backgroundState(): BackgroundAudio | undefined {
      const id = audio.loadedId()
      if (!id) return undefined
      const entry = state.lists.audio?.items.find(item => item.id === id)
      return { id, title: entry?.title || backgroundTitle || t('音频'), ...audio.course() }
    },
    async toggleBackground(): Promise<void> {
      if (!audio.loadedId()) return
      if (element.paused) await audio.play()
      else element.pause()
    },
    stopBackground(): void {
      audio.begin()
      audio.release()
      // Nothing loads it any more: a click in the list does.
      if (state.type === 'audio') state.selected = undefined
    },
    backgroundVolume(value: number): void {
      element.volume = Math.min(1, Math.max(0, value))
      savePlayback()
      playerMoved()
    },
  }
}
