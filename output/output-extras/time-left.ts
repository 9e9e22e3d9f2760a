// The time that a countdown or a film on the screens has left, for displays that show texts.

import type { LiveState } from '../../common/frames/live-state.ts'
import type { VideoFrame } from '../../common/frames/media.ts'
import { t } from '../../common/i18n.ts'
import { storage } from '../../common/storage.ts'
import { clockFace, countdownLeftMs, hasHours } from '../../media/countdown.ts'
import { mediaDuration, videoPosition } from '../../media/media.ts'

const hourSeconds = 3600
/** A timer may fire a moment early: the second has not changed then, and is waited for again. */
const shortestPauseMs = 16

interface Film {
  /** Unknown until the file has been read, and where it doesn't tell. */
  seconds?: number
  read: Promise<void>
}

const films = new Map<string, Film>()

async function readLength(mediaId: string): Promise<number | undefined> {
  const file = await storage.get('mediaFiles', mediaId)
  return file instanceof Blob ? mediaDuration(file, 'video') : undefined
}

function filmOf({ mediaId }: VideoFrame): Film {
  const known = films.get(mediaId)
  if (known) return known
  const film: Film = {
    read: readLength(mediaId).then(
      seconds => {
        film.seconds = seconds
      },
      () => {},
    ),
  }
  films.set(mediaId, film)
  return film
}

/** Nothing for what has no end, or none that is known. */
function leftMs(live: LiveState): number | undefined {
  if (live.kind === 'countdown') return countdownLeftMs(live, Date.now())
  if (live.kind !== 'video' || live.loop) return undefined
  const { seconds } = filmOf(live)
  return seconds && Math.max(0, seconds - videoPosition(live, seconds)) * 1000
}

function isPassing(live: LiveState): boolean {
  if (live.kind === 'countdown') return live.endAt !== undefined && !live.pausedMs
  return live.kind === 'video' && live.playing === true && live.startedAt !== undefined
}

/** The words of a countdown or a film, with the time that is left in a line of its own. */
export function timedText(live: Extract<LiveState, { kind: 'countdown' | 'video' }>): string {
  const seconds = Math.ceil((leftMs(live) ?? 0) / 1000)
  if (live.kind === 'countdown') {
    const isFinished = !seconds && live.endAt !== undefined
    return isFinished ? live.finish : `${live.text}\n${clockFace(seconds, hasHours(live, Date.now()))}`
  }
  const playing = t('视频播放中')
  return seconds ? `${playing}\n${t('还剩 {0}', [clockFace(seconds, seconds >= hourSeconds)])}` : playing
}

/** Calls once, when the words change by themselves. Answers how to end the waiting. */
export function whenTimeChanges(live: LiveState | null | undefined, changed: () => void): () => void {
  if (!live) return () => {}
  const left = leftMs(live)
  let hasEnded = false
  let timer: ReturnType<typeof setTimeout> | undefined
  if (left && isPassing(live)) timer = setTimeout(changed, Math.max(shortestPauseMs, left % 1000 || 1000))
  if (live.kind === 'video' && !live.loop && left === undefined) {
    const film = filmOf(live)
    void film.read.then(() => {
      if (film.seconds && !hasEnded) changed()
    })
  }
  return () => {
    hasEnded = true
    clearTimeout(timer)
  }
}
