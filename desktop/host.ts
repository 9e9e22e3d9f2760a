// What the parts of the running host share: the shell, the open library, the console window and the
// state of a native PowerPoint show; and who counts as the console.

import type { PushChannels } from '../common/bridge-api.ts'
import type { LibraryHandle, StorageSpace } from '../common/storage-types.ts'
import { consoleAddress, privateOrigin } from './application.ts'
import type { PageMessage, Shell, ShellWindow } from './shell/api.ts'
import { errorMessage } from './storage-error.ts'

export interface Host {
  readonly shell: Shell
  readonly library: LibraryHandle
  /** A host text in the interface language. */
  readonly text: (source: string) => string
  /** None before the start-up has made it and after it has closed. */
  consoleWindow: ShellWindow | undefined
  /** The PowerPoint file that was last picked for a native show. */
  nativeDeck: string | undefined
  nativePlaying: boolean
  /** Settles when the show that was running has been ended, or has had the time for it. */
  showEnding?: Promise<unknown>
}

/** True for the console page itself: a frame inside it, another window or a changed address is a stranger. */
export function isConsole(host: Pick<Host, 'consoleWindow'>, event: PageMessage): boolean {
  const { consoleWindow } = host
  const address = event.senderFrame?.url
  return (
    consoleWindow !== undefined &&
    !consoleWindow.isDestroyed() &&
    event.sender === consoleWindow.webContents &&
    (address === consoleAddress || address === privateOrigin)
  )
}

/** What the host itself keeps in the library. A damaged record must not end what works without it. */
export function readRecord(library: LibraryHandle, space: StorageSpace, key: string, ifDamaged?: unknown): unknown {
  try {
    return library.get(space, key)
  } catch (error) {
    console.error('资料库有损坏', `${space}/${key}`, errorMessage(error))
    return ifDamaged
  }
}

/** Sends to the console page, as long as there is one. */
export function pushToConsole<Channel extends keyof PushChannels>(
  host: Pick<Host, 'consoleWindow'>,
  channel: Channel,
  payload: PushChannels[Channel],
): void {
  const { consoleWindow } = host
  if (consoleWindow && !consoleWindow.isDestroyed()) consoleWindow.webContents.send(channel, payload)
}
