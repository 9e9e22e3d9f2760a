// The music of a countdown. It sounds in the console alone, from the moment at which a screen shows the run until
// its time is up, and waits while the countdown is paused or no screen shows it.
import { type LiveState, uncovered } from '../../common/frames/live-state.ts'
import type { CountdownFrame } from '../../common/frames/media.ts'
import { t } from '../../common/i18n.ts'
import { followed } from '../../common/signals.ts'
import { element } from '../../common/ui-actions.ts'
import { disposeMedia } from '../clips.ts'
import { countdownIsActive } from './timing.ts'
import { builtInTrack } from './tracks.ts'
import { type Attachment, readAttachment } from './versions.ts'

export interface CountdownSound {
  /** The run of this frame may sound; the next `sync` starts it. */
  arm(state: CountdownFrame, task: { soundtrack?: Attachment }): void
  sync(state: LiveState | undefined, connected: boolean, beforePlay?: () => void): void
  stop(): void
  enabled(): boolean
}

interface Run {
  id: string | undefined
  track?: Blob
  /** The operator's own file comes from the library. */
  isReading: boolean
}

const runIdOf = ({ runId, frameId }: CountdownFrame & { frameId?: string }) => runId ?? frameId

export function createCountdownSound(report: (message: string) => void): CountdownSound {
  const player = element('audio')
  player.loop = true
  // In the page, where others can see that something plays.
  player.hidden = true
  document.body.append(player)

  const sound = followed<{ armed?: Run }>({ armed: undefined })
  let source: string | undefined
  let endAt: number | undefined
  let endTimer: ReturnType<typeof setTimeout> | undefined
  /** Counts the starts and pauses: what comes of a start that another one has followed is old. */
  let attempts = 0
  let isStarting = false
  /** Starts what had to wait for its file. */
  let syncAgain = () => {}

  /** The music stays where it is and can go on from there. */
  function suspend(): void {
    clearTimeout(endTimer)
    endAt = undefined
    attempts += 1
    isStarting = false
    player.onerror = null
    // Without a source it would begin to look for one, and each frame on the screens ends what sounds.
    if (!player.paused) player.pause()
  }

  function stop(): void {
    sound.armed = undefined
    syncAgain = () => {}
    suspend()
    if (source) disposeMedia(player, source)
    source = undefined
  }

  function fail(message: string): void {
    stop()
    report(message)
  }

  function start(): void {
    attempts += 1
    const attempt = attempts
    isStarting = true
    const refuse = () => {
      if (attempt === attempts) fail(t('音乐播放失败，点击「播放音乐」重试。'))
    }
    player.onerror = refuse
    player.play().then(() => {
      if (attempt === attempts) isStarting = false
    }, refuse)
  }

  /** False when there is no music to play. */
  function load({ volume }: CountdownFrame): boolean {
    if (source) return true
    if (!sound.armed?.track) return false
    source = URL.createObjectURL(sound.armed.track)
    player.volume = volume / 100
    player.src = source
    return true
  }

  function proceed(state: CountdownFrame, beforePlay?: () => void): void {
    if (!load(state)) {
      fail(t('找不到倒计时音乐。请重新编辑任务并导入音乐。'))
      return
    }
    if (endAt !== state.endAt) {
      clearTimeout(endTimer)
      endAt = state.endAt
      endTimer = setTimeout(stop, Math.max(0, (endAt ?? 0) - Date.now()))
    }
    if (isStarting || !player.paused) return
    beforePlay?.()
    start()
  }

  function sync(state: LiveState | undefined, connected: boolean, beforePlay?: () => void): void {
    if (!sound.armed) return
    // Under a blackout the run goes on unseen, and its music waits.
    const run = uncovered(state)
    if (run?.kind !== 'countdown' || !countdownIsActive(run) || runIdOf(run) !== sound.armed.id) stop()
    else if (connected && run === state && !run.pausedMs) {
      if (!sound.armed.isReading) proceed(run, beforePlay)
    } else if (endAt !== undefined) suspend()
  }

  return {
    arm(state, { soundtrack }) {
      stop()
      if (state.music === 'none' || !state.volume) return
      const run: Run = { id: runIdOf(state), isReading: false }
      sound.armed = run
      if (state.music !== 'file') {
        run.track = builtInTrack(state.music)
        return
      }
      run.isReading = true
      const proceed = (track?: Blob) => {
        Object.assign(run, { track, isReading: false })
        if (sound.armed === run) syncAgain()
      }
      readAttachment(soundtrack).then(proceed, () => proceed())
    },
    sync(...current) {
      syncAgain = () => sync(...current)
      syncAgain()
    },
    stop,
    enabled: () => sound.armed !== undefined,
  }
}
