// The countdown preview, and the controls of a countdown on the screens.

import { type LiveState, uncovered } from '../../common/frames/live-state.ts'
import type { CountdownFrame, CountdownTask } from '../../common/frames/media.ts'
import { t } from '../../common/i18n.ts'
import { drawn, followed } from '../../common/signals.ts'
import { $, showFeedback, writeHidden, writeText } from '../../common/ui-actions.ts'
import {
  countdownIsActive,
  countdownState,
  countdownTarget,
  releaseCountdown,
  renderCountdown,
} from '../../media/countdown.ts'
import { publish } from '../../output/delivery.ts'
import { screens } from '../../output/screens.ts'
import { consoleState } from '../state.ts'
import { titleLibrary, writePage } from './headings.ts'
import { showsCountdown } from './matching.ts'
import type { Mode, Push } from './mode.ts'

type LiveCountdown = LiveState & CountdownFrame

const currentTask = () => consoleState.countdownWorkspace.current()

/**
 * Compares id and revision, so once the task is corrected its older version on the screens no
 * longer counts as live, and pause and stop rest until the next push.
 */
const countdownIsLive = (): boolean => showsCountdown(screens.live(), currentTask())

/** The live countdown, when the preview shows it. */
const liveCountdown = (): LiveCountdown | undefined =>
  countdownIsLive() ? (screens.live() as LiveCountdown) : undefined

/** The same, while its run has not ended. */
function runningCountdown(now = Date.now()): LiveCountdown | undefined {
  const live = liveCountdown()
  return live && countdownIsActive(live, now) ? live : undefined
}

/**
 * Keeps the time left instead of a moment: with an end at 600 000 and now at 570 000, pausedMs is
 * 30 000. A frame without a run id takes its frame id, so the paused run has one in either case.
 */
export function pausedCountdown(live: LiveCountdown, now: number): CountdownFrame {
  return { ...live, runId: live.runId ?? live.frameId, pausedMs: (live.endAt ?? now) - now }
}

/**
 * Moves the end by the length of the pause: 30 000 ms left, resumed at 700 000, end at 730 000.
 * pausedMs is taken out because its presence marks a frame as paused.
 */
export function resumedCountdown({ pausedMs = 0, ...live }: LiveCountdown, now: number): CountdownFrame {
  return { ...live, endAt: now + pausedMs }
}

/**
 * Ends the run by setting its end to now; a pausedMs left in place would still show it as paused.
 */
function stoppedCountdown({ pausedMs: _left, ...live }: LiveCountdown, now: number): CountdownFrame {
  return { ...live, endAt: now }
}

export function toggleCountdownPause(): void {
  const live = runningCountdown()
  if (live) publish((live.pausedMs ? resumedCountdown : pausedCountdown)(live, Date.now()))
}

export function stopCountdown(): void {
  const live = runningCountdown()
  // The controls hide once the run has ended, and with them the button that was clicked, so the
  // focus goes to the push, but only if the stop was published.
  if (live && publish(stoppedCountdown(live, Date.now()))) $('#push').focus()
}

const clearMusicFeedback = (): void => showFeedback($('#countdown-music-feedback'))

export function toggleCountdownMusic(): void {
  const live = runningCountdown()
  const task = currentTask()
  // Music belongs to a countdown that is live and running, so a click in another mode or during a
  // pause does nothing.
  if (consoleState.mode !== 'countdown' || !live || live.pausedMs || !task) return
  clearMusicFeedback()
  if (consoleState.countdownSound.enabled()) consoleState.countdownSound.stop()
  else consoleState.countdownSound.arm(live, task)
}

/**
 * Only tick sets it, so it can lag behind the real time; followedTime therefore takes the later of
 * the two.
 */
const clock = followed({ now: Date.now() })

/** For what changes with the time: a run ends by itself, and at midnight “tomorrow” becomes “today”. */
const followedTime = (): number => Math.max(clock.now, Date.now())

/**
 * What a push of the task shows. A run goes on, also under black, and with a version that was corrected since; another
 * length or time of day begins anew.
 */
function nextFrame(task: CountdownTask<unknown>, now = Date.now()): CountdownFrame {
  // Without its end, a length is counted from the moment of its delivery, also when that is tried again.
  const begun = countdownState(task, { preview: true, now })
  const run = uncovered(screens.live())
  // Only a run of the same task that has not ended can go on.
  if (run?.kind !== 'countdown' || run.id !== task.id || !countdownIsActive(run, now)) return begun
  // The very object is returned, not a copy: pushCountdown recognises an unchanged version by
  // identity and then leaves id and music alone.
  if (run.revision === task.revision) return run
  // Compares only the field that the timing uses: a changed time of day does not restart a
  // countdown by length.
  const aim = task.timing === 'clock' ? 'clock' : 'seconds'
  if (run.timing !== task.timing || run[aim] !== task[aim]) return begun
  const { endAt, pausedMs, showHours } = run
  // New content with the old time: 30 seconds into ten minutes, a corrected title goes on at
  // 09:30, while a length of 300 seconds has already been answered with begun.
  return { ...begun, endAt, pausedMs, showHours }
}

function previewedFrame(): CountdownFrame | undefined {
  const task = currentTask()
  // The live countdown comes first even when it has ended, so the preview can say so instead of
  // showing the next run.
  return liveCountdown() ?? (task && nextFrame(task, followedTime()))
}

function drawCountdown(stage: HTMLElement): void {
  void renderCountdown(stage, previewedFrame(), currentTask()).catch(() => {})
}

function countdownPage(frame: CountdownFrame, now: number): string {
  if (frame.pausedMs) return t('倒计时已暂停')
  // Only what is live can be reported as ended; otherwise the line names the target of the coming
  // push.
  if (countdownIsLive() && !countdownIsActive(frame, now)) return t('倒计时已结束')
  return countdownTarget(frame, now)
}

function drawControls(): void {
  // Reading the followed time makes the controls disappear when a run reaches its end without a
  // click.
  const live = consoleState.mode === 'countdown' ? runningCountdown(followedTime()) : undefined
  writeHidden($('#countdown-controls'), !live)
  if (!live) return
  const isPaused = Boolean(live.pausedMs)
  const pause = $('#countdown-pause')
  // A countdown to a time of day offers no pause.
  writeHidden(pause, live.timing !== 'duration')
  writeText(pause, isPaused ? t('继续倒计时') : t('暂停倒计时'))
  const music = $<HTMLButtonElement>('#countdown-music-toggle')
  // No button where nothing could sound: no music chosen, or a volume of 0.
  writeHidden(music, !live.music || live.music === 'none' || !live.volume)
  music.disabled = isPaused || !screens.shown()
  const playing = isPaused ? t('音乐已暂停') : t('暂停音乐')
  writeText(music, consoleState.countdownSound.enabled() ? playing : t('播放音乐'))
}

export function setupCountdowns(): void {
  drawn(drawControls)
}

function pushCountdown(): Push | undefined {
  const task = currentTask()
  if (!task) return undefined
  const frame = nextFrame(task)
  // The same version keeps its music as it is.
  if (frame === uncovered(screens.live())) return { frame, onAir: clearMusicFeedback }
  // A push that begins or corrects a run gets a fresh id, also when the end is carried over.
  return {
    frame: { ...frame, runId: crypto.randomUUID() },
    onAir() {
      clearMusicFeedback()
      // Takes the frame as it was sent, because a length that begins anew has no end yet in the
      // frame built above.
      consoleState.countdownSound.arm(screens.sent() as CountdownFrame, task)
    },
  }
}

export const countdown: Mode = {
  icon: 'timer',
  panes: ['countdown-library'],
  title: '播放控制',
  pushLabel: '上屏倒计时',
  open() {
    titleLibrary(t('倒计时任务'), t('本机'))
    consoleState.countdownWorkspace.open()
  },
  find(live) {
    if (live.kind !== 'countdown') return undefined
    // Answers with a function, so the task is selected only when the caller goes through with it.
    return () => consoleState.countdownWorkspace.selectLive(live)
  },
  caption: () => currentTask()?.title || t('请选择倒计时任务'),
  draw: drawCountdown,
  writeLines() {
    const frame = previewedFrame()
    writePage(frame ? countdownPage(frame, followedTime()) : '')
  },
  release: releaseCountdown,
  tick() {
    clock.now = Date.now()
  },
  isLive: countdownIsLive,
  isReady: () => currentTask() !== undefined,
  push: pushCountdown,
}
