// The menu behind "我的" in the top bar: who is signed in, and the ways into the account and out of it.
import { t } from '../../common/i18n.ts'
import { $, actionIcon, anchorCommandPopover, button, placeCommandPopover } from '../../common/ui-actions.ts'
import { type AccountModel, isSignedIn } from './model.ts'

interface AccountMenuOptions {
  model: AccountModel
  openDialog(): void
  signOut(control: HTMLButtonElement): Promise<void>
}

export function createAccountMenu({ model, openDialog, signOut }: AccountMenuOptions): void {
  const { subscriptionControl } = window
  const panel = $('#account-menu')
  const part = (name: string) => $(`#my-account-${name}`)
  const logout = $<HTMLButtonElement>('#my-account-logout')
  const entry = actionIcon(
    button(t('我的'), () => {}, 'text'),
    'account',
    { compact: true },
  )
  entry.id = 'subscription-open'
  entry.setAttribute('aria-haspopup', 'menu')
  $('#console-settings').before(entry)
  anchorCommandPopover(entry, panel, { align: 'end', menu: true })

  const isOpen = () => panel.matches(':popover-open')
  /** Raised by whatever makes an answer that is under way an old one. */
  let reading = 0

  function draw(): void {
    // Noted before any command is hidden, since hiding the focused one can cost it the focus.
    const focused = document.activeElement
    const hadFocus = panel.contains(focused)
    const { account, offline } = model.state
    const signedIn = isSignedIn(model)
    part('name').textContent = account?.organization || t('我的账号')
    part('email').textContent = account?.email ?? ''
    part('email').hidden = !account?.email
    part('offline').hidden = !offline
    part('profile').hidden = logout.hidden = !signedIn
    part('sign-in').hidden = signedIn
    $('#account-menu hr').hidden = !signedIn
    if (!isOpen()) return
    // Only if the focused command has vanished does the focus move, to the first one that is left.
    if (hadFocus && !focused?.checkVisibility()) focusCommand(false)
    // Other texts and commands change the size of the panel, so an open one is placed anew.
    placeCommandPopover(entry, panel, 'end')
  }

  function focusCommand(last: boolean): void {
    // Hidden commands cannot take the focus. Signed out, for instance, the profile and the
    // sign-out drop out.
    const commands = [...panel.querySelectorAll<HTMLButtonElement>('button:enabled')].filter(each => !each.hidden)
    commands.at(last ? -1 : 0)?.focus()
  }

  async function readAgain(): Promise<void> {
    reading += 1
    const own = reading
    const answer = await subscriptionControl.account().catch(() => undefined)
    // A failed reading leaves the menu as it was. An answer is also dropped after a newer reading,
    // a change of the account, during an operation, or once the menu is closed.
    if (answer && own === reading && !model.isBusy && isOpen()) model.set(answer)
  }

  /** Where the focus goes when the menu opens: a pointer needs none. */
  let opening: 'pointer' | 'first' | 'last' = 'first'
  entry.addEventListener('click', ({ detail }) => {
    // `detail` counts the clicks of a pointer and is 0 when the entry was pressed with the
    // keyboard.
    opening = detail > 0 ? 'pointer' : 'first'
  })
  entry.addEventListener('keydown', event => {
    if (event.key !== 'ArrowDown' && event.key !== 'ArrowUp') return
    event.preventDefault()
    // Must be set before the panel is shown, because the `toggle` handler reads it to place the
    // focus.
    opening = event.key === 'ArrowUp' ? 'last' : 'first'
    if (isOpen()) focusCommand(opening === 'last')
    else panel.showPopover({ source: entry })
  })
  panel.addEventListener('toggle', event => {
    if (event.newState !== 'open') return
    if (opening !== 'pointer') focusCommand(opening === 'last')
    readAgain()
  })

  for (const name of ['profile', 'sign-in']) {
    part(name).addEventListener('click', () => {
      panel.hidePopover()
      openDialog()
    })
  }
  logout.addEventListener('click', async () => {
    panel.hidePopover()
    // The command just used is hidden with its panel. With the focus on the entry, `signOut`
    // remembers a place that still exists.
    entry.focus()
    await signOut(logout)
    // After a failed sign-out the modal dialog is open and the entry is inert, so the focus stays
    // in the dialog.
    entry.focus()
  })
  subscriptionControl.onAccountChange(() => {
    reading += 1
  })
  model.follow(draw)
  // `follow` calls back only after a change, so the first drawing is made here.
  draw()
}
