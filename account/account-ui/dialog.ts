// The personal center: reads the account, shows it or the sign-in screens, and runs one operation at a time.
import type { AccountState } from '../../common/account-records.ts'
import { getLanguage, interfaceErrorMessage, languageKey, t } from '../../common/i18n.ts'
import { localState } from '../../common/storage.ts'
import { $, rememberFocus, showFeedback } from '../../common/ui-actions.ts'
import { type AccountModel, isSignedIn } from './model.ts'
import { type NewPassword, setupPasswordForm } from './password.ts'

/**
 * The values are matched against the `data-view` of the parts in the dialog. `reading` also stands
 * while the sign-in screens are being loaded.
 */
type View = 'reading' | 'failed' | 'offline' | 'profile' | 'sign-in'

interface OpenOptions {
  /** The focus returns to the menu's entry. */
  fromMenu?: boolean
  /** Of an operation that was started outside the dialog. */
  failure?: string
}

export interface AccountDialog {
  open(options?: OpenOptions): void
  signOut(control: HTMLButtonElement): Promise<void>
  /** What stands above the sign-in screens when they are shown next. */
  setNotice(text: string): void
}

/**
 * Operations set the model or a message; `draw`, which follows the model, then picks the view. The
 * dialog's elements must be in the page when this is called.
 */
export function createAccountDialog(model: AccountModel): AccountDialog {
  const { subscriptionControl } = window
  const dialog = $<HTMLDialogElement>('#account-dialog')
  const content = $('#account-content')
  const password = $<HTMLDetailsElement>('#account-password')
  let openedFromMenu = false
  // Takes the sign-in screens away. While it is set, they are mounted, and nothing mounts them a
  // second time.
  let removeSignIn: (() => void) | undefined
  let notice = ''
  /** The newest reading of the account; older ones no longer count. */
  let reading = 0

  const showMessage = (text = '', state: '' | 'error' = '') => showFeedback($('#account-message'), text, state)

  // Leaving the sign-in view unmounts its screens, and what was typed there goes with them.
  function showView(view: View): void {
    dialog.dataset.view = view
    dialog.setAttribute('aria-labelledby', view === 'sign-in' ? 'customer-auth-title' : 'account-title')
    for (const part of dialog.querySelectorAll<HTMLElement>('[data-view]')) part.hidden = part.dataset.view !== view
    if (view !== 'sign-in') endSignIn()
  }

  function endSignIn(): void {
    removeSignIn?.()
    removeSignIn = undefined
  }

  // Two drawings in quick succession may both wait for the import. The first to get through sets
  // `removeSignIn`, and the other one then returns without mounting.
  async function showSignIn(): Promise<void> {
    const { mountDesktopAuth } = await import('../desktop-auth.tsx')
    // The dialog may have closed meanwhile, or somebody has signed in.
    if (!dialog.open || isSignedIn(model) || removeSignIn) return
    showView('sign-in')
    removeSignIn = mountDesktopAuth($('#account-sign-in'), {
      consoleLanguage: getLanguage(),
      hasConsoleLanguage: localState.getItem(languageKey) !== null,
      expired: model.state.expired === true,
      notice,
      submit: signIn,
    })
    // Shown once: screens mounted later start without it.
    notice = ''
  }

  function drawUpdateButton(): void {
    $<HTMLButtonElement>('#account-password-update').disabled = model.state.offline || model.isBusy
  }

  function draw(): void {
    const { state } = model
    // Also while the dialog is closed: nothing of an account stays on the page after it.
    $('#account-organization').textContent = state.account?.organization ?? ''
    $('#account-organization').hidden = !state.account?.organization
    $('#account-email').textContent = state.account?.email ?? ''
    $('#account-retry').hidden = !state.offline
    drawUpdateButton()
    // What was wrong at the start no longer is.
    if (isSignedIn(model)) notice = ''
    if (!dialog.open) return
    // With the sign-in screens already mounted, another signed-out state changes nothing here, so
    // entries in progress survive it.
    if (isSignedIn(model)) showView(state.account ? 'profile' : 'offline')
    else if (!removeSignIn) {
      showView('reading')
      showSignIn().catch(showReadFailure)
    }
  }

  async function signIn(mode: string, values: Record<string, unknown>): Promise<unknown> {
    if (mode === 'forgot') return subscriptionControl.forgotPassword(values)
    const answer = await (mode === 'register'
      ? subscriptionControl.register(values)
      : subscriptionControl.login(values))
    if ('verification' in answer) return answer
    // Closed before the model is set, so that `draw` stops ahead of choosing a view. The other way
    // round the profile would be put up in a dialog that is about to close.
    dialog.close()
    model.set(answer)
    return undefined
  }

  function take(state: AccountState): void {
    model.set(state)
    if (state.expired) showMessage(t('登录已过期，请重新登录。'))
  }

  function showReadFailure(error: unknown): void {
    showView('failed')
    showMessage(interfaceErrorMessage(error), 'error')
  }

  // If the dialog is closed and opened again during a slow reading, `reading` goes from 1 to 2.
  // The late answer still has 1 as its own number, so it neither sets the model nor ends the busy
  // mark of the second reading.
  async function read(): Promise<void> {
    reading += 1
    const own = reading
    showView('reading')
    content.ariaBusy = 'true'
    try {
      const state = await subscriptionControl.account()
      if (own === reading) take(state)
    } catch (error) {
      if (own === reading) showReadFailure(error)
    } finally {
      if (own === reading) content.ariaBusy = null
    }
  }

  function open({ fromMenu = false, failure = '' }: OpenOptions = {}): void {
    if (dialog.open) return
    openedFromMenu = fromMenu
    dialog.showModal()
    // Without a failure this clears the line. `read` does not touch the message at its start, so a
    // failure passed in stays visible while the account is read.
    showMessage(failure, 'error')
    read()
  }

  function showFailure(error: unknown): void {
    const failure = interfaceErrorMessage(error)
    if (dialog.open) showMessage(failure, 'error')
    // A sign-out from the menu: on a shared computer nobody may believe in one that failed.
    else open({ fromMenu: true, failure })
  }

  /** Runs an operation of a button, unless another one runs already. */
  async function run(control: HTMLButtonElement, operation: () => Promise<void>): Promise<void> {
    if (model.isBusy) return
    // Noted before the control is disabled, because a disabled button cannot keep the focus.
    const giveFocusBack = rememberFocus()
    // The flag also holds back the menu's reading and the reconnecting, whose answers could
    // otherwise overwrite the outcome of the operation.
    model.isBusy = control.disabled = true
    content.ariaBusy = 'true'
    showMessage()
    try {
      await operation()
    } catch (error) {
      showFailure(error)
    }
    model.isBusy = control.disabled = false
    content.ariaBusy = null
    // A drawing during the operation has disabled the button because of `isBusy`, so it is worked
    // out again after the flag is lowered.
    drawUpdateButton()
    if (dialog.open) giveFocusBack($('#account-close'))
  }

  const signOut = (control: HTMLButtonElement) =>
    run(control, async () => {
      model.set(await subscriptionControl.logout())
      showMessage(t('已退出账号。'))
    })

  async function changePassword(values: NewPassword): Promise<void> {
    const state = await subscriptionControl.changePassword(values)
    // Closing the section makes the password form reset itself.
    password.open = false
    // Set before the model, whose change leads to the sign-in screens; they take the notice when
    // they are mounted.
    notice = t('密码已修改，请使用新密码登录。')
    model.set(state)
  }

  setupPasswordForm((control, values) => run(control, () => changePassword(values)))
  for (const id of ['#account-reconnect', '#account-retry']) {
    const control = $<HTMLButtonElement>(id)
    control.addEventListener('click', () => run(control, async () => take(await subscriptionControl.account())))
  }
  const leave = $<HTMLButtonElement>('#account-leave')
  leave.addEventListener('click', () => signOut(leave))
  const reread = $<HTMLButtonElement>('#account-reread')
  // `read` shows its own failures, so `run` adds only the guard against a second operation and the
  // return of the focus.
  reread.addEventListener('click', () => run(reread, read))
  $('#account-close').addEventListener('click', () => dialog.close())
  // Runs however the dialog was closed: by its button, with Escape or after a sign-in.
  dialog.addEventListener('close', () => {
    endSignIn()
    password.open = false
    showMessage()
    if (openedFromMenu) $('#subscription-open').focus()
  })
  model.follow(draw)

  return {
    open,
    signOut,
    setNotice(text) {
      notice = text
    },
  }
}
