// What the account and the pages that stand on it are given.

import { type AccountUI, setupAccountUI } from '../../account/account-ui.ts'
import { setupFileLibrary } from '../../account/file-library.ts'
import { setupSupport } from '../../account/support.ts'

export const createAccount = (): AccountUI => setupAccountUI()

export function createAccountPages(account: AccountUI): void {
  setupFileLibrary()
  setupSupport(() => account.open())
}
