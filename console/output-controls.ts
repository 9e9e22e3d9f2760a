// The console's side of live output: what `console/app` calls at start-up, in its order.

import { liveKey } from '../common/storage.ts'
import { $, anchorCommandPopover } from '../common/ui-actions.ts'
import { listenToWindows } from '../output/channel.ts'
import { controlDesktop, setDesktopStatus } from '../output/desktop-windows.ts'
import { changeLive, restoreLive, storedLive, undoStaleWrite } from '../output/live-store.ts'
import { openProjectionSettings, setupProjectionSettings } from '../output/projection-settings.ts'
import { mountScreenStatus } from '../output/screen-panel.ts'
import { screens } from '../output/screens.ts'
import { readSceneRecord } from '../output/session.ts'
import { updateShown } from '../output/shown.ts'
import { outputState } from '../output/state.ts'
import { surroundings } from '../output/surroundings.ts'
import { openScriptureAppearance } from '../scripture/console.ts'
import { fitStage } from '../stage/stage.ts'
import { setupBlackout } from './blackout.ts'
import { setupEndScene } from './end-session.ts'
import { toggleProjectionWindow } from './live-status.ts'
import { stopCountdown, toggleCountdownMusic, toggleCountdownPause } from './modes/countdown.ts'
import { drawHymn } from './modes/hymns.ts'
import { modes } from './modes/index.ts'
import { showLiveSelection } from './preview/follow.ts'
import {
  changeProjectionZoom,
  followPreviewScroll,
  readSavedZooms,
  renderScrollNavigation,
  scrollPreview,
} from './preview/text-controls.ts'
import { matchesLive } from './preview.ts'
import { push, pushTemporary, setupPushOutcome } from './push.ts'
import { followSlideRequests } from './slide-requests.ts'
import { consoleState } from './state.ts'

const tickMs = 1000

/** Reads the live state, the session record and the saved zooms. */
export function readOutputState(): void {
  outputState.sent = restoreLive()
  outputState.sceneRecord = readSceneRecord()
  readSavedZooms()
}

/**
 * Every control of the output: the buttons of the preview and the push, the output status in the top bar,
 * the key for black, the end-session button with its dialog.
 */
export function wirePreviewControls(): void {
  const onClick = (selector: string, action: () => unknown) => $(selector).addEventListener('click', () => action())
  onClick('#push', push)
  onClick('#scripture-push-temporary', pushTemporary)
  onClick('#score-zoom-out', () => changeProjectionZoom(-1))
  onClick('#score-zoom-in', () => changeProjectionZoom(1))
  onClick('#retry-score', () => drawHymn($('#preview'), true))
  onClick('#text-appearance', () => {
    if (consoleState.mode === 'hymns') consoleState.hymnLive.openAppearance()
    else openScriptureAppearance()
  })
  onClick('#countdown-pause', toggleCountdownPause)
  onClick('#countdown-stop', stopCountdown)
  onClick('#countdown-music-toggle', toggleCountdownMusic)
  wireWindowButton()
  onClick('#output-monitor-action', () => {
    if ($('#output-monitor-action').dataset.action !== 'settings') return toggleProjectionWindow()
    $('#output-monitor').hidePopover()
    return openProjectionSettings($('#show-live'))
  })
  wireScrolling()
  setupPushOutcome()
  setupBlackout()
  setupEndScene()
}

/** A click leaves the focus where it was: the next space is not meant for the windows, which it would put away. */
function wireWindowButton(): void {
  const button = $('#open-projector')
  const words = $<HTMLLabelElement>('#connection')
  for (const part of [button, words]) part.addEventListener('mousedown', event => event.preventDefault())
  button.addEventListener('click', toggleProjectionWindow)
  // By itself a label hands the focus to its button.
  words.addEventListener('click', event => {
    event.preventDefault()
    words.control?.click()
  })
}

function wireScrolling(): void {
  const trigger = $<HTMLButtonElement>('#preview-scroll-menu-open')
  const menu = $('#preview-scroll-menu')
  anchorCommandPopover(trigger, menu, { align: 'end', menu: true })
  for (const [selector, direction] of [
    ['#prev', -1],
    ['#next', 1],
  ] as const) {
    $(selector).addEventListener('click', () => scrollPreview(direction))
  }
  for (const [selector, direction] of [
    ['#preview-scroll-up', -1],
    ['#preview-scroll-down', 1],
  ] as const) {
    $(selector).addEventListener('click', () => {
      scrollPreview(direction)
      menu.hidePopover()
      trigger.focus({ preventScroll: true })
    })
  }
  const stage = $('#preview')
  stage.addEventListener('stagelayout', renderScrollNavigation)
  stage.addEventListener('scroll', followPreviewScroll, true)
}

/** Another window changed the origin's storage; without a key it cleared all of it. */
async function followLiveStorage({ key }: Pick<StorageEvent, 'key'>): Promise<void> {
  if (key !== null && key !== liveKey) return
  const stored = storedLive()
  if (undoStaleWrite(stored)) return
  if (stored && stored.frameId === screens.sent()?.frameId) {
    // A scroll keeps its frame: the preview moves, and the workspace stays where the operator has it.
    changeLive(stored)
    return
  }
  const wasShown = matchesLive()
  outputState.sent = stored
  updateShown()
  if (wasShown) await showLiveSelection().catch(() => {})
}

/** Messages of the output pages, changes of the stored live state, and the display settings. */
export function listenToOutputs(): void {
  window.addEventListener('storage', event => void followLiveStorage(event))
  listenToWindows()
  followSlideRequests()
  setupProjectionSettings()
}

/** Follows the host's status records and asks once for the current one. */
export function followDisplays(): void {
  surroundings.desktop.onStatus(setDesktopStatus)
  void controlDesktop('status')
}

/** The one-second tick, the fitting of the preview and the panel with the state of each screen. */
export function startOutputTimers(): void {
  const stage = $('#preview')
  setInterval(() => modes[consoleState.mode].tick?.(stage), tickMs)
  new ResizeObserver(() => fitStage(stage)).observe(stage)
  mountScreenStatus($('#output-monitor-status'))
}
