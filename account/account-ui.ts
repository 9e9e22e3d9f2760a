// The account menu in the top bar and the account dialog.

export interface AccountUI {
  /** Settles once the account has been read at start; it never fails. */
  readonly ready: Promise<void>
  open(): void
}

export function setupAccountUI(_checkForUpdates?: () => void): AccountUI {
  return { ready: Promise.resolve(), open() {} }
}
