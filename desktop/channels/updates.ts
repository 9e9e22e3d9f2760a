// The operator's question for a newer version, and the way to its download page.

import type { UpdateAnswer } from '../../common/bridge-api.ts'
import { updateManifestUrl, version } from '../application.ts'
import { type Host, isConsole } from '../host.ts'
import type { WebContents } from '../shell/api.ts'
import { errorMessage } from '../storage-error.ts'
import { checkForUpdate } from '../update-check.ts'
import { answerAnyone } from './handle.ts'

export function registerUpdates(host: Host, manifestUrl: unknown = updateManifestUrl): void {
  let checking = false
  // The address never reaches the page: it only says that its own find is to be opened.
  let found: { page: WebContents; downloadUrl: string } | undefined

  answerAnyone(host, 'update:check', async (event): Promise<UpdateAnswer> => {
    if (checking || !isConsole(host, event)) return { status: 'error' }
    checking = true
    found = undefined
    try {
      const { downloadUrl, ...answer } = await checkForUpdate(host.shell.net, {
        manifestUrl,
        currentVersion: version,
        platform: process.platform,
        arch: process.arch,
      })
      if (downloadUrl) found = { page: event.sender, downloadUrl }
      return answer
    } catch (error) {
      console.error('Unable to check for updates', errorMessage(error))
      return { status: 'error' }
    } finally {
      checking = false
    }
  })

  answerAnyone(host, 'update:download', async event => {
    if (!found || event.sender !== found.page || !isConsole(host, event)) return false
    try {
      await host.shell.shell.openExternal(found.downloadUrl)
      return true
    } catch {
      return false
    }
  })
}
