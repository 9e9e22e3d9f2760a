// The host's account client on a small account service of the test's own, with a keyring that works.
import { join } from 'node:path'
import { expect, onTestFinished, vi } from 'vitest'
import { createDesktopAccount } from '../desktop/account/account-client.ts'
import { createHostRequest } from '../desktop/host-request.ts'
import { type ServiceOptions, startAccountService } from './account-service.ts'
import { temporaryFolder } from './fake-host.ts'
import { createFakeShell } from './fake-shell.ts'

/** Two people who may sign in. */
export const media = { identifier: 'media', password: 'Sunday-morning' }
export const youth = { identifier: 'youth@example.org', password: 'Sunday-morning' }

export async function openAccount(options?: ServiceOptions) {
  const service = await startAccountService(options)
  onTestFinished(() => service.close())
  const directory = temporaryFolder()
  const fake = createFakeShell([])
  fake.keyring = 'works'
  const tellExpired = vi.fn()
  /** Another client on the same folder, as after a new start. */
  const start = () =>
    createDesktopAccount(directory, service, fake.shell.safeStorage, createHostRequest(fake.shell), tellExpired)
  const asked = (route: string) => service.requests.filter(request => request.route === route)
  /** Waits until the route has been asked so many times. */
  const arrived = (route: string, count = 1) => expect.poll(() => asked(route).length).toBe(count)
  return {
    service,
    fake,
    file: join(directory, 'saas-account.bin'),
    start,
    client: start(),
    asked,
    arrived,
    tellExpired,
  }
}

/** The same after a sign-in of the media team. */
export async function openSignedIn(options?: ServiceOptions) {
  const opened = await openAccount(options)
  await opened.client.login(media)
  return opened
}
