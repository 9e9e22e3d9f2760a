// What the account and the pages that stand on it are given.

import { type AccountUI, setupAccountUI } from '../../account/account-ui.ts'
import { setupFileLibrary } from '../../account/file-library.ts'
import { setupSupport } from '../../account/support.ts'
import { $ } from '../../common/ui-actions.ts'

export const createAccount = (): AccountUI => setupAccountUI(() => $('#check-for-update').click())

export function createAccountPages(account: AccountUI): void {
  setupFileLibrary()
  setupSupport(() => account.open())
}
