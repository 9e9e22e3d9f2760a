// Plays cues, and steps through the list. A cue of the list moves the position; anything else only interrupts, and the
// frame before it can be brought back.

import { type Cue, type ListRecord, lastRunKey, readListRecord } from '../../common/flow-records.ts'
import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import type { DeliveryResult } from '../../common/screens.ts'
import { storage } from '../../common/storage.ts'
import type { Assistant } from './assistant.ts'
import { documentPage, isBackground } from './cues.ts'
import { failureReason } from './named-failure.ts'
import type { Playable, RunnerOperations } from './operations.ts'
import type { CapturedFrame } from './options.ts'
import type { OutputRetry } from './state.ts'
import { flowTarget, matches, pickOnAir, uncovered } from './targets.ts'

/** How a cue plays, from its start to its outcome. */
interface Attempt {
  item: Cue
  /** Stands in the list. */
  queued: boolean
  background: boolean
  /** The list at the start. */
  owner: string
  interruption?: string
  original?: CapturedFrame
  retry?: () => Promise<DeliveryResult>
}

export function resultMessage({ message, missing }: DeliveryResult): string {
  return missing.length ? `${message} · ${t('未确认屏幕：{0}', [missing.join('、')])}` : message
}

export function createRunner({ options, state, operations }: Assistant): RunnerOperations {
  const { screens } = options

  /** Stores the position. It has moved already, also when it can't be stored: else the next step would be this one. */
  async function storeCursor(cursor: string, id: string): Promise<void> {
    await storage.write(async access => {
      const stored = await access.get('preferences', id, { files: false })
      if (stored === undefined) return
      access.put('preferences', id, { ...readListRecord(stored), cursor } satisfies ListRecord)
      access.put('preferences', lastRunKey, { id })
    })
  }

  async function saveCursor({ id: cursor, kind }: Pick<Cue, 'id' | 'kind'>, id: string): Promise<boolean> {
    if (id === state.owner.id) {
      state.lastPlayed = cursor
      state.playedCueIds[kind] = cursor
    }
    try {
      await storeCursor(cursor, id)
      state.lastRunFlow = id
      return true
    } catch (error) {
      operations.feedback(interfaceErrorMessage(error))
      return false
    }
  }

  async function prepare(cue: Playable, attempt: OutputRetry | undefined): Promise<Attempt> {
    const item = { ...cue, id: cue.id ?? crypto.randomUUID() } as Cue
    const queued = state.items.some(({ id }) => id === item.id)
    const background = isBackground(item)
    const prepared: Attempt = { item, queued, background, owner: operations.ownerId(), retry: attempt?.retry }
    if (queued || background) return prepared
    prepared.interruption = attempt?.interruption ?? crypto.randomUUID()
    // Of several interruptions in a row the first one knows what to come back to.
    prepared.original = attempt?.original ?? state.returnState?.original ?? (await options.captureLive())
    return prepared
  }

  function offerRetry(attempt: Attempt, message: string, { confirmed = 0, retry = attempt.retry } = {}): void {
    const { item, queued, interruption, original } = attempt
    const frameId = screens.live()?.frameId
    state.retryOutput = { item, queued, message, partial: confirmed > 0, frameId, retry, interruption, original }
  }

  /** The way back begins with an interruption that is shown, and ends with the next cue of the list. */
  function followReturn({ item, queued, background, interruption, original }: Attempt): void {
    if (interruption !== undefined && original) {
      state.returnState = { original, interruption, itemId: item.id }
      operations.forgetInsertion()
    } else if (queued && !background) state.returnState = undefined
  }

  /** Answers whether the cue is where it should be. */
  async function settle(attempt: Attempt, result: DeliveryResult | undefined): Promise<boolean> {
    const { item, queued, background, owner } = attempt
    if (!result || result.confirmed > 0) followReturn(attempt)
    if (owner !== operations.ownerId()) return false
    const isComplete = !result || operations.isComplete(result)
    let isSaved = true
    if (!isComplete) {
      state.observedFrame = screens.live()?.frameId
      offerRetry(attempt, resultMessage(result), { confirmed: result.confirmed, retry: result.retry })
    } else if (queued) isSaved = await saveCursor(item, owner)

    if (state.retryOutput) operations.feedback('', state.retryOutput.message)
    else if (isSaved) {
      operations.feedback(background ? t('正在后台播放，大屏保持原画面。') : result && resultMessage(result))
    }
    operations.sync(true)
    return isComplete
  }

  async function play(cue: Playable, given: OutputRetry | undefined): Promise<boolean> {
    let attempt: Attempt | undefined
    const owner = operations.ownerId()
    try {
      attempt = await prepare(cue, given)
      const { item, background, interruption, original, retry } = attempt
      if (!background) operations.feedback(t('正在发送画面…'))
      return await settle(attempt, await (retry ? retry() : options.play(item, { interruption, original })))
    } catch (error) {
      const message = failureReason(error, '播放失败，请检查素材。')
      if (attempt && !attempt.background && owner === operations.ownerId()) offerRetry(attempt, message)
      operations.feedback(state.retryOutput ? '' : message, message)
      return false
    }
  }

  /** The list goes on from what is interrupted, not from what interrupts it. */
  const nextTarget: RunnerOperations['flowTarget'] = direction =>
    flowTarget(state, uncovered(state.returnState?.original ?? screens.live()), direction)

  async function moveFlow(direction: 1 | -1): Promise<void> {
    const target = state.retryOutput?.queued ? undefined : nextTarget(direction)
    if (target) await start(target, { follow: true })
  }

  async function start(cue: Playable, { follow = false, attempt }: Parameters<RunnerOperations['start']>[1] = {}) {
    if (screens.isBusy()) {
      operations.feedback(t('投影操作正在进行，请稍候。'))
      return false
    }
    if (operations.controlsBusy()) return false
    const owner = operations.ownerId()
    if (!isBackground(cue)) state.retryOutput = undefined
    state.playing = true
    operations.render()
    const isComplete = await play(cue, attempt)
    state.playing = false
    if (follow && isComplete && cue.id !== undefined && owner === operations.ownerId()) {
      operations.renderNow()
      operations.revealFlowItem(cue.id)
    } else operations.render()
    // The list waits for the operator, who may work with the drawer closed and would not know why.
    if (!isComplete && state.items.some(({ id }) => id === cue.id)) options.openWorkbench()
    return isComplete
  }

  return {
    start,
    flowTarget: nextTarget,
    moveFlow,
    saveCursor,
    advanceDocument(deck, direction, { fromOutput = false } = {}) {
      const isPlayed = operations.sameDocument(deck) || (state.usingSavedFlow && operations.queuedDocument(deck))
      const current = state.items.find(({ id }) => id === state.lastPlayed)
      if (state.isLegacy || !isPlayed || !options.hasLiveOutput() || !current) return false
      if (fromOutput && !(documentPage(current) && matches(current, deck))) return false
      void moveFlow(direction)
      return true
    },
    matches: (cue, frame = screens.live()) => matches(cue, frame, options.audio.state()),
    cuesOnAir() {
      const frame = options.getOnAir()
      const audio = options.audio.state()
      const matching = state.items.filter(cue => matches(cue, frame, audio))
      return new Set(pickOnAir(matching, state.playedCueIds).map(({ id }) => id))
    },
  }
}
