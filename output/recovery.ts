// Rebuilds the windows of screens that did not confirm the frame on air; the frame itself stays.
import type { DeliveryResult } from '../common/screens.ts'
import { confirmFrame } from './confirmation.ts'
import { requestDesktop } from './desktop-windows.ts'
import { holdOutput, replacedError } from './lock.ts'
import { intendedTargets, isConnected, screenHasFrame } from './receipts.ts'
import { outputBusy, outputState } from './state.ts'
import { surroundings } from './surroundings.ts'

export function recoverProjectionTargets(
  frameId: string,
  ids: readonly number[] = intendedTargets(),
): Promise<DeliveryResult> {
  if (!frameId || frameId !== outputState.live?.frameId || outputBusy()) return Promise.reject(replacedError())
  const targets = intendedTargets()
  return holdOutput(() => recover(frameId, ids, targets))
}

async function recover(frameId: string, ids: readonly number[], targets: number[]): Promise<DeliveryResult> {
  if (frameId !== outputState.live?.frameId || outputState.endingScene) throw replacedError()
  const affected = targets.filter(id => ids.includes(id) && !screenHasFrame(id, frameId) && isConnected(id))
  const rebuilt = await Promise.allSettled(affected.map(id => surroundings.desktop.recoverScreen(id)))
  await requestDesktop('status')
  const failure = rebuilt.find(outcome => outcome.status === 'rejected')
  if (ids.length === 1 && failure) throw failure.reason
  const result = await confirmFrame(frameId, targets)
  if (result.confirmed >= result.expected) return result
  return { ...result, retry: () => recoverProjectionTargets(frameId) }
}
