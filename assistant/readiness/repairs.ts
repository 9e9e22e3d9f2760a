// Ends the problems that a check has found, each in its own way.

import { type Cue, readListRecord } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { storage } from '../../common/storage.ts'
import { element, type FeedbackState } from '../../common/ui-actions.ts'
import { acceptedFiles } from '../../media/clips.ts'
import { controlsBusy, ownerId } from '../busy.ts'
import { given } from '../given.ts'
import { leaveFlows } from '../list/managing.ts'
import { storeLocalMedia } from '../list/media-import.ts'
import { writeShortcuts } from '../list/shortcuts.ts'
import { mutate, setFlow } from '../list/store.ts'
import { checkTimeoutMs } from '../options.ts'
import { showFlowUpdates } from '../panel/flow-updates.ts'
import { revealFlowItem } from '../panel/panel.ts'
import { pickItem } from '../panel/preview.ts'
import { focusRow } from '../row-focus.ts'
import { state } from '../state.ts'
import { deadline, type Issue, type Repair } from './scan.ts'
import type { Clip } from './trial.ts'

/**
 * Limits the download alone. The check that follows it has its own limit, checkTimeoutMs.
 */
const downloadTimeoutMs = 60_000

/** The dialog in which a repair was asked for. */
export interface OpenCheck {
  /** The list that is checked. */
  readonly flowId: string
  isShown(): boolean
  /** Ends with the report that is shown. */
  signal(): AbortSignal
  /** One action at a time; tells what it fails with. */
  run(action: () => Promise<unknown>): Promise<void>
  tell(text: string, state?: FeedbackState): void
  checkAgain(): Promise<void>
  /** Lets go of the dialog, which stays open. False when it has been closed meanwhile. */
  leave(): Promise<boolean>
  close(): void
  /** From the beginning, in a dialog of its own. */
  again(): void
}

/**
 * Returns the one function that the buttons of the report call. Apart from choosing a file, each
 * repair goes through check.run(), which refuses a second action and tells an error that is thrown
 * here.
 */
export function createRepairs(check: OpenCheck) {
  const { checkItem } = given.outputChecks
  /** Held while the system's dialog is open. */
  let chooser: HTMLInputElement | undefined

  // Both ways out of the update screen, going back and applying, open a fresh check. If the screen
  // can't be shown, the check is reopened too, so the operator isn't left without either.
  async function reviewUpdates(): Promise<void> {
    if (!(await check.leave())) return
    try {
      await showFlowUpdates(check.again, { afterApply: check.again })
    } catch (error) {
      check.again()
      throw error
    }
  }

  async function download(item: Cue): Promise<void> {
    // Taken once at the start, since checkAgain() below replaces the signal of the dialog.
    const signal = check.signal()
    check.tell(t('正在下载歌谱…'), 'working')
    try {
      await checkItem(item, deadline(signal, downloadTimeoutMs), { download: true })
      // Asks again without downloading: a download may succeed although the score could not be
      // kept.
      await checkItem(item, deadline(signal, checkTimeoutMs))
    } catch (error) {
      if (signal.aborted) {
        // The line outlives the dialog.
        check.tell('')
        return
      }
      const isStillMissing = error instanceof Error && error.cause === 'download-score'
      throw isStillMissing ? new Error(t('歌谱缓存写入失败，请重试。')) : error
    }
    if (signal.aborted || !check.isShown()) return
    // The report is renewed first, so that the message of success appears beside a list without
    // the problem.
    await check.checkAgain()
    check.tell(t('歌谱已下载到本机。'), 'success')
  }

  async function replace(clip: Clip, shortcut: boolean, file: File): Promise<void> {
    const { mediaId, duration, file: stored } = await storeLocalMedia(file, clip.kind)
    void given.refreshMediaLibrary()
    // The file is stored by now and stays in the library. The cue is left alone if the dialog has
    // gone or another list is open.
    if (!check.isShown() || ownerId() !== check.flowId) return
    // Compares the mediaId as well as the id, so a cue that was given another file meanwhile is
    // not overwritten.
    const isMeant = (entry: Cue) => entry.id === clip.id && 'mediaId' in entry && entry.mediaId === clip.mediaId
    const isSaved = shortcut
      ? await writeShortcuts(items =>
          items.map(entry => (isMeant(entry) ? ({ ...entry, mediaId, duration } as typeof entry) : entry)),
        )
      : await mutate(
          list => list.map(cue => (isMeant(cue) ? ({ ...cue, mediaId, duration, file: stored } as Cue) : cue)),
          check.flowId,
        )
    // The list refused the write, so nothing has been replaced.
    if (!isSaved) throw new Error(t('正在执行，请稍候。'))
    if (!check.isShown()) return
    await check.checkAgain()
    check.tell(t('素材已替换。'), 'success')
  }

  function chooseReplacement(clip: Clip, shortcut: boolean): void {
    const input = element('input')
    input.type = 'file'
    input.accept = acceptedFiles(clip.kind)
    input.addEventListener('change', () => {
      const file = input.files?.[0]
      // The operator may take any time to choose, so the state is looked at again before the file
      // is used.
      if (!file || !check.isShown() || controlsBusy()) return
      void check.run(() => replace(clip, shortcut, file))
    })
    chooser = input
    chooser.click()
  }

  // Leaves the check, then reads the list anew, as the cue may have been removed since the report.
  // setFlow() comes before picking and focusing, so that the row is drawn from the same record.
  async function locate({ id }: Cue): Promise<void> {
    if (!(await check.leave())) return
    check.close()
    leaveFlows()
    given.openWorkbench()
    const record = await storage.get('preferences', check.flowId, { files: false })
    const cue = readListRecord(record).liveQueue.find(each => each.id === id)
    if (ownerId() !== check.flowId || !cue) return
    setFlow(state.owner, record)
    pickItem(cue)
    focusRow(revealFlowItem(id, { expand: true }))
  }

  return ({ item, shortcut = false }: Issue, repair: Repair): void => {
    // The problem of an empty list belongs to no item, so there is nothing to repair.
    if (!item) return
    if (repair === 'replace') chooseReplacement(item as Clip, shortcut)
    else if (repair === 'download') void check.run(() => download(item))
    else if (repair === 'update') void check.run(reviewUpdates)
    else void check.run(() => locate(item))
  }
}
