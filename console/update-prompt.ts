// The dialog that looks for a new version and opens its download.
import type { UpdateAnswer } from '../common/bridge-api.ts'
import { t } from '../common/i18n.ts'
import { $, type FeedbackState, setFeedbackState } from '../common/ui-actions.ts'

/**
 * Gives the text and state as a pair, which the caller spreads into setFeedbackState. The default
 * covers the error status as well as one not known here.
 */
function outcome({ status, currentVersion, version }: UpdateAnswer): [text: string, state: FeedbackState] {
  switch (status) {
    case 'available':
      return [t('发现新版本 {1}。当前版本为 {0}。', [currentVersion, version]), '']
    case 'current':
      return [t('当前已是最新版本（{0}）。', [currentVersion]), 'success']
    case 'unavailable':
      return [t('当前系统和处理器架构暂无可下载的版本。'), '']
    case 'unconfigured':
      return [t('此版本尚未配置更新服务。'), '']
    default:
      return [t('无法检查更新，请稍后重试。'), 'error']
  }
}

export function setupUpdatePrompt(): void {
  const dialog = $<HTMLDialogElement>('#update-check-dialog')
  const line = $('#update-check-feedback')
  const check = $<HTMLButtonElement>('#check-for-update')
  const download = $<HTMLButtonElement>('#download-update')
  check.hidden = false

  check.addEventListener('click', async () => {
    // Disabled until the answer is in, so two checks can't overlap. The download button of an
    // earlier answer is hidden for the same time.
    check.disabled = true
    download.hidden = true
    setFeedbackState(line, t('正在检查更新…'), 'working')
    dialog.showModal()
    // A rejected call becomes an error status, so the lines below still run and the button is
    // enabled again.
    const answer = await window.desktopUpdates.check().catch((): UpdateAnswer => ({ status: 'error' }))
    setFeedbackState(line, ...outcome(answer))
    download.hidden = answer.status !== 'available'
    check.disabled = false
  })

  download.addEventListener('click', async () => {
    check.disabled = download.disabled = true
    // A rejection counts as not opened: the dialog then stays, with the message, and both buttons
    // can be used for another try.
    const opened = await window.desktopUpdates.download().catch(() => false)
    if (opened) dialog.close()
    else setFeedbackState(line, t('无法打开下载链接，请重试。'), 'error')
    check.disabled = download.disabled = false
  })
}
