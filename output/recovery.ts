// Rebuilds the windows of screens that did not confirm a frame; what is live stays.
import type { DeliveryResult } from '../common/screens.ts'
import { confirmFrame, holdOutput, replacedError } from './confirmation.ts'
import { requestDesktop } from './desktop-windows.ts'
import type { OutputMessage } from './messages.ts'
import { intendedTargets, isConnected, screenHasFrame } from './receipts.ts'
import { outputBusy, outputState } from './state.ts'
import { outputChannel, surroundings } from './surroundings.ts'

/** A window whose page has not answered by then has crashed or hangs. */
const signOfLifeMs = 1000
const listenPauseMs = 20

export function recoverProjectionTargets(
  frameId: string,
  ids: readonly number[] = intendedTargets(),
): Promise<DeliveryResult> {
  if (!frameId || frameId !== outputState.sent?.frameId || outputBusy()) return Promise.reject(replacedError())
  const targets = intendedTargets()
  return holdOutput(() => recover(frameId, ids, targets))
}

async function recover(frameId: string, ids: readonly number[], targets: number[]): Promise<DeliveryResult> {
  if (frameId !== outputState.sent?.frameId || outputState.endingScene) throw replacedError()
  const affected = targets.filter(id => ids.includes(id) && !screenHasFrame(id, frameId) && isConnected(id))
  const rebuilt = await rebuildWindows(affected)
  const failure = rebuilt.find(outcome => outcome.status === 'rejected')
  if (ids.length === 1 && failure) throw failure.reason
  const result = await confirmFrame(frameId, targets)
  if (result.confirmed >= result.expected) return result
  return { ...result, retry: recoverLiveFrame }
}

/** The frame may have been edited since the screens missed it; what is live now is what they lack. */
export const recoverLiveFrame = (): Promise<DeliveryResult> => recoverProjectionTargets(outputState.sent?.frameId ?? '')

async function rebuildWindows(ids: readonly number[]): Promise<PromiseSettledResult<unknown>[]> {
  const rebuilt = await Promise.allSettled(ids.map(id => surroundings.desktop.recoverScreen(id)))
  await requestDesktop('status')
  return rebuilt
}

/** Nothing that is sent to a crashed window will ever show. Windows that answer stay as they are. */
export async function rebuildSilentWindows(): Promise<void> {
  const silent = await silentScreens()
  if (silent.length && !outputState.endingScene) await rebuildWindows(silent)
}

async function silentScreens(): Promise<number[]> {
  const windows = outputState.desktopState.visible.filter(({ id }) => isConnected(id))
  const heard = new Set<string>()
  const hear = ({ data }: MessageEvent<OutputMessage>) => heard.add(data?.windowId)
  const deadline = performance.now() + signOfLifeMs
  outputChannel().addEventListener('message', hear)
  surroundings.post({ type: 'ping' })
  while (!windows.every(({ receiptId }) => heard.has(receiptId)) && performance.now() < deadline) {
    await new Promise(resolve => setTimeout(resolve, listenPauseMs))
  }
  outputChannel().removeEventListener('message', hear)
  return windows.filter(({ receiptId }) => !heard.has(receiptId)).map(({ id }) => id)
}
