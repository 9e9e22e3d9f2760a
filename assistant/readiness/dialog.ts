// The dialog of the opening check. It lives until it is closed or left for another screen.

import { readListRecord } from '../../common/flow-records.ts'
import { failureMessage, getLanguage, interfaceErrorMessage, t } from '../../common/i18n.ts'
import { whenChanged } from '../../common/signals.ts'
import { storage } from '../../common/storage.ts'
import {
  actionIcon,
  button,
  element,
  type FeedbackState,
  rescueFocus,
  setFeedbackState,
} from '../../common/ui-actions.ts'
import { feedback, ownerId } from '../busy.ts'
import { openDialog } from '../dialog.ts'
import { given } from '../given.ts'
import { showFlows } from '../list/managing.ts'
import { failureReason } from '../named-failure.ts'
import type { OutputReadiness } from '../options.ts'
import { state } from '../state.ts'
import { checkAnew, context, forgetReport, keepReport, setShown } from './readiness.ts'
import { createRepairs, type OpenCheck } from './repairs.ts'
import { drawReport } from './report.ts'
import { type Issue, type ScanResult, scanReadiness } from './scan.ts'
import { createTrial } from './trial.ts'

/**
 * With h23 midnight reads 00, so five past nine in the evening is 21:05:00 whatever clock the
 * language prefers.
 */
const twoDigits = { hour: '2-digit', minute: '2-digit', second: '2-digit', hourCycle: 'h23' } as const

/**
 * Builds the nodes without attaching them. The progress line is a status that is read out whole,
 * so a change of its text is announced as one message.
 */
function buildContent() {
  const body = element('div', 'dialog-body')
  const screens = element('dl', 'readiness-screens')
  const screenNames = element('dd', '', t('正在读取…'))
  screens.append(element('dt', '', t('目标屏幕')), screenNames)
  const report = element('div', 'readiness-report', t('正在读取…'))
  const progress = element('p', 'readiness-progress')
  progress.role = 'status'
  progress.ariaAtomic = 'true'
  return { body, screens, screenNames, report, progress }
}

/**
 * Opens the dialog and ties its parts together through the local variables below. The list is
 * fixed by flowId at opening, so a repair can tell later whether another list has taken its place.
 */
export function showReadiness(): void {
  const { outputChecks } = given
  const flowId = ownerId()
  const dialog = openDialog(t('开场检查'))
  const note = dialog.querySelector<HTMLElement>('.assistant-dialog-feedback')!
  const heading = dialog.querySelector<HTMLElement>('h2')!
  const { body, screens, screenNames, report, progress } = buildContent()
  // Read when a clip is tried, not now. Before the first inspection output is undefined, and
  // undefined !== false gives true: an unknown state counts as on air.
  const trial = createTrial(() => output?.onAir !== false)
  // Aborted once, at the end of the dialog, whereas checking is replaced by a new controller for
  // each check.
  const closing = new AbortController()
  let output: OutputReadiness | undefined
  let checking = new AbortController()
  // Set while a report is being made. isBusy is set while an action runs, and an action may itself
  // start a check, so the two can hold together.
  let isChecking = false
  let isBusy = false

  const isShown = () => !closing.signal.aborted && dialog.open && body.isConnected

  function tell(text: string, kind: FeedbackState = ''): void {
    feedback(text)
    setFeedbackState(note, text, kind)
  }

  const fail = (error: unknown) => tell(failureReason(error), 'error')

  // Controls

  const refresh = button(t('重新检查'), () => {
    // The button is marked as resting by ARIA alone and can still be clicked, so the guard has to
    // stand here.
    if (!isBusy && !isChecking) void checkAgain({ manual: true })
  })
  refresh.id = 'assistant-readiness-refresh'
  actionIcon(refresh, 'reset')
  const back = button(t('返回流程管理'), () => void returnToFlows().catch(fail), 'text')
  actionIcon(back, 'back')
  const display = button(t('选择投影屏幕'), () => void run(() => outputChecks.chooseDisplay(display)), 'text')
  actionIcon(display, 'settings')
  const test = button(t('测试画面'), () => void run(runTest), 'primary')
  test.id = 'assistant-readiness-test'
  actionIcon(test, 'screen')

  // A running test goes before onAir: when both are set, the button must offer to end the test.
  function testLabel(): string {
    if (output?.testing) return t('结束测试')
    return output?.onAir ? t('核对当前大屏') : t('测试画面')
  }

  function drawControls(): void {
    const isResting = isBusy || isChecking
    refresh.textContent = isChecking ? t('正在检查…') : t('重新检查')
    refresh.ariaDisabled = String(isResting)
    test.textContent = testLabel()
    // A running test can be ended even when canTest is false.
    test.disabled = isResting || !(output?.canTest || output?.testing)
    display.disabled = isResting
    for (const action of report.querySelectorAll('button')) action.disabled = isResting
  }

  // Leaves the buttons as they are. The callers run drawControls() afterwards, which reads the new
  // output.
  function showOutput(next: OutputReadiness): void {
    output = next
    screenNames.textContent = next.screens
    screens.dataset.state = next.blocking ? 'attention' : ''
  }

  // What the operator does

  /** A control that rests loses the focus, and one of a former report is gone. */
  function keepFocus(former: Element | null): void {
    // The first repair button in an open group comes before the refresh button, which is never
    // really disabled and so can take the focus.
    rescueFocus(former, report.querySelector('details[open] li > button'), refresh)
  }

  // Runs one action, then reads the screens again even if the action failed, because it may have
  // changed them before failing. isBusy holds until that reading is over, so a change of displays
  // in between starts no second check.
  async function run(action: () => Promise<unknown>): Promise<void> {
    if (isBusy || isChecking) return
    const focused = document.activeElement
    isBusy = true
    tell('')
    drawControls()
    try {
      await action()
    } catch (error) {
      fail(error)
    }
    try {
      if (isShown()) await inspectAgain()
    } catch (error) {
      fail(error)
    }
    isBusy = false
    // After the dialog has been closed or left, drawing is pointless and moving the focus would
    // take it from the next screen.
    if (!isShown()) return
    drawControls()
    keepFocus(focused)
  }

  // The result goes to the line in the dialog alone, not through feedback() as the messages of
  // tell() do.
  async function runTest(): Promise<void> {
    setFeedbackState(note, await outputChecks.test())
  }

  /** Possible at any time: a check of many files may take long. */
  async function returnToFlows(): Promise<void> {
    if (await leave()) showFlows()
  }

  // The report

  let lastReport: Parameters<typeof showReport> | undefined

  // Draws the report and keeps its arguments, so that inspectAgain() can draw it once more with
  // another count of screens without scanning the items.
  function showReport(key: string, results: readonly ScanResult[], isEmpty: boolean): void {
    lastReport = [key, results, isEmpty]
    const issues: Issue[] = results.flatMap(({ issue }) => issue ?? [])
    if (isEmpty) issues.unshift({ message: t('本场还没有待播项目。') })
    const blocking = output?.blocking ?? 0
    // Two items with a problem and one blocking screen leave 3 for the badge. The count is dropped
    // if the context has changed since the key was taken.
    keepReport(key, issues.length + blocking)
    const content = drawReport(
      { flowName: state.owner.name, results, issues, blocking },
      { repair, tryOut: (clip, row) => void trial.start(clip, row).catch(fail) },
    )
    report.replaceChildren(...content)
  }

  /** The report counts the problems of the screens, which the operator may just have ended. */
  async function inspectAgain(): Promise<void> {
    const former = output?.blocking
    showOutput(await outputChecks.inspect())
    // Without a report, or with the same count as before, there is nothing to redraw, and a clip
    // being tried goes on playing.
    if (!lastReport || output?.blocking === former) return
    trial.release()
    showReport(...lastReport)
  }

  // Reads the screens and the stored list together, then scans the list. After each wait an
  // aborted signal ends it, so a check that was replaced can't draw over the newer one.
  async function makeReport(signal: AbortSignal, isManual: boolean): Promise<void> {
    const [readiness, record] = await Promise.all([
      outputChecks.inspect({ refreshScreens: isManual }),
      storage.get('preferences', flowId, { files: false }),
    ])
    if (signal.aborted) return
    showOutput(readiness)
    const { liveQueue } = readListRecord(record)
    // Taken before the scan. If a file is written while the items are checked, the key no longer
    // matches and the count is not kept for the badge.
    const key = context()
    // checkAnew ignores what earlier checks have proven, so opening the dialog tests each item
    // again.
    const results = await scanReadiness(liveQueue, state.shortcuts, checkAnew, signal)
    if (signal.aborted) return
    showReport(key, results, !liveQueue.length)
    const time = new Date().toLocaleTimeString(getLanguage(), twoDigits)
    progress.textContent = isManual ? t('检查已完成 · {0}', [time]) : ''
  }

  function showFailure(error: unknown): void {
    // Otherwise the next action could bring back the report from before the failure.
    lastReport = undefined
    report.replaceChildren()
    forgetReport()
    const isSilent = !failureMessage(error)
    progress.textContent = isSilent ? t('检查失败，请重试。') : t('检查失败 · {0}', [interfaceErrorMessage(error)])
  }

  // Replaces a check that is still running. The former one is aborted first and must not touch the
  // flags any more, since they now belong to this one.
  async function checkAgain({ manual = false } = {}): Promise<void> {
    checking.abort()
    trial.release()
    checking = new AbortController()
    const { signal } = checking
    // Remembered before drawControls() disables the buttons, which may take the focus away.
    const focused = document.activeElement
    isChecking = true
    report.ariaBusy = 'true'
    progress.textContent = t('正在检查投影屏幕和本机素材…')
    drawControls()
    try {
      await makeReport(signal, manual)
    } catch (error) {
      if (!signal.aborted) showFailure(error)
    }
    if (signal.aborted) return
    isChecking = false
    report.ariaBusy = null
    drawControls()
    keepFocus(focused)
  }

  // The end

  function release(): void {
    // Makes isShown() false and removes the close listener and the follower of the displays, so a
    // later close of the same dialog doesn't release twice.
    closing.abort()
    // Lets the badge check by itself again.
    setShown(false)
    checking.abort()
    trial.release()
  }

  // Ends the test picture before letting go. If the dialog is closed during that wait, its close
  // listener has already released everything, and false tells the caller not to go on.
  async function leave(): Promise<boolean> {
    await outputChecks.stopTest()
    if (!isShown()) return false
    release()
    return true
  }

  const check: OpenCheck = {
    flowId,
    isShown,
    // A function, because each check brings a new controller and a stored signal would belong to
    // an old one.
    signal: () => checking.signal,
    run,
    tell,
    checkAgain,
    leave,
    close: () => dialog.close(),
    again: showReadiness,
  }
  const repair = createRepairs(check)

  const footer = element('footer')
  footer.append(back, display, test)
  body.append(screens, report, refresh, progress)
  // Set before the first check: it stops the check behind the badge, which would otherwise run
  // beside this one.
  setShown(true)
  dialog.classList.add('assistant-readiness-dialog')
  dialog.append(body, footer)
  dialog.addEventListener(
    'close',
    () => {
      release()
      outputChecks.stopTest().catch(fail)
    },
    { signal: closing.signal },
  )
  // A display has come or gone, or others were chosen. An action that is under way reads them at its end.
  const unfollow = whenChanged(outputChecks.revision, () => {
    if (!isBusy) void checkAgain()
  })
  closing.signal.addEventListener('abort', unfollow)
  // Focusable from code without becoming a stop of the Tab key.
  heading.tabIndex = -1
  heading.focus()
  void checkAgain()
}
