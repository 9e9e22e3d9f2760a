// Polls the number of tickets with new replies.
import type { HostFailure } from '../../common/ui-actions.ts'
import type { SupportBadge } from './badge.ts'
import { ask, type SupportState } from './state.ts'

const pollMs = 45_000

/** `news` is called when the number has changed while the page is open. Answers a call that asks at once. */
export function startPolling(state: SupportState, badge: SupportBadge, news: () => Promise<void>): () => void {
  /** One question at a time for each account. */
  let askedAccount: number | undefined

  async function poll(): Promise<void> {
    const { account } = state
    if (askedAccount === account || document.hidden) return
    askedAccount = account
    const { count } = badge
    try {
      const { unread } = await ask('badge')
      if (account !== state.account) return
      badge.show(unread)
      if (state.isOpen && !state.isBusy && badge.count !== count) await news()
    } catch (error) {
      if (account === state.account && (error as HostFailure).isSignedOut) badge.show(0)
    } finally {
      if (askedAccount === account) askedAccount = undefined
    }
  }

  for (const name of ['focus', 'online']) window.addEventListener(name, poll)
  setInterval(poll, pollMs)
  poll()
  return poll
}
