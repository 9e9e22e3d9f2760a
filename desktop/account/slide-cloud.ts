// Copies of documents in the account's cloud. Without a signed-in account there are none.
import type { LibraryHandle } from '../../common/storage-types.ts'
import { type AccountClient, AccountError } from './account-client.ts'

export type SlideCloud = (action: unknown, data: unknown) => Promise<unknown>

export function createDesktopSlideCloud(
  _library: LibraryHandle,
  _account: AccountClient,
  _notify: (message: string) => void,
): SlideCloud {
  return async () => {
    throw new AccountError('请先登录账号。', 401)
  }
}
