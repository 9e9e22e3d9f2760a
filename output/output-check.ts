// How the output stands before a service, and the test picture that puts it to the proof.

import type { OutputReadiness } from '../assistant/live-assistant.ts'
import type { LiveState } from '../common/frames/live-state.ts'
import { joinList, t } from '../common/i18n.ts'
import type { OutputStatus } from '../common/projection-status.ts'
import { confirmFrame, deliveryEnd } from './confirmation.ts'
import { restoreOutputSnapshot, sendFrame } from './delivery.ts'
import { requestDesktop } from './desktop-windows.ts'
import { refuseWithoutScreens } from './lost-screens.ts'
import { withSize } from './projection-settings/displays.ts'
import { intendedTargets } from './receipts.ts'
import { isProjectorOpen, outputState } from './state.ts'

/** What was live, and how the windows stood, before the running test. */
let outputTest: { previous: LiveState | undefined; status: OutputStatus } | undefined

/** Real content that the test must not replace. */
function meaningfulOutput(): boolean {
  const { sent, desktopState } = outputState
  const isShowing = isProjectorOpen() || desktopState.status === 'minimized'
  return sent !== undefined && !sent.screenTest && sent.kind !== 'black' && isShowing
}

const missingDisplays = () => {
  const { selection, displays } = outputState.desktopState
  return (selection ?? []).filter(({ id }) => !displays.some(display => display.id === id))
}

function readinessTargetNames(): string[] {
  const { displays, targetIds } = outputState.desktopState
  const connected = targetIds.map(id => {
    const display = displays.find(entry => entry.id === id)
    const name = withSize(display?.name ?? String(id))
    return display?.console ? `${name} · ${t('控制台所在屏')}` : name
  })
  return [...connected, ...missingDisplays().map(({ name }) => t('{0}（未连接）', [withSize(name)]))]
}

export async function inspectOutputReadiness({ refreshScreens = false } = {}): Promise<OutputReadiness> {
  if (refreshScreens) await requestDesktop('status')
  const { status, targetIds } = outputState.desktopState
  const screens = joinList(readinessTargetNames()) || t('未选择或未连接屏幕。')
  const onAir = meaningfulOutput()
  return {
    screens: status === 'minimized' ? `${screens} · ${t('投影已收起')}` : screens,
    onAir,
    blocking: Math.max(missingDisplays().length, targetIds.length ? 0 : 1),
    testing: outputTest !== undefined,
    canTest: targetIds.length > 0 && (!onAir || isProjectorOpen()),
  }
}

/** Shows the test picture, or ends it. With real content on the screens it only counts who shows that. */
export async function runOutputCheck(): Promise<string> {
  if (outputTest) {
    await stopOutputTest()
    return t('测试已结束。')
  }
  if (meaningfulOutput()) {
    if (!isProjectorOpen()) throw new Error(t('请先恢复投影窗口。'))
    return (await confirmFrame(outputState.sent!.frameId, intendedTargets())).message
  }
  // A test that is refused must not count as running.
  refuseWithoutScreens()
  // The picture of a test that a reload of the console has cut off is nothing to go back to.
  const previous = outputState.sent?.screenTest ? undefined : outputState.sent
  outputTest = { previous, status: outputState.desktopState.status }
  try {
    const { message } = await sendFrame({
      kind: 'quick-page',
      title: t('投屏测试'),
      text: t('请确认大屏画面完整、文字清晰。'),
      screenTest: true,
    })
    return message
  } catch (error) {
    if (!outputState.sent?.screenTest) outputTest = undefined
    throw error
  }
}

export async function stopOutputTest(): Promise<void> {
  if (!outputTest || outputState.endingScene) return
  // A send that this ends forgets the test meanwhile.
  const test = outputTest
  outputState.endingScene = true
  try {
    await deliveryEnd()
    // What the operator has sent since stays as it is.
    if (outputState.sent?.screenTest || outputState.sent?.frameId === test.previous?.frameId) await endTest(test)
    if (outputTest === test) outputTest = undefined
  } finally {
    outputState.endingScene = false
  }
}

async function endTest({ previous, status }: NonNullable<typeof outputTest>): Promise<void> {
  if (status !== 'visible' && outputState.desktopState.status !== status) {
    const state = await requestDesktop(status === 'minimized' ? 'minimize' : 'close')
    if (state.visible.length || (status !== 'minimized' && state.status !== 'closed')) {
      throw new Error(t('仍有投影窗口打开，请重试。'))
    }
  }
  if (outputState.sent?.screenTest) restoreOutputSnapshot(previous, outputState.sent.frameId)
}
