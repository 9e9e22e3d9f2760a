// What the operator does with cloud files: one operation at a time, whose outcome stands in the status line as
// long as the page stays open.
import type { CloudFileLink, FileUploads } from '../../common/account-records.ts'
import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import { $, type FeedbackState, type HostFailure, hostValue } from '../../common/ui-actions.ts'
import { readCloudFiles } from './files.ts'
import type { ImportTarget, LibraryState } from './state.ts'
import type { TransferTrack } from './transfer-track.ts'
import type { LibraryView } from './view.ts'

export interface OperationOptions {
  state: LibraryState
  view: LibraryView
  track: TransferTrack
  /** The service has answered with files: the library is there. */
  listed(): void
  close(): void
}

export interface Operations {
  load(): void
  upload(): void
  remove(): void
  /** Imports or downloads the chosen file. */
  use(): void
  reveal(): void
}

interface RunOptions {
  /** Gets the focus at the end, when it can take it. */
  focus: HTMLElement
  canLeave?: boolean
}

/** What is to be said of an operation. */
type Outcome = [text?: string, state?: FeedbackState]

const cancelled = () => t('已取消传输。')

/**
 * Joins the parts that apply into one line. With a count of 2, one failure and no cancelling, it
 * gives the sentence for 2 files, then the failed name with its message.
 */
function describeUploads({ count, failures, canceled }: FileUploads): string {
  const failed = failures.map(({ name, message }) => `${name} · ${interfaceErrorMessage(message)}`)
  return [count > 0 && t('已上传 {0} 个文件。', [count]), ...failed, canceled && cancelled()].filter(Boolean).join(' ')
}

/**
 * A failed request and an answer that is not ok both leave `body` undefined, whose size can't
 * equal the expected number, so they end in the same error as a body cut short.
 */
async function fetchFile({ url, name, mime, size }: CloudFileLink): Promise<File> {
  const body = await fetch(url)
    .then(answer => (answer.ok ? answer.blob() : undefined))
    .catch(() => undefined)
  if (body?.size !== size) throw new Error('无法下载文件，请重试。')
  return new File([body], name, { type: mime })
}

/** As if the operator had chosen the file from the disk. */
function giveFile(input: HTMLInputElement, file: File): void {
  // An input's `files` takes only a FileList, and a DataTransfer is how a script gets one.
  const selection = new DataTransfer()
  selection.items.add(file)
  input.files = selection.files
  // Setting `files` fires no event by itself. Both events bubble, so listeners further up hear of
  // the file too.
  for (const name of ['input', 'change']) input.dispatchEvent(new Event(name, { bubbles: true }))
}

/**
 * Asked after the download, since the place may have changed meanwhile: the file was chosen by the
 * old `accept`, and a disabled trigger means the input takes nothing now.
 */
const isUnchanged = ({ input, trigger, accept }: ImportTarget): boolean =>
  input.isConnected && !trigger.disabled && input.accept === accept

export function createOperations({ state, view, track, listed, close }: OperationOptions): Operations {
  const { fileLibraryControl } = window
  const title = $('#file-library-title')

  // Runs one operation and settles the page after it; a call while another runs does nothing. The
  // epoch is noted at the start and compared after the wait. Once it differs, neither outcome nor
  // error is shown and `isBusy` is left alone, because the state then belongs to a later opening
  // or account.
  async function run(
    operation: (isCurrent: () => boolean) => Promise<Outcome>,
    { focus, canLeave = false }: RunOptions,
  ): Promise<void> {
    if (state.isBusy) return
    const { epoch } = state
    const isCurrent = () => epoch === state.epoch
    // Set before anything is awaited, so that a second click already finds `isBusy`. Clearing
    // `downloaded` takes away the reveal button of an earlier download.
    Object.assign(state, { isBusy: true, canLeave, downloaded: undefined })
    track.reset()
    view.showStatus()
    view.draw()
    try {
      const outcome = await operation(isCurrent)
      if (isCurrent()) view.showStatus(...outcome)
    } catch (error) {
      if (!isCurrent()) return
      // A cancelled transfer can end as a thrown error; it is told as a cancelling, not as a
      // failure.
      if (track.isCancelled) view.showStatus(cancelled())
      else view.showStatus(interfaceErrorMessage(error), 'error')
    }
    if (!isCurrent()) return
    state.isBusy = false
    track.hide()
    view.draw()
    // Has to follow the draw above, which enables the controls again; asked earlier, the button
    // would still be disabled and the focus would go to the title.
    const canFocus = focus.checkVisibility() && !focus.matches(':disabled')
    ;(canFocus ? focus : title).focus({ preventScroll: true })
  }

  // Reads the list into the state. A failure is both kept in `loadError`, for the place of the
  // list, and thrown: `load` swallows it, while `readChangedList` adds it to its own message. With
  // an outdated epoch it returns quietly and leaves the state as it is.
  async function readList(isCurrent: () => boolean): Promise<void> {
    state.loadError = ''
    view.draw()
    try {
      const list = readCloudFiles(hostValue(await fileLibraryControl.call('list')))
      // An answer without a list of files joins the path of a failed call.
      if (!list) throw new Error('账号服务暂时不可用，请稍后重试。')
      if (!isCurrent()) return
      state.list = list
      listed()
    } catch (error) {
      if (!isCurrent()) return
      const isMissing = (error as HostFailure).status === 404
      state.loadError = isMissing ? t('资料库服务尚未更新。') : interfaceErrorMessage(error)
      throw new Error(state.loadError)
    } finally {
      // Draws while the operation still counts as busy, so the new list or the error shows before
      // `run` ends.
      if (isCurrent()) view.draw()
    }
  }

  /** What was done stays done, and is told, when the list can't be read after it. */
  async function readChangedList(isCurrent: () => boolean, done: string): Promise<Outcome> {
    try {
      // With an outdated epoch the list is not read, and `run` drops the text that is returned.
      if (isCurrent()) await readList(isCurrent)
      return [done]
    } catch {
      // One reason may have spoiled both.
      const reason = done.includes(state.loadError) ? '' : state.loadError
      return [`${done} ${reason}`.trim(), 'error']
    }
  }

  // Needs a selection, which `use` checks before it starts. Only an answer with both `saved` and
  // `revealId` fills `downloaded`; any other that was not cancelled leaves the status line empty.
  async function download(isCurrent: () => boolean): Promise<Outcome> {
    const { id } = state.selected!
    const { saved, canceled, revealId } = hostValue(await fileLibraryControl.call('download', id))
    if (!isCurrent()) return []
    if (canceled) return [cancelled()]
    if (!saved || !revealId) return []
    state.downloaded = { fileId: id, revealId }
    return [t('已下载到本机'), 'success']
  }

  async function importFile(target: ImportTarget, isCurrent: () => boolean): Promise<Outcome> {
    const { id, name } = state.selected!
    view.showStatus(t('正在下载「{0}」…', [name]), 'working')
    const file = await fetchFile(hostValue(await fileLibraryControl.call('import', id)))
    // The fetch may have finished although the operator cancelled, and then the file must not
    // reach the input.
    if (track.isCancelled) return [cancelled()]
    // An outdated epoch throws here too, but `run` keeps that silent. The message is seen only
    // when the input has changed under a page that is still open.
    if (!isCurrent() || !isUnchanged(target)) throw new Error('导入位置已变化，请重新选择文件。')
    // Closes first, so that whatever the input's events set off comes after the library has gone.
    close()
    giveFile(target.input, file)
    return []
  }

  return {
    load() {
      run(
        async isCurrent => {
          // The failure stands in the list's place, with the button to try again.
          await readList(isCurrent).catch(() => {})
          return []
        },
        { focus: title, canLeave: true },
      )
    },
    upload() {
      run(
        async isCurrent => {
          const uploads = hostValue(await fileLibraryControl.call('upload'))
          // The list is read again even after failures or a cancelling, as some of the files may
          // have gone up.
          return readChangedList(isCurrent, describeUploads(uploads))
        },
        { focus: $('#file-library-upload') },
      )
    },
    remove() {
      const { selected } = state
      // With a target the page only serves to choose a file, so nothing is deleted from there.
      if (!selected || state.target) return
      run(
        async isCurrent => {
          hostValue(await fileLibraryControl.call('delete', selected.id))
          return readChangedList(isCurrent, t('已删除云端文件。'))
        },
        { focus: $('#file-library-search') },
      )
    },
    use() {
      const { selected, target } = state
      if (!selected) return
      run(isCurrent => (target ? importFile(target, isCurrent) : download(isCurrent)), {
        focus: $('#file-library-use'),
      })
    },
    // Stays outside `run`, which would clear the very `downloaded` it needs. It works only while
    // the downloaded file is the chosen one.
    async reveal() {
      const { downloaded, selected, isBusy } = state
      if (!downloaded || isBusy || selected?.id !== downloaded.fileId) return
      const button = $<HTMLButtonElement>('#file-library-reveal')
      // Keeps a second click out until `draw` sets the button by its rule again.
      button.disabled = true
      let next = button
      try {
        hostValue(await fileLibraryControl.call('reveal-download', downloaded.revealId))
      } catch (error) {
        // A new operation or opening has cleared or replaced the record; the status line is no
        // longer this call's to write.
        if (state.downloaded !== downloaded) return
        state.downloaded = undefined
        view.showStatus(interfaceErrorMessage(error), 'error')
        // The next draw hides the reveal button, as `downloaded` is gone, so the focus goes to the
        // button that can download again.
        next = $<HTMLButtonElement>('#file-library-use')
      }
      // Nothing else has happened meanwhile, and a disabled button has lost the focus.
      if (state.downloaded !== downloaded && next === button) return
      view.draw()
      next.focus({ preventScroll: true })
    },
  }
}
