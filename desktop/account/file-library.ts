// The files that an account keeps in the cloud. Without a signed-in account there are none.
import type { FileLibraryProgress } from '../../common/account-records.ts'
import type { PlainWindow, Shell } from '../shell/api.ts'
import { type AccountClient, AccountError } from './account-client.ts'

export interface FileLibraryOptions {
  account: AccountClient
  dialog: Shell['dialog']
  /** The console window, as long as there is one. */
  window(): PlainWindow | undefined
  label(source: string): string
  notify(progress: FileLibraryProgress): void
  revealFile(path: string): void
}

export interface FileLibrary {
  control(action: unknown, id: unknown): Promise<unknown>
  /** Answers an import link; each token counts once. */
  serve(token: string): Promise<Response>
}

export function createDesktopFileLibrary(_options: FileLibraryOptions): FileLibrary {
  return {
    control: async () => {
      throw new AccountError('请先登录账号。', 401)
    },
    serve: async () => new Response('Not found', { status: 404 }),
  }
}
