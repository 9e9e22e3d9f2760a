// What the screens show. It changes with the answers of the output windows, not with what was sent.

import { writeLive } from './live-store.ts'
import { frameReceiptCount, intendedTargets, isConnected, screenHasFrame, showsPicture } from './receipts.ts'
import { outputState } from './state.ts'

/** The displays that play a film; the others show its title, and are ready long before. */
function playingTargets(): number[] {
  const targets = intendedTargets().filter(isConnected)
  const players = targets.filter(showsPicture)
  return players.length ? players : targets
}

/** How long a film waits for the screen that sounds once another one has it. */
const soundWaitMs = 1000
let waiting: { frameId: string; since: number } | undefined

/** The host gives the sound to the first audience display. */
function isSoundReady(frameId: string): boolean {
  const sounding = outputState.desktopState.targetIds.find(showsPicture)
  return sounding === undefined || screenHasFrame(sounding, frameId)
}

/**
 * A film begins for everybody once the screen that sounds has it: its first word is heard, however long loading takes.
 * A screen in trouble holds the others up for a moment only.
 */
function startFilm(): void {
  const { sent } = outputState
  if (sent?.kind !== 'video' || !sent.playing || sent.startedAt) return
  const { frameId } = sent
  if (!frameReceiptCount(frameId, playingTargets())) return
  const now = Date.now()
  if (waiting?.frameId !== frameId) waiting = { frameId, since: now }
  if (isSoundReady(frameId) || now - waiting.since >= soundWaitMs) writeLive({ ...sent, startedAt: now }, true)
}

/** After each answer of a window, and each time that one has come or gone. */
export function updateShown(): void {
  startFilm()
  const { sent, desktopState } = outputState
  if (frameReceiptCount(sent?.frameId)) outputState.shown = sent
  // The host says which windows are there: the picture of a silent one stands.
  else if (!sent || !desktopState.visible.length) outputState.shown = undefined
}
