// The account, its support messages and what it keeps in the cloud: files, documents and backgrounds.
import type { AccountState } from '../../common/account-records.ts'
import type { AccountClient } from '../account/account-client.ts'
import type { FileLibrary } from '../account/file-library.ts'
import type { MotionLibrary } from '../account/motion-library.ts'
import type { SlideCloud } from '../account/slide-cloud.ts'
import type { Host } from '../host.ts'
import { proposedName, writeWhole } from '../whole-file.ts'
import { answerConsole, hostResult } from './handle.ts'

/**
 * Failures inside hostResult come back as an answer with `ok: false`, so the page reads a result
 * and needn't catch a rejection.
 */
export function registerFileLibrary(host: Host, library: FileLibrary): void {
  answerConsole(
    host,
    'file-library:control',
    () => '无效的资料库请求。',
    (_event, action, id) => hostResult(() => library.control(action, id), host.text),
  )
}

export function registerSlideCloud(host: Host, slideCloud: SlideCloud): void {
  answerConsole(
    host,
    'slide-cloud:control',
    () => '无效的文档请求。',
    (_event, action, data) => hostResult(() => slideCloud(action, data)),
  )
}

export function registerMotionBackgrounds(host: Host, motion: MotionLibrary): void {
  answerConsole(
    host,
    'motion-backgrounds:control',
    () => '无效的背景请求。',
    async (_event, action, id) => {
      if (action === 'list') return motion.list()
      if (action !== 'download') throw new Error('无效的背景操作。')
      // The page learns only that the download ended: the result is dropped, and a failure rejects
      // the request.
      await motion.download(id)
      return undefined
    },
  )
}

export function registerSupport(host: Host, account: AccountClient): void {
  async function saveAttachment(id: unknown): Promise<{ saved: boolean }> {
    // Fetched before the dialog opens, because the proposed file name comes from the attachment
    // itself.
    const { name, bytes, active } = await account.supportDownload(id, false)
    const { canceled, filePath } = await host.shell.dialog.showSaveDialog(host.consoleWindow!, {
      title: host.text('下载反馈附件'),
      defaultPath: proposedName(name),
    })
    if (canceled || !filePath) return { saved: false }
    // Someone else may have signed in while the dialog was open.
    active()
    await writeWhole(filePath, file => file.writeFile(bytes))
    return { saved: true }
  }

  async function imageAddress(id: unknown): Promise<string> {
    const { mime, bytes } = await account.supportDownload(id, true)
    // The bytes of 'png' with the type image/png give data:image/png;base64,cG5n, which a page can
    // show without a further request.
    return `data:${mime};base64,${Buffer.from(bytes).toString('base64')}`
  }

  answerConsole(
    host,
    'support:control',
    () => '无效的反馈请求。',
    (_event, action, data) =>
      hostResult(async () => {
        // The data comes unchecked from the page. Null or undefined gives an undefined id here and
        // doesn't throw.
        const id = (data as { id?: unknown } | undefined | null)?.id
        if (action === 'image') return imageAddress(id)
        if (action === 'download') return saveAttachment(id)
        return account.support(action, data)
      }, host.text),
  )
}

/** The first request of the console page gets the answer that the start-up has already asked for. */
export function registerAccount(host: Host, account: AccountClient, firstState: Promise<AccountState>): void {
  // Emptied when read, so a failed start-up is reported once and the next question asks the
  // service afresh.
  let unread: Promise<AccountState> | undefined = firstState
  // Fulfils whether the start-up succeeded or failed. Without the second handler a failed start-up
  // would make every later action reject, a sign-in included.
  const settled = firstState.then(
    () => {},
    () => {},
  )

  function currentState(): Promise<AccountState> {
    const state = unread ?? account.state()
    unread = undefined
    return state
  }

  answerConsole(
    host,
    'subscription:control',
    () => '无效的授权请求。',
    async ({ sender }, action, values) => {
      // No action runs beside the start-up's own request for the account.
      await settled
      if (action === 'account') return currentState()
      if (action === 'forgot-password') {
        await account.forgotPassword(values)
        return undefined
      }
      // Only these four names may pick a method of the client below; the check also narrows the
      // type for that call.
      if (action !== 'login' && action !== 'register' && action !== 'logout' && action !== 'changePassword') {
        throw new Error('无效的授权操作。')
      }
      const answer = await account[action](values)
      // A registration that waits for confirmation hasn't changed the account, so the page isn't
      // told of a change.
      if ('verification' in answer) return answer
      // The window may have closed during the request, and sending to a destroyed page throws. The
      // message goes out before the answer, so the page hears of the change first.
      if (!sender.isDestroyed()) sender.send('subscription:account-change')
      return answer
    },
  )
}
