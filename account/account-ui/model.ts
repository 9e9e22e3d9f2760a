// What the console last heard of the account. The menu and the dialog both show it.
import type { AccountState } from '../../common/account-records.ts'

export const signedOut: AccountState = { account: null, offline: false }

export interface AccountModel {
  readonly state: AccountState
  /** One operation at a time. */
  isBusy: boolean
  set(state: AccountState): void
  /** Calls back after every change. */
  follow(draw: () => void): void
}

export function createAccountModel(): AccountModel {
  const drawings: (() => void)[] = []
  let state = signedOut
  return {
    get state() {
      return state
    },
    isBusy: false,
    set(next) {
      // The host says it once; the operator still wants to know when the sign-in is opened.
      const staysExpired = state.expired && !isSignedIn({ state: next })
      state = staysExpired ? { ...next, expired: true } : next
      for (const draw of drawings) draw()
    },
    follow: draw => void drawings.push(draw),
  }
}

/** The host says `offline` only while it holds a sign-in. */
export const isSignedIn = ({ state }: Pick<AccountModel, 'state'>): boolean => state.account !== null || state.offline
