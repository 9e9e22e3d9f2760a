// The account in the console: the menu "我的" in the top bar and the personal center behind it.
import { failureMessage, t } from '../common/i18n.ts'
import { element } from '../common/ui-actions.ts'
import { createAccountDialog } from './account-ui/dialog.ts'
import { createAccountMenu } from './account-ui/menu.ts'
import { createAccountModel, isSignedIn, signedOut } from './account-ui/model.ts'

export interface AccountUI {
  /** Settles once the account has been read at start; it never fails. */
  readonly ready: Promise<void>
  open(options?: { fromMenu?: boolean }): void
}

export function setupAccountUI(): AccountUI {
  const { subscriptionControl } = window
  if (!subscriptionControl) return { ready: Promise.resolve(), open() {} }

  const model = createAccountModel()
  const dialog = createAccountDialog(model)
  createAccountMenu({
    model,
    openDialog: () => dialog.open({ fromMenu: true }),
    signOut: dialog.signOut,
  })

  subscriptionControl.onExpired(() => model.set({ ...signedOut, expired: true }))

  async function readFirst(): Promise<void> {
    const note = element('p', 'account-start', t('正在校验登录和账号权限…'))
    note.role = 'status'
    document.body.append(note)
    try {
      model.set(await subscriptionControl.account())
    } catch (error) {
      dialog.setNotice(failureMessage(error))
    }
    note.remove()
    for (const event of ['focus', 'online']) window.addEventListener(event, reconnect)
  }

  /** The account is back by itself once the network is. */
  async function reconnect(): Promise<void> {
    if (!isSignedIn(model) || !model.state.offline || model.isBusy) return
    const state = await subscriptionControl.account().catch(() => undefined)
    if (state && !model.isBusy) model.set(state)
  }

  return { ready: readFirst(), open: dialog.open }
}
