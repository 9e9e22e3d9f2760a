// The track of a running transfer, which takes the place of the page's foot.
import type { FileLibraryProgress } from '../../common/account-records.ts'
import { getLanguage, t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'

/**
 * Typed by the stages, so a new stage without a text fails the type check.
 */
const labels: Record<FileLibraryProgress['stage'], string> = {
  upload: '正在上传「{0}」…',
  sending: '正在发送「{0}」…',
  saving: '正在等待云端确认「{0}」…',
  uploaded: '「{0}」已上传',
  download: '正在下载「{0}」…',
}

export interface TransferTrack {
  show(progress: FileLibraryProgress): void
  hide(): void
  /** Of the running operation. */
  readonly isCancelled: boolean
  /** Before an operation, which nobody has cancelled yet. */
  reset(): void
}

export function createTransferTrack(cancel: () => void): TransferTrack {
  const actions = $('#file-library-actions')
  const track = $('#file-library-transfer')
  const label = $('#file-library-transfer-label')
  const bar = $<HTMLProgressElement>('#file-library-progress')
  const percent = $('#file-library-percent')
  const button = $<HTMLButtonElement>('#file-library-cancel')
  let isCancelled = false

  // Track and actions share one place, so each call shows one and hides the other.
  const toggle = (isShown: boolean) => {
    track.hidden = !isShown
    actions.hidden = isShown
  }

  button.addEventListener('click', () => {
    // Set before `cancel` runs, so that whatever it sets off already reads true. The button stays
    // disabled until `reset`.
    isCancelled = button.disabled = true
    cancel()
  })

  return {
    get isCancelled() {
      return isCancelled
    },
    show({ stage, name, bytes, total }) {
      toggle(true)
      const text = t(labels[stage], [name])
      // Screen readers read it again whenever it is written.
      if (label.textContent !== text) label.textContent = label.title = text
      if (stage === 'saving') {
        // A progress element without a value shows movement without a share, as there is none to
        // tell while the cloud confirms.
        bar.removeAttribute('value')
        percent.textContent = ''
      } else {
        // Rounded down, so 100 % stands only for a finished transfer: 999 of 1000 bytes give
        // floor(99.9) / 100 = 0.99. A total of 0 counts as full.
        const share = total > 0 ? Math.floor((bytes * 100) / total) / 100 : 1
        bar.value = share
        percent.textContent = new Intl.NumberFormat(getLanguage(), { style: 'percent' }).format(share)
      }
      // The actions that may have held the focus are now hidden. Later reports have more than 0
      // bytes and leave the focus alone.
      if (bytes === 0) button.focus({ preventScroll: true })
    },
    hide: () => toggle(false),
    reset() {
      isCancelled = button.disabled = false
    },
  }
}
