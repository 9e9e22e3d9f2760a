// Which screens show a frame: receipts of the output windows, counted by the host's status record.

import type { ProjectionStatus } from '../common/projection-status.ts'
import { followed } from '../common/signals.ts'
import { isProjectorOpen, outputBusy, outputState, type Receipt } from './state.ts'

/** An output window that has not answered for this long no longer counts. */
const receiptLifeMs = 6000

export interface ScreenRecords {
  desktopState: Pick<ProjectionStatus, 'selection' | 'targetIds' | 'visible'>
  projectorReceipts: ReadonlyMap<string, Receipt>
}

/** The displays that are to show every frame. A selected display that is unplugged stays one of them. */
export function intendedTargets({ desktopState }: Pick<ScreenRecords, 'desktopState'> = outputState): number[] {
  return desktopState.selection?.map(display => display.id) ?? [...desktopState.targetIds]
}

/**
 * The same displays a while later: one may have come back, also under another number. The console's own display, which
 * the host falls back on, takes the place of none.
 */
export function stillIntended(targets: readonly number[]): readonly number[] {
  const { selection, displays } = outputState.desktopState
  const now = intendedTargets()
  const isFallback = now.every(id => displays.find(display => display.id === id)?.console)
  return selection || !isFallback ? now : targets
}

export const isConnected = (id: number): boolean => outputState.desktopState.displays.some(display => display.id === id)

/** Only the window that the host shows on that display can answer for it. */
export function screenHasFrame(
  id: number,
  frameId: string,
  { desktopState, projectorReceipts }: ScreenRecords = outputState,
  now = Date.now(),
): boolean {
  const window = desktopState.visible.find(entry => entry.id === id)
  const receipt = window && projectorReceipts.get(window.receiptId)
  return receipt !== undefined && receipt.frameId === frameId && now - receipt.seen < receiptLifeMs
}

export function frameReceiptCount(
  frameId: string | undefined,
  targets: readonly number[] = intendedTargets(),
  records: ScreenRecords = outputState,
  now = Date.now(),
): number {
  if (!frameId) return 0
  return targets.filter(id => screenHasFrame(id, frameId, records, now)).length
}

/** It shows the picture itself; speakers and the stream read its text. */
export const showsPicture = (id: number): boolean => (outputState.desktopState.roles?.[id] ?? 'audience') === 'audience'

interface ScreenSize {
  width: number
  height: number
}

/** As the display's window reports it, else as the display is known. */
function sizeOf(id: number): ScreenSize | undefined {
  const { visible, displays } = outputState.desktopState
  const window = isProjectorOpen() && visible.find(entry => entry.id === id)
  const receipt = window ? outputState.projectorReceipts.get(window.receiptId) : undefined
  const { width = 0, height = 0 } =
    (receipt?.width && receipt.height ? receipt : displays.find(each => each.id === id)) ?? {}
  return width && height ? { width, height } : undefined
}

/** Narrower screens have room for more text. From here on it depends on the text where it runs out first. */
const fullShape = 16 / 10
/** Text gets no wider on a wider screen. */
const widestText = 16 / 9

/**
 * What the preview is shaped after: the first screen that shows the picture itself and not its text. A wider one, on
 * which text runs out sooner, takes its place, or it would miss lines. Of a strip it is the part that text fills.
 */
export function pictureSize(): ScreenSize | undefined {
  const { targetIds } = outputState.desktopState
  const pictures = targetIds.filter(showsPicture)
  const sizes = (pictures.length ? pictures : targetIds.slice(0, 1)).flatMap(id => sizeOf(id) ?? [])
  const shapeOf = ({ width, height }: ScreenSize) => Math.min(width / height, fullShape)
  const widest = sizes.toSorted((a, b) => shapeOf(b) - shapeOf(a))[0]
  if (!widest || widest === sizes[0]) return widest
  return { ...widest, width: Math.min(widest.width, widest.height * widestText) }
}

/** Every screen that is to show the live frame does. */
export function isShownEverywhere(): boolean {
  const targets = intendedTargets()
  return frameReceiptCount(outputState.sent?.frameId, targets) === targets.length
}

/** An open window has not answered for a while: it has crashed, hangs or is just starting. */
export const hasSilentWindow = (): boolean =>
  outputState.desktopState.visible.some(({ receiptId }) => !outputState.projectorReceipts.has(receiptId))

export function keepReceipt(windowId: string, { seen, ...answer }: Receipt): void {
  const { projectorReceipts } = outputState
  const known = projectorReceipts.get(windowId)
  const isSame = known && Object.entries(answer).every(([field, value]) => known[field as keyof Receipt] === value)
  if (isSame) known.seen = seen
  else outputState.projectorReceipts = new Map(projectorReceipts).set(windowId, { ...answer, seen })
}

function keepReceipts(isKept: (windowId: string, receipt: Receipt) => boolean): void {
  const { projectorReceipts } = outputState
  const kept = [...projectorReceipts].filter(entry => isKept(...entry))
  if (kept.length < projectorReceipts.size) outputState.projectorReceipts = new Map(kept)
}

export const forgetReceipt = (windowId: string): void => keepReceipts(id => id !== windowId)

export const dropExpiredReceipts = (now = Date.now()): void =>
  keepReceipts((_id, { seen }) => now - seen < receiptLifeMs)

/** By window: the older frame that it reported at the last heartbeat. */
let behind = new Map<string, string | null | undefined>()
const pace = followed<{ late: readonly string[] }>({ late: [] })

/** Runs at every heartbeat. A window that reports the same older frame twice in a row is late. */
export function noteLateScreens(): void {
  const { sent, desktopState, projectorReceipts } = outputState
  const older = desktopState.visible
    .map(({ receiptId }) => [receiptId, projectorReceipts.get(receiptId)?.frameId] as const)
    .filter(([, frameId]) => frameId !== sent?.frameId)
  const late = older.filter(([id, frameId]) => behind.has(id) && behind.get(id) === frameId).map(([id]) => id)
  behind = new Map(older)
  if (late.join() !== pace.late.join()) pace.late = late
}

/** A window that is just opening has told nothing yet; any other that is silent is in trouble. */
function isOnItsWay(id: number): boolean {
  const window = outputState.desktopState.visible.find(entry => entry.id === id)
  if (!window || !isConnected(id) || pace.late.includes(window.receiptId)) return false
  return outputBusy() || outputState.projectorReceipts.has(window.receiptId)
}

/** Some screens have yet to show the live frame, and none of them takes longer than usual. */
export function awaitsScreens(): boolean {
  const frameId = outputState.sent?.frameId
  if (!frameId || !isProjectorOpen()) return false
  const missing = intendedTargets().filter(id => !screenHasFrame(id, frameId))
  return missing.length > 0 && missing.every(isOnItsWay)
}
