// For tests in the real browser: the console's side of live output on its own markup, with a host and
// output windows that the test commands.

import type { DisplayRole, ProjectionStatus } from '../common/projection-status.ts'
import { setupLiveStatus } from '../console/live-status.ts'
import {
  followDisplays,
  listenToOutputs,
  readOutputState,
  startOutputTimers,
  wirePreviewControls,
} from '../console/output-controls.ts'
import { followSession, setupPreview } from '../console/preview.ts'
import { consoleState } from '../console/state.ts'
import { createScripture } from '../console/workspaces/scripture.ts'
import { outputChannelName } from '../output/messages.ts'
import { startOperatorMonitor } from '../output/operator-monitor.ts'

export { drawNow, whenChanged } from '../common/signals.ts'
export { storage } from '../common/storage.ts'
export { pausedCountdown, resumedCountdown } from '../console/modes/countdown.ts'
export { controlVideo, nextVideoState } from '../console/modes/media.ts'
export { matchesLive } from '../console/preview.ts'
export { setPreviewDeliveryFeedback } from '../console/push.ts'
export { recentEntries } from '../console/recent/store.ts'
export { startingNow, withSlideMedia } from '../output/delivery.ts'
export { restoreLive } from '../output/live-store.ts'
export { goesOnBelow, showTextBelow } from '../output/long-text.ts'
export { monitorLeft } from '../output/operator-monitor.ts'
export { inspectOutputReadiness, runOutputCheck, stopOutputTest } from '../output/output-check.ts'
export { noticeKey, read, save } from '../output/output-extras.ts'
export { screens } from '../output/screens.ts'
export { closeSession, followDay, rememberPassage } from '../output/session.ts'
export { outputState } from '../output/state.ts'
export { panelState } from '../scripture/panel-state.ts'
export { saveSameScreenDraft } from '../scripture/passage-queue.ts'
export { updatePreview } from '../scripture/preview.ts'
export { consoleState }

/** An area of content in which nothing is chosen, and nothing happens. */
const idle = (own = {}) => new Proxy(own, { get: (_, name) => Reflect.get(own, name) ?? (() => undefined) }) as never

/** The part of the start-up that the output stands on. */
export function startOutput(): void {
  // An idle area answers each name it does not have with a function that returns undefined, so
  // calls into it do nothing. Only the media area has something of its own: a selection of type
  // video.
  Object.assign(consoleState, {
    hymnWorkspace: idle(),
    hymnLive: idle(),
    presentation: idle(),
    mediaWorkspace: idle({ selection: () => ({ type: 'video' }) }),
    countdownWorkspace: idle(),
    countdownSound: idle(),
    liveAssistant: idle(),
  })
  createScripture()
  readOutputState()
  setupPreview()
  setupLiveStatus()
  followSession()
  wirePreviewControls()
  listenToOutputs()
  followDisplays()
  startOutputTimers()
  startOperatorMonitor()
}

const liveKey = 'hanxing-live-v1'

interface FakeDisplay {
  id: number
  name: string
  connected: boolean
  /** Its window has crashed and answers nothing, until it is rebuilt. */
  silent?: boolean
  /** Its window lives, but does not get a frame drawn, until it is rebuilt. */
  stuck?: boolean
  role?: DisplayRole
  /** The operator's own. */
  console?: boolean
  width?: number
  /** Content height over viewport height. */
  textHeight?: number
}

const channel = new BroadcastChannel(outputChannelName)
/**
 * Only counts up, so a rebuilt window never gets the id of the one it replaces.
 */
let receipts = 0
/**
 * Does nothing until the console registers its callback through onStatus, so a push before that is
 * lost.
 */
let pushStatus: (status: ProjectionStatus) => void = () => {}

/** The host's side: displays, which of them have a window, and what was asked for. */
export const host = {
  displays: [] as FakeDisplay[],
  selection: null as ProjectionStatus['selection'],
  status: 'closed' as ProjectionStatus['status'],
  windows: new Map<number, string>(),
  asked: [] as string[],
  /** Fails the next request of that name with the message. */
  failures: new Map<string, string>(),

  record(): ProjectionStatus {
    const connected = host.displays.filter(display => display.connected)
    // No selection means every connected display, while an empty one means none. With displays 1
    // and 2 connected, null gives the targets 1 and 2, and a selection of 2 gives only 2. A
    // selected display that is unplugged stays in the selection but is left out of the targets.
    const chosen = host.selection?.map(entry => entry.id) ?? connected.map(display => display.id)
    // Windows stay in the map while minimized or opening, but are reported only in the visible
    // state.
    const isVisible = host.status === 'visible'
    return {
      version: '1.0.0',
      status: host.status,
      displays: connected.map(({ id, name, width = 1920, console = false }, position) => ({
        id,
        name,
        width,
        height: 1080,
        console,
        primary: false,
        number: position + 1,
      })),
      selection: host.selection,
      roles: Object.fromEntries(host.displays.flatMap(({ id, role }) => (role ? [[id, role]] : []))),
      targetIds: connected.map(display => display.id).filter(id => chosen.includes(id)),
      visible: isVisible ? [...host.windows].map(([id, receiptId]) => ({ id, receiptId })) : [],
    }
  },

  push(): void {
    pushStatus(host.record())
  },

  // Replaces the entry of a display that already has a window, so each display has one at most.
  open(id: number): void {
    host.windows.set(id, `window-${++receipts}`)
  },

  /** Every window that lives answers a ping, and tells what the stored live state is once it shows it. */
  answer(toPing = false): void {
    // Read anew for every answer, so that the windows report the frame stored at that moment, or
    // null if there is none.
    const stored = JSON.parse(localStorage.getItem(liveKey) ?? 'null') as { frameId: string } | null
    for (const [id, windowId] of host.windows) {
      const display = host.displays.find(display => display.id === id)
      // A window whose display is no longer in the list still answers, with the default width.
      if (host.status !== 'visible' || display?.silent) continue
      if (toPing) channel.postMessage({ type: 'hello', windowId })
      // A ping ends with the hello. A stuck window gets this far as well, so it greets but never
      // reports a frame as applied.
      if (toPing || display?.stuck) continue
      const { width = 1920, textHeight } = display ?? {}
      const answer = { frameId: stored?.frameId ?? null, fullscreen: true, width, height: 1080, textHeight }
      channel.postMessage({ type: 'applied', windowId, ...answer })
    }
  },
}

// A sync asks for the applied frame, a ping only for a sign of life. A BroadcastChannel does not
// hear its own messages, so the answers do not come back here.
channel.addEventListener('message', ({ data }) => {
  if (data.type === 'sync' || data.type === 'ping') host.answer(data.type === 'ping')
})

/**
 * The request is noted even if it fails. A failure is used up by one request and leaves the change
 * undone. Nothing is awaited before the change, so the host has its new state as soon as the call
 * returns its promise.
 */
async function control(action: string, change: () => void): Promise<ProjectionStatus> {
  host.asked.push(action)
  const failure = host.failures.get(action)
  host.failures.delete(action)
  if (failure) throw new Error(failure)
  change()
  return host.record()
}

// Apart from recoverScreen, these requests push no status: the caller gets the record as its
// answer, and a test that wants listeners told calls host.push().
window.projectionWindowControl = {
  show: () =>
    control('show', () => {
      const { targetIds } = host.record()
      host.status = targetIds.length ? 'visible' : 'closed'
      // A window that is already there keeps its id, so showing twice opens nothing new.
      for (const id of targetIds) if (!host.windows.has(id)) host.open(id)
    }),
  close: () =>
    control('close', () => {
      host.status = 'closed'
      host.windows.clear()
    }),
  // Unlike close, this keeps the windows, so a later show brings them back under the same ids.
  minimize: () =>
    control('minimize', () => {
      host.status = 'minimized'
    }),
  status: () => control('status', () => {}),
  async recoverScreen(id) {
    host.status = 'opening'
    // Listeners see the opening state during the wait, in which no window is reported as visible
    // or answers.
    host.push()
    await new Promise(resolve => setTimeout(resolve, 100))
    // The display's id is part of the name, so a test sets a failure for 'recover 2', not for
    // 'recover'. The status then stays at opening.
    return control(`recover ${id}`, () => {
      host.open(id)
      for (const display of host.displays) if (display.id === id) display.silent = display.stuck = false
      host.status = 'visible'
    })
  },
  async saveSelection(ids, roles) {
    // The earlier selection comes first, so a chosen display that has left the list keeps its
    // name. An id found in neither place makes the request fail.
    const known = [...(host.selection ?? []), ...host.displays]
    const record = await control('save', () => {
      host.selection = ids?.map(id => ({ id, name: known.find(entry => entry.id === id)!.name })) ?? null
      // Roles are replaced as a whole: a display that is not mentioned loses its role.
      for (const display of host.displays) display.role = roles?.[display.id]
    })
    return { ...record, applied: true }
  },
  // Holds one callback; a second registration takes the place of the first.
  onStatus(callback) {
    pushStatus = callback
  },
}
