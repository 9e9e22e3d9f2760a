// The output page: shows the stored live state in the role of its display and tells the console which frame stands on
// the stage. Keys and clicks step slides and scroll text there.

import type { LiveState } from '../common/frames/live-state.ts'
import type { PresentationFrame } from '../common/frames/presentation.ts'
import { initializeI18n } from '../common/i18n.ts'
import { liveKey, localState } from '../common/storage.ts'
import { stepKeys } from '../common/ui-actions.ts'
import { startReminderDisplay } from '../media/reminders.ts'
import { loadSlideFace } from '../slides/slide-objects.ts'
import { drawFrame, fitStage, readStageScroll, saveStageScroll, stageViewport } from '../stage/stage.ts'
import { type ConsoleMessage, type OutputMessage, type OutputRole, outputChannelName } from './messages.ts'
import { createRoleDisplay, startNoticeDisplay, startProjectionClock } from './output-extras.ts'
import { createFrameSync } from './projection/frame-sync.ts'

const waitNoteMs = 1800
const wayBackMs = 6000
const scrollShare = 0.16
const steps: Readonly<Record<string, 1 | -1>> = { ...stepKeys, ' ': 1, Enter: 1 }

const find = <T extends HTMLElement>(id: string): T => document.getElementById(id) as T

await initializeI18n(localState)

const stage = find('output')
const waitNote = find('projection-wait')
const outputRole = (new URLSearchParams(location.search).get('role') || 'audience') as OutputRole
const notice = startNoticeDisplay(outputRole)
if (outputRole === 'audience') {
  startReminderDisplay()
  startProjectionClock(find<HTMLTimeElement>('projection-clock'), notice)
}
/** The speaker display and the captions of the stream show the frame as text. */
const renderRole = createRoleDisplay(stage, outputRole)

const channel = new BroadcastChannel(outputChannelName)
const windowId = location.hash.slice(1) || crypto.randomUUID()
const post = (message: OutputMessage): void => channel.postMessage(message)

/** An unchanged slide keeps its view: the renderer hands back the state that it drew last. */
const frameIdOf = (state: PresentationFrame): string => (state as Partial<LiveState>).frameId ?? ''

function render(live: LiveState | undefined): boolean | Promise<boolean> {
  if (renderRole) return renderRole(live)
  // The host mutes all windows but one.
  return drawFrame(stage, live, {
    navigate: (state, target) => post({ type: 'slide-link', windowId, frameId: frameIdOf(state), target }),
    activateTrigger: (state, id) => post({ type: 'slide-trigger', windowId, frameId: frameIdOf(state), id }),
    activateMedia: state => post({ type: 'slide-media-play', windowId, frameId: frameIdOf(state) }),
  })
}

function textHeight(): number {
  const viewport = stageViewport(stage)
  return viewport?.clientHeight ? viewport.scrollHeight / viewport.clientHeight : 1
}

const frames = createFrameSync({
  read() {
    try {
      return localStorage.getItem(liveKey)
    } catch {
      return null
    }
  },
  render,
  report: frameId =>
    post({
      type: 'applied',
      windowId,
      frameId,
      fullscreen: document.fullscreenElement !== null,
      width: stage.clientWidth,
      height: stage.clientHeight,
      textHeight: textHeight(),
    }),
})

/** The system would darken the screens when nobody touches the computer for the length of a sermon. */
function keepAwake(): void {
  navigator.wakeLock.request('screen').catch(error => console.error(error))
}

let isConnected = false

function reconnect(): void {
  void frames.sync()
  post({ type: 'hello', windowId })
}

channel.addEventListener('message', ({ data }: MessageEvent<ConsoleMessage | OutputMessage>) => {
  if (data?.type === 'ping') post({ type: 'hello', windowId })
  if (data?.type !== 'sync') return
  isConnected = true
  waitNote.hidden = true
  frames.connect()
  void frames.sync()
})
// The message can arrive before the new live state can be read here; the storage event comes with it.
window.addEventListener('storage', ({ key }) => {
  if (key === liveKey || key === null) void frames.sync()
})
window.addEventListener('pageshow', reconnect)
window.addEventListener('focus', reconnect)
document.addEventListener('visibilitychange', () => {
  if (document.visibilityState !== 'visible') return
  reconnect()
  // A hidden page has lost it.
  keepAwake()
})
window.addEventListener('pagehide', () => post({ type: 'bye', windowId }))
new ResizeObserver(() => {
  fitStage(stage)
  void frames.sync()
}).observe(stage)

stage.addEventListener(
  'scroll',
  ({ target }) => {
    const scroll = readStageScroll(stage, target)
    const frameId = frames.shown()?.frameId
    if (scroll !== undefined && frameId) saveStageScroll(frameId, scroll)
  },
  { capture: true },
)

const hasModifier = ({ altKey, ctrlKey, metaKey }: KeyboardEvent | MouseEvent): boolean => altKey || ctrlKey || metaKey

function isInControl(target: EventTarget | null): boolean {
  if (!(target instanceof HTMLElement)) return false
  return target.isContentEditable || target.closest('button, a, input, select, textarea') !== null
}

/** The direction of a step key; nothing for a key that belongs to a control or to text input. */
function stepOf(event: KeyboardEvent): 1 | -1 | undefined {
  if (event.defaultPrevented || event.isComposing || event.repeat || event.shiftKey || hasModifier(event)) return
  return isInControl(event.target) ? undefined : steps[event.key]
}

function scrollText(event: KeyboardEvent): void {
  if (event.key !== 'ArrowUp' && event.key !== 'ArrowDown') return
  const viewport = stageViewport(stage)
  if (!viewport || viewport.tabIndex < 0 || event.defaultPrevented || hasModifier(event)) return
  const target = event.target instanceof Element ? event.target : undefined
  if (target && (viewport.contains(target) || target.closest('button'))) return
  event.preventDefault()
  viewport.scrollBy({ top: viewport.clientHeight * scrollShare * (event.key === 'ArrowUp' ? -1 : 1) })
}

/** Answers whether the stage shows a slide that takes the step. */
function moveSlide(direction: 1 | -1): boolean {
  const seen = frames.seen()
  if (renderRole || seen?.kind !== 'presentation' || !seen.frameId) return false
  post({ type: 'slide-step', windowId, frameId: seen.frameId, direction })
  return true
}

document.addEventListener('keydown', event => {
  const direction = stepOf(event)
  if (direction && moveSlide(direction)) event.preventDefault()
  else scrollText(event)
})
stage.addEventListener('click', event => {
  const slide = event.target instanceof Element ? event.target.closest('[data-slide-advance]') : null
  const isPlainClick = event.detail === 1 && !event.shiftKey && !hasModifier(event)
  if (isPlainClick && slide && !slide.classList.contains('presentation-transition-out')) moveSlide(1)
})

setTimeout(() => {
  waitNote.hidden = isConnected
}, waitNoteMs)
// On the only display the picture has covered the console, and nothing else tells how to leave it. Whoever brings the
// window back later has found the way before.
if (outputRole === 'audience' && 'isExtended' in screen && !screen.isExtended) {
  const wayBack = find('projection-way-back')
  wayBack.hidden = false
  setTimeout(() => {
    wayBack.hidden = true
  }, wayBackMs)
}
reconnect()
keepAwake()
// The first page of slides has four seconds to be confirmed, and its font may take one of them.
requestIdleCallback(() => void loadSlideFace())
