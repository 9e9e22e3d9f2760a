// What the screens show. It changes with the answers of the output windows, not with what was sent.

import { writeLive } from './live-store.ts'
import { frameReceiptCount, intendedTargets, isConnected } from './receipts.ts'
import { outputState } from './state.ts'

/** The displays that play a film; the others show its title, and are ready long before. */
function playingTargets(): number[] {
  const { roles = {} } = outputState.desktopState
  const targets = intendedTargets().filter(isConnected)
  const players = targets.filter(id => (roles[id] ?? 'audience') === 'audience')
  return players.length ? players : targets
}

/** A film begins for everybody once the first screen has it: its first word is heard, however long loading takes. */
function startFilm(): void {
  const { live } = outputState
  if (live?.kind !== 'video' || !live.playing || live.startedAt) return
  if (frameReceiptCount(live.frameId, playingTargets())) writeLive({ ...live, startedAt: Date.now() }, true)
}

/** After each answer of a window, and each time that one has come or gone. */
export function updateShown(): void {
  startFilm()
  const { live, desktopState, projectorReceipts } = outputState
  const hasWindow = desktopState.visible.some(({ receiptId }) => projectorReceipts.has(receiptId))
  if (frameReceiptCount(live?.frameId)) outputState.shown = live
  else if (!live || !hasWindow) outputState.shown = undefined
}
