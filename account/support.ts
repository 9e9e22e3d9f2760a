// The help-and-feedback page: tickets to the support team, their replies, and the badge that counts them.
import type { SupportTicket } from '../common/account-records.ts'
import { interfaceErrorMessage, registerLanguageSave, t } from '../common/i18n.ts'
import {
  $,
  button,
  element,
  type HostFailure,
  isFocusLost,
  openConsolePage,
  rescueFocus,
} from '../common/ui-actions.ts'
import { createSupportBadge } from './support/badge.ts'
import { createSupportForm } from './support/form.ts'
import { createPictureLoader } from './support/pictures.ts'
import { startPolling } from './support/poll.ts'
import { readList, readTicket } from './support/records.ts'
import { ask, createSupportState, freshAccount, hasUnsent } from './support/state.ts'
import { lastReply, renderTicket } from './support/ticket.ts'
import { createSupportView, newTicketButton } from './support/view.ts'

/**
 * Without window.supportControl nothing is set up. The functions below share one state with three
 * counters: account, view and list. Whoever waits for an answer notes the counters that matter to
 * it and drops the answer if they have moved on. A step that makes a pending ticket obsolete must
 * therefore raise state.view.
 */
export function setupSupport(openAccount: () => void, assistantUrl = ''): void {
  if (!window.supportControl) return

  const entry = $<HTMLButtonElement>('#support-open')
  const title = $('#support-title')
  const detail = $('#support-detail')
  const more = $<HTMLButtonElement>('#support-more')
  const state = createSupportState()
  const badge = createSupportBadge()
  const pictures = createPictureLoader(detail)
  const view = createSupportView(state, id => showTicket(id))
  // Replaced on each opening by the function that undoes it.
  let hidePage = () => {}
  /** The view for which a ticket is being read. */
  let awaitedView: number | undefined

  // Raising state.view is enough to end the waiting. If a ticket was asked for in view 5 and the
  // form for a new one raises it to 6, the two differ and nothing has to be cleared.
  const isAwaitingTicket = () => awaitedView === state.view
  const hasReader = () => detail.contains(document.activeElement)
  const showFailure = (error: unknown) => view.showStatus(interfaceErrorMessage(error), 'error')

  // Opening and closing

  function open(): void {
    if (state.isOpen) return
    state.isOpen = true
    hidePage = openConsolePage($('#support'), title, entry)
    clearPage()
    startReading()
  }

  function clearPage(): void {
    state.mode = 'loading'
    state.shownId = undefined
    pictures.stop()
    detail.replaceChildren()
    view.draw()
    view.showStatus()
  }

  function startReading(): void {
    view.showStatus(t('正在读取反馈…'), 'working')
    loadList()
  }

  function close(): void {
    // While a message is being sent the page stays open, so its outcome can be told.
    if (!state.isOpen || state.isBusy) return
    state.isOpen = false
    // A ticket still on its way now fails its check, even if the page is opened again before it
    // arrives.
    state.view += 1
    pictures.stop()
    hidePage()
  }

  function goBack(): void {
    if (state.isBusy) return
    // Read before showOverview clears shownId, because the row that gets the focus is found by it.
    const { mode, shownId } = state
    if (view.isNarrow() && (mode === 'ticket' || mode === 'compose')) {
      state.view += 1
      showOverview()
      view.focusRow(shownId)
    } else close()
  }

  // The list

  function showOverview(): void {
    state.shownId = undefined
    state.mode = 'list'
    pictures.stop()
    view.draw()
    // A ticket that has just been chosen will still come.
    if (!isAwaitingTicket()) view.showStatus()
    view.showVacancy(
      state.rows.length
        ? { title: t('选择一条反馈'), detail: t('打开反馈可查看处理进度和回复。') }
        : {
            title: t('还没有反馈'),
            detail: t('遇到问题时，可在这里提交反馈并查看回复。'),
            action: newTicketButton(compose),
          },
    )
  }

  function showSignedOut(): void {
    Object.assign(state, { isGuest: true, rows: [], next: null, shownId: undefined, mode: 'list' })
    // A ticket that was being read must not appear over the invitation to sign in.
    state.view += 1
    pictures.stop()
    badge.show(0)
    view.draw()
    view.showStatus()
    const signIn = () => {
      close()
      openAccount()
    }
    view.showVacancy({
      title: t('登录后提交反馈'),
      detail: t('登录账号即可提交问题、上传附件和查看回复。'),
      action: button(t('登录'), signIn, 'primary'),
    })
  }

  function showListFailure(error: unknown): void {
    showFailure(error)
    // When a list, ticket or form is already there, it stays, and the status line alone tells of
    // the failure.
    if (state.mode !== 'loading') return
    view.showVacancy({
      title: t('暂时无法读取反馈'),
      detail: t('请检查网络后重试。'),
      action: button(t('重试'), startReading),
    })
  }

  async function loadList(isNextPage = false): Promise<void> {
    // Only the newest reading counts. If reading 3 is overtaken by reading 4, its answer finds 3
    // unequal to 4 and is dropped, so an old list can't replace a newer one.
    state.list += 1
    const { account, list } = state
    const isCurrent = () => account === state.account && list === state.list && state.isOpen
    more.disabled = true
    try {
      const answer = readList(await ask('list', isNextPage ? { before: state.next } : {}))
      if (!isCurrent()) return
      state.isGuest = false
      // A fresh reading replaces all rows, also those of later pages loaded before; state.next
      // then continues from the new end.
      state.rows = isNextPage ? [...state.rows, ...answer.rows] : answer.rows
      state.next = answer.next
      state.canAttach = answer.attachmentsEnabled
      badge.show(answer.unread)
      // An open ticket or form keeps its place; the overview would replace it along with what is
      // being read or written.
      if (state.mode === 'ticket' || state.mode === 'compose') view.draw()
      else showOverview()
    } catch (error) {
      if (!isCurrent()) return
      if ((error as HostFailure).isSignedOut) showSignedOut()
      else showListFailure(error)
    } finally {
      // An overtaken reading leaves the button to the newer one, and during a sending it stays
      // disabled.
      if (list === state.list) more.disabled = state.isBusy
    }
  }

  async function loadMore(): Promise<void> {
    // Counted before loading: with 20 rows there, state.rows[20] is the first new one afterwards.
    // If the loading failed, there is none, and the button gets the focus back for another try.
    const { length } = state.rows
    await loadList(true)
    // The button may be gone, and has lost the focus while it was disabled: reading goes on with the first new row.
    const isFree = isFocusLost() || document.activeElement === more
    if (!state.isOpen || !isFree) return
    const firstNew = state.rows[length]
    if (firstNew || more.hidden) view.focusRow(firstNew?.id)
    else more.focus()
  }

  // One ticket

  /** Without `takesFocus` a reader isn't disturbed, nor one who comes before the answer. */
  async function showTicket(id: number, takesFocus = true): Promise<void> {
    if (state.isBusy || !state.isOpen) return
    // The order matters: the view is raised, then marked as awaited, then remembered by the check.
    // The check would fail at once if it were made before the raise.
    state.view += 1
    awaitedView = state.view
    const isCurrent = createViewCheck()
    if (takesFocus) view.showStatus(t('正在读取反馈…'), 'working')
    try {
      const ticket = readTicket(await ask('detail', { id }))
      // For a quiet reading the focus is looked at again after the wait, since the reader may have
      // come in meanwhile.
      if (!isCurrent() || (!takesFocus && hasReader())) return
      Object.assign(state, { shownId: id, mode: 'ticket' })
      drawTicket(ticket, takesFocus)
      // Not awaited: the ticket is already shown, and marking it as read may take its time or
      // fail.
      markRead(ticket, isCurrent)
    } catch (error) {
      if (isCurrent()) showFailure(error)
    } finally {
      // An older reading that ends late must not clear the mark of a newer one.
      if (isCurrent()) awaitedView = undefined
    }
  }

  function createViewCheck(): () => boolean {
    const shown = state.view
    return () => shown === state.view && state.isOpen
  }

  function drawTicket(ticket: SupportTicket, takesFocus: boolean): void {
    // Taken before the content is replaced, which can change it; a quiet redraw puts it back.
    const { scrollTop } = detail
    pictures.stop()
    const { content, subject, newest } = renderTicket(ticket, { pictures, download })
    detail.replaceChildren(
      ...content,
      createSupportForm({ state, ticketId: ticket.id, draw: drawSending, sent: finishSending }),
    )
    view.draw()
    detail.scrollTop = takesFocus ? 0 : scrollTop
    if (!takesFocus) return
    const target = newest ?? subject
    // The focus itself doesn't scroll; the next line then moves the message just as far as needed
    // to bring it into sight.
    target.focus({ preventScroll: true })
    target.scrollIntoView({ block: 'nearest' })
    view.showStatus()
  }

  async function markRead(ticket: SupportTicket, isCurrent: () => boolean): Promise<void> {
    // Names the last reply that was shown, so one that arrives in the meantime isn't reported as
    // read.
    const through = lastReply(ticket)?.id
    if (!ticket.unread || through === undefined) return
    const { account } = state
    try {
      const { unread, ticketUnread } = await ask('read', { id: ticket.id, through })
      // The account is checked, not the view: the numbers stay right for the badge and the rows
      // when the reader has gone on to another ticket.
      if (account !== state.account) return
      badge.show(unread)
      state.rows = state.rows.map(row => (row.id === ticket.id ? { ...row, unread: ticketUnread } : row))
      if (state.isOpen) view.draw()
    } catch (error) {
      if (isCurrent()) showFailure(error)
    }
  }

  async function download(id: string, control: HTMLButtonElement): Promise<void> {
    const { account } = state
    const isCurrent = createViewCheck()
    control.disabled = true
    try {
      await ask('download', { id })
    } catch (error) {
      // The reader may be at another ticket by now, and still believe to have the file.
      if (account === state.account && state.isOpen) showFailure(error)
    }
    control.disabled = false
    // A disabled button loses the focus, which is given back only if the reader is still at this
    // view.
    if (isCurrent()) rescueFocus(control)
  }

  // Writing

  function compose(): void {
    if (state.isBusy || state.isGuest) return
    // A ticket chosen just before would otherwise replace the form when it arrives.
    state.view += 1
    Object.assign(state, { shownId: undefined, mode: 'compose' })
    pictures.stop()
    view.showStatus()
    const heading = element('h3', 'support-subject', t('新建反馈'))
    // Lets a script focus the heading without making it a stop for the Tab key.
    heading.tabIndex = -1
    detail.replaceChildren(heading, createSupportForm({ state, draw: drawSending, sent: finishSending }))
    detail.scrollTop = 0
    view.draw()
    heading.focus()
  }

  function drawSending(): void {
    if (state.isBusy) {
      // A ticket that was chosen just before must not take the form's place.
      state.view += 1
      view.showStatus()
    }
    view.draw()
  }

  /** What was sent is sent, whether or not it can be shown now. */
  async function finishSending(answer: unknown): Promise<void> {
    const { account } = state
    // Held before showTicket runs. If the ticket could be shown, this form has left the page; if
    // it is still connected, the overview takes its place.
    const form = $('.support-form')
    const id = (answer as Partial<SupportTicket> | null)?.id
    if (id !== undefined) await showTicket(id)
    await loadList()
    if (account !== state.account || !state.isOpen) return
    if (form.isConnected) showOverview()
    // Comes last, because showing the ticket or the overview clears the status line.
    view.showStatus(t('已发送。'), 'success')
  }

  // What happens meanwhile

  async function showNews(): Promise<void> {
    const { account } = state
    await loadList()
    // Checked after the list has come: during that wait the account, the focus or the chosen
    // ticket may have changed, and a sign-out leaves no shownId.
    if (state.shownId === undefined || account !== state.account || hasReader() || isAwaitingTicket()) return
    await showTicket(state.shownId, false)
  }

  function changeAccount(): void {
    // The counters go up before anything is cleared or read, so answers for the former account are
    // dropped while the readings started below count as current.
    state.account += 1
    state.view += 1
    Object.assign(state, freshAccount())
    badge.show(0)
    clearPage()
    if (state.isOpen) startReading()
    poll()
  }

  // Wiring

  const assistant = $<HTMLAnchorElement>('#support-assistant')
  assistant.href = assistantUrl
  assistant.hidden = !assistantUrl
  badge.show(0)
  entry.hidden = false
  entry.addEventListener('click', open)
  $('#support-back').addEventListener('click', goBack)
  $('#support-new').addEventListener('click', compose)
  $('#support-refresh').addEventListener('click', () => {
    if (state.shownId !== undefined) showTicket(state.shownId)
  })
  more.addEventListener('click', loadMore)
  // A click beside the controls takes the focus out of the page, but not the keys.
  document.addEventListener('keydown', event => {
    // Escape during composition belongs to the input method, and a prevented event has already
    // been handled elsewhere.
    if (!state.isOpen || event.key !== 'Escape' || event.isComposing || event.defaultPrevented) return
    event.preventDefault()
    goBack()
  })
  window.subscriptionControl?.onAccountChange(changeAccount)
  registerLanguageSave(() => {
    // Throwing is what holds the change of language back.
    if (hasUnsent(state)) throw new Error('帮助与反馈中有尚未发送的内容，请先发送或清空，再切换语言。')
  })
  // changeAccount calls poll, so an account change may be announced only after this line has run.
  const poll = startPolling(state, badge, showNews)
}
