// A host over the shell in memory, with a real library in a folder of its own and an open console window.
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { onTestFinished } from 'vitest'
import { consoleAddress } from '../desktop/application.ts'
import type { Host } from '../desktop/host.ts'
import type { Display } from '../desktop/shell/api.ts'
import { createStorage } from '../desktop/storage-host.ts'
import { createFakeShell, type FakeShell } from './fake-shell.ts'
import type { FakeWindow } from './fake-window.ts'

export function temporaryFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'velarion-'))
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }))
  return folder
}

export interface FakeHost {
  fake: FakeShell
  host: Host
  consoleWindow: FakeWindow
}

export function openFakeHost(displays: Display[]): FakeHost {
  const fake = createFakeShell(displays)
  const library = createStorage({ directory: temporaryFolder() })
  onTestFinished(() => library.close())
  const window = new fake.shell.BrowserWindow({ x: 100, y: 100, width: 1440, height: 950 })
  const consoleWindow = fake.windows.pop()!
  consoleWindow.page.url = consoleAddress
  const host: Host = {
    shell: fake.shell,
    library,
    text: source => source,
    consoleWindow: window,
    nativeDeck: undefined,
    nativePlaying: false,
  }
  return { fake, host, consoleWindow }
}

/** Until the test ends, the host takes the machine for one of another system. */
export function pretendPlatform(value: 'linux' | 'win32' | 'darwin'): void {
  const own = Object.getOwnPropertyDescriptor(process, 'platform')!
  Object.defineProperty(process, 'platform', { ...own, value })
  onTestFinished(() => void Object.defineProperty(process, 'platform', own))
}

/** Lets everything run that waits for the event loop's next turn. */
export function nextTurn(): Promise<void> {
  return new Promise(resolve => setTimeout(resolve, 5))
}
