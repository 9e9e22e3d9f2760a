// The push button: turns the preview of the current mode into a frame, delivers it and tells how it went.

import type { CountdownFrame } from '../common/frames/media.ts'
import type { ScriptureFrame } from '../common/frames/scripture.ts'
import { t } from '../common/i18n.ts'
import { $ } from '../common/ui-actions.ts'
import { countdownState } from '../media/countdown.ts'
import { outcomeText } from '../output/confirmation.ts'
import { sendFrame } from '../output/delivery.ts'
import { displayFeedback, outputError } from '../output/desktop-windows.ts'
import { frameReceiptCount, intendedTargets } from '../output/receipts.ts'
import { sameScriptureEdition } from '../scripture/bible-versions.ts'
import { sermonLabel } from '../scripture/frame-label.ts'
import { sameRanges } from '../scripture/ranges.ts'
import { clearMusicFeedback, runningCountdown } from './modes/countdown.ts'
import { hymnPushState } from './modes/hymns.ts'
import { videoPushState } from './modes/media.ts'
import { scripturePreviewState } from './modes/scripture.ts'
import { operations } from './operations.ts'
import { type DeliveryResult, outputBusy, shell } from './shell-state.ts'

type Send = () => Promise<DeliveryResult>

let storedRetry: (() => Promise<void>) | undefined
/** The frame of the reported push, while some screens have not confirmed it. */
let incomplete: string | undefined

/** Without arguments it clears the outcome of the last push. */
export function setPreviewDeliveryFeedback(
  message = '',
  retry?: () => Promise<void>,
  state: 'working' | 'success' | 'error' = 'error',
): void {
  storedRetry = retry
  incomplete = undefined
  $('#push-retry').hidden = !retry
  displayFeedback(message, state)
}

/** A slow screen can confirm the frame after the push was reported as incomplete, or after its window was rebuilt. */
export function followLateScreens(): void {
  const targets = intendedTargets()
  if (outputBusy() || !incomplete || frameReceiptCount(incomplete, targets) < targets.length) return
  setPreviewDeliveryFeedback(outcomeText(targets.length, targets.length), undefined, 'success')
}

export const retryPush = (): Promise<void> | undefined => storedRetry?.()

/** Runs one send with its feedback; `afterDelivery` runs when at least one screen shows the frame. */
export async function sendPreview(send: Send, afterDelivery?: () => void): Promise<void> {
  if (outputBusy()) return
  const { mode } = shell
  // The operator may have gone on to another mode, whose line says nothing about this push.
  const report = (message: string, retry?: Send, state?: 'success' | 'error') => {
    if (shell.mode !== mode) return
    setPreviewDeliveryFeedback(message, retry && (() => sendPreview(retry, afterDelivery)), state)
  }
  setPreviewDeliveryFeedback(t('正在发送画面…'), undefined, 'working')
  try {
    const { confirmed, frameId, message, missing, retry } = await send()
    if (confirmed) afterDelivery?.()
    const names = missing.length ? ` · ${t('未确认屏幕：{0}', [missing.join('、')])}` : ''
    report(message + names, retry, missing.length ? 'error' : 'success')
    if (confirmed && missing.length && shell.mode === mode) incomplete = frameId
  } catch (error) {
    report(outputError(error), send)
  }
}

export async function push(): Promise<void> {
  const button = $<HTMLButtonElement>('#push')
  if (button.disabled) return
  const hadFocus = document.activeElement === button
  await pushes[shell.mode]()
  // The browser took the focus from it while it was disabled for the delivery.
  if (hadFocus && document.activeElement === document.body) button.focus({ preventScroll: true })
}

const rememberLive = (): void => {
  if (shell.live) operations.rememberRecent(shell.live)
}

const pushes = {
  countdown: pushCountdown,
  media: pushVideo,
  presentation: pushSlide,
  hymns: pushHymn,
  bible: pushPassage,
}

async function pushCountdown(): Promise<void> {
  const task = shell.countdownWorkspace?.current()
  if (!task) return
  const running = runningCountdown()
  const frame = running ?? { ...countdownState(task), runId: crypto.randomUUID() }
  await sendPreview(() =>
    sendFrame(frame, () => {
      clearMusicFeedback()
      // A run that goes on keeps its music as it is.
      if (!running) shell.countdownSound?.arm(shell.live as CountdownFrame, task)
    }),
  )
}

async function pushVideo(): Promise<void> {
  const frame = videoPushState()
  if (frame) await sendPreview(() => sendFrame(frame, () => shell.mediaWorkspace?.pauseAudio()))
}

async function pushSlide(): Promise<void> {
  const state = shell.presentation?.current()
  if (!state) return
  const isStillSelected = () =>
    shell.mode === 'presentation' && JSON.stringify(shell.presentation?.current()) === JSON.stringify(state)
  await sendPreview(
    async () => {
      await shell.liveAssistant?.prepareDocument(state)
      return sendFrame(state, () => {
        shell.countdownSound?.stop()
        rememberLive()
      })
    },
    () => {
      if (isStillSelected()) shell.presentation?.enterBroadcast()
    },
  )
}

async function pushHymn(): Promise<void> {
  const frame = hymnPushState()
  if (frame) await sendPreview(() => sendFrame(frame, rememberLive))
}

async function pushPassage(): Promise<void> {
  const frame = scripturePreviewState()
  const draft = shell.sameScreenDraft
  await sendPreview(() =>
    sendFrame(frame, () => {
      // A draft that was edited during the delivery is a new one, and stays.
      if (draft && draft === shell.sameScreenDraft && sendsDraft(frame, draft)) {
        operations.saveSameScreenDraft([])
        operations.renderPreview()
      }
      rememberLive()
    }),
  )
}

function sendsDraft(frame: ScriptureFrame, draft: NonNullable<typeof shell.sameScreenDraft>): boolean {
  const isActiveEdition = shell.bibleEdition !== undefined && sameScriptureEdition(frame, shell.bibleEdition)
  return isActiveEdition && frame.queue === true && sameRanges(frame.ranges ?? [], draft)
}

/** Hands the previewed passage to the assistant, which shows it for a while over the frame on air. */
export function pushTemporary(): void {
  const button = $<HTMLButtonElement>('#scripture-push-temporary')
  if (shell.mode !== 'bible' || button.hidden || button.disabled) return
  const state = scripturePreviewState()
  shell.liveAssistant?.projectScripture({ kind: 'scripture', title: sermonLabel(state), state })
}
