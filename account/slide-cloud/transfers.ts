// Lists, sends, fetches and deletes cloud copies, one at a time. What was begun for one account never shows for
// the next.
import type { CloudDocument, SlideCloudActions } from '../../common/account-records.ts'
import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import type { FeedbackState } from '../../common/ui-actions.ts'
import type { CloudCards } from './cards.ts'
import type { Confirmation } from './confirmation.ts'
import { type CloudDialog, formatMegabytes } from './dialog.ts'
import { type CloudFailure, cloudValue } from './service-answers.ts'

/** What the document library gives. */
export interface LibrarySide {
  /** Shows a message in the library's status line. */
  notice(message: string, state?: FeedbackState): void
  /** False while the library itself imports or exports, or a document is being edited. */
  canTransfer?(): boolean
  /** What a document of this title is called when it comes in; its own title without this. */
  newTitle?(title: string): string
  /** The library reads its documents again. */
  changed(): void | Promise<void>
}

interface TransferOptions extends LibrarySide {
  dialog: CloudDialog
  cards: CloudCards
  confirmation: Confirmation
  openButton: HTMLButtonElement
}

export interface CloudTransfers {
  refresh(): Promise<void>
  upload(deckId: string, fork: boolean): Promise<void>
  download(copy: CloudDocument): Promise<void>
  remove(copy: CloudDocument): Promise<void>
  changeAccount(): void
}

type Ask = <Action extends keyof SlideCloudActions>(action: Action, data?: object) => Promise<SlideCloudActions[Action]>

/** The table has the text without its numbers. */
function translateProgress(text: string): string {
  // `push` returns the new length, so one less is the number's index: "3/12" becomes "{0}/{1}"
  // with numbers ["3", "12"]. The replacing fills the array before `t` is called with it.
  const numbers: string[] = []
  return t(
    text.replace(/\d+/g, number => `{${numbers.push(number) - 1}}`),
    numbers,
  )
}

function adviceFor({ isOutdated }: CloudFailure): string {
  return isOutdated ? '请打开“我的云端”下载副本，或选择“另存一份云端文档”。' : '本机文档已保留，可重试。'
}

export function createCloudTransfers(options: TransferOptions): CloudTransfers {
  const { dialog, cards, confirmation, openButton, notice, changed } = options
  const { canTransfer = () => true, newTitle = title => title } = options
  const { slideCloudControl } = window
  /** Counts the accounts. */
  let account = 0
  /** The account for which something runs. */
  let running: number | undefined
  // Set when the account changes while work still runs for the old one; `run` reads and clears it
  // once that work has ended.
  let isRefreshWanted = false
  /** The library's line asks for a sign-in, until there is one. */
  let isSignInAsked = false

  function note(message: string, state: FeedbackState): void {
    dialog.say(message, state)
    notice(message, state)
  }

  function setRunning(value: number | undefined): void {
    running = value
    const isBusy = value !== undefined
    openButton.disabled = isBusy
    cards.setBusy(isBusy)
    dialog.setBusy(isBusy)
  }

  // The count goes up first, so that work still waiting for an answer finds its account gone. Then
  // whatever belonged to the old account is cleared: cards, an open question, the dialog's message
  // and list.
  function forgetAccount(vacancy: 'loading' | 'signed-out'): void {
    account += 1
    cards.show([])
    confirmation.decline()
    dialog.say()
    dialog.showVacancy(vacancy)
    changed()
  }

  /** Answers nothing when the work has failed, or when its account has gone meanwhile. */
  async function run<T>(
    work: (ask: Ask) => Promise<T>,
    failed: (failure: CloudFailure) => void,
    dropped: (failure: CloudFailure) => void = () => {},
  ): Promise<T | undefined> {
    // One piece of work at a time. A second caller gets undefined at once, and neither `failed`
    // nor `dropped` is called for it.
    if (running !== undefined) return undefined
    const own = account
    const ask: Ask = async (action, data) => {
      const value = cloudValue(await slideCloudControl.call(action, data))
      // Checked after the wait, since the account can change during it. Throwing stops the rest of
      // the work, so a late answer is neither shown nor followed by a further request. The catch
      // below then takes the path of `dropped`, because `own` no longer matches.
      if (own !== account) throw new Error('The answer is for another account')
      return value
    }
    setRunning(own)
    try {
      return await work(ask)
    } catch (error) {
      const failure = error as CloudFailure
      const isCurrent = own === account
      // A sign-out found by the service ends the account here just as `changeAccount` does, but
      // leaves the dialog at "signed-out". The failure then goes to `dropped`, not to `failed`, as
      // do failures of work whose account has changed.
      if (isCurrent && failure.isSignedOut) forgetAccount('signed-out')
      if (isCurrent && !failure.isSignedOut) failed(failure)
      else dropped(failure)
      return undefined
    } finally {
      // Must come before the refresh: `refresh` goes through `run` as well, and would be turned
      // away while `running` is still set.
      setRunning(undefined)
      if (isRefreshWanted) {
        isRefreshWanted = false
        if (dialog.isOpen()) refresh()
      }
    }
  }

  /** The library's line still tells of work that has ended. Who started it from a card sees nothing else. */
  function tellDropped(failure: CloudFailure): void {
    // Only a sign-out met while the dialog is closed is told in the library's line. In the other
    // cases the line is emptied, so that it doesn't go on saying "working".
    isSignInAsked = failure.isSignedOut && !dialog.isOpen()
    if (isSignInAsked) notice(interfaceErrorMessage(failure), 'error')
    else notice('')
  }

  const noteFailure = (failure: CloudFailure) => note(interfaceErrorMessage(failure), 'error')

  // Passes no `dropped`: after a sign-out or a change of account, `forgetAccount` has already
  // emptied the cards and set what the dialog shows.
  async function refresh(): Promise<void> {
    await run(
      async ask => {
        dialog.say()
        dialog.showVacancy('loading')
        const list = await ask('list')
        cards.show(list.links)
        dialog.showList(list)
      },
      failure => {
        cards.show([])
        dialog.showVacancy('error', interfaceErrorMessage(failure))
      },
    )
  }

  // The revision that was inspected and agreed to is handed back, and the upload sends it as
  // `expectedRevision`. Declining gives undefined, which ends the upload without a message.
  async function confirmUpload(ask: Ask, deckId: string, fork: boolean): Promise<string | undefined> {
    const { title, pages, bytes, accountId, accountLabel, revision } = await ask('inspect', { deckId })
    const isAccepted = await confirmation.ask({
      title: t(fork ? '另存一份云端文档' : '上传已保存的文档'),
      text: t('“{0}” · {1} 页 · 附件 {2}。将上传到账号 {3}，包含文档及图片、音视频等附件。本机文档保留。', [
        title,
        pages,
        formatMegabytes(bytes),
        accountLabel || accountId,
      ]),
      accept: t(fork ? '另存到云端' : '确认上传'),
    })
    return isAccepted ? revision : undefined
  }

  slideCloudControl.onProgress(text => {
    // False when nothing runs, and also when the running work belongs to an earlier account, whose
    // progress must not appear under the new one.
    if (running === account) note(translateProgress(text), 'working')
  })

  return {
    refresh,
    async upload(deckId, fork) {
      if (!canTransfer()) return
      const uploaded = await run(
        async ask => {
          const expectedRevision = await confirmUpload(ask, deckId, fork)
          if (!expectedRevision) return undefined
          note(t('正在上传，本机文档已保存…'), 'working')
          const version = await ask('upload', { deckId, fork, expectedRevision })
          note(t('文档已保存到云端，可在同账号的另一台电脑下载。'), 'success')
          return version
        },
        failure => note(`${interfaceErrorMessage(failure)} ${t(adviceFor(failure))}`, 'error'),
        tellDropped,
      )
      // Outside the work above, because `run` refuses a refresh from within itself. Failed,
      // dropped and declined uploads all give undefined and leave the list as it is.
      if (uploaded) await refresh()
    },
    async download({ id, version, title }) {
      if (!canTransfer()) return
      const downloaded = await run(
        async ask => {
          note(t('正在下载文档…'), 'working')
          const deck = await ask('download', { id, version, title: newTitle(title) })
          // Awaited inside the work, so the controls stay busy until the library has read its
          // documents again, and a failure there is reported like one of the download.
          await changed()
          return deck
        },
        noteFailure,
        tellDropped,
      )
      if (!downloaded) return
      await refresh()
      // Comes after the refresh, which begins with an empty `dialog.say()`.
      note(t('“{0}”已下载到本机。', [downloaded.title]), 'success')
    },
    async remove({ id, version, title }) {
      // Here the question is asked before `run`, so nothing is marked busy while it stands open.
      // Other work may start meanwhile; `run` checks again and then gives undefined, and nothing
      // is deleted.
      if (running !== undefined) return
      const isAccepted = await confirmation.ask({
        title: t('删除云端副本'),
        text: t('将删除云端的“{0}”。各电脑已经下载的本机文档会保留。', [title]),
        accept: t('删除云端副本'),
        isDangerous: true,
      })
      if (!isAccepted) return
      const isDeleted = await run(
        async ask => {
          await ask('delete', { id, version })
          // Tells success apart from the undefined that `run` gives for failed, dropped or refused
          // work.
          return true
        },
        noteFailure,
        tellDropped,
      )
      if (isDeleted) await refresh()
    },
    changeAccount() {
      forgetAccount('loading')
      if (isSignInAsked) notice('')
      isSignInAsked = false
      if (!dialog.isOpen()) return
      // Work for the old account isn't broken off, and a refresh now would be refused. The flag
      // leaves it to the end of that work.
      if (running === undefined) refresh()
      else isRefreshWanted = true
    },
  }
}
