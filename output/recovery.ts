// Rebuilds the windows of screens that did not confirm the frame on air; the frame itself stays.
import { operations } from '../console/operations.ts'
import { type DeliveryResult, outputBusy, shell } from '../console/shell-state.ts'
import { confirmFrame } from './confirmation.ts'
import { requestDesktop } from './desktop-windows.ts'
import { holdOutput, replacedError } from './lock.ts'
import { intendedTargets, screenHasFrame } from './receipts.ts'
import { surroundings } from './surroundings.ts'

export function recoverProjectionTargets(
  frameId: string,
  ids: readonly number[] = intendedTargets(),
): Promise<DeliveryResult> {
  if (!frameId || frameId !== shell.live?.frameId || outputBusy()) return Promise.reject(replacedError())
  const targets = intendedTargets()
  const recovery = holdOutput(() => recover(frameId, ids, targets))
  operations.renderLiveStatus()
  return recovery
}

async function recover(frameId: string, ids: readonly number[], targets: number[]): Promise<DeliveryResult> {
  if (frameId !== shell.live?.frameId || shell.endingScene) throw replacedError()
  const isConnected = (id: number) => shell.desktopState.displays.some(display => display.id === id)
  const affected = targets.filter(id => ids.includes(id) && !screenHasFrame(id, frameId) && isConnected(id))
  const rebuilt = await Promise.allSettled(affected.map(id => surroundings.desktop.recoverScreen(id)))
  await requestDesktop('status')
  const failure = rebuilt.find(outcome => outcome.status === 'rejected')
  if (ids.length === 1 && failure) throw failure.reason
  const result = await confirmFrame(frameId, targets)
  if (result.confirmed >= result.expected) return result
  return { ...result, retry: () => recoverProjectionTargets(frameId) }
}
