// The console window's own settings, and the one call on which a page waits: saving a preference.

import type { PreferenceAnswer } from '../../common/bridge-api.ts'
import { languageKey } from '../../common/i18n/languages.ts'
import { privateOrigin } from '../application.ts'
import type { Host } from '../host.ts'
import { showMenuBar } from '../menus.ts'
import type { ProjectionWindows } from '../projection-windows.ts'
import type { PageMessage } from '../shell/api.ts'
import { tellableError } from '../storage-error.ts'
import { answerAnyone, hearConsole } from './handle.ts'

export const appearanceKey = 'hanxing-console-appearance-v1'
const broadcastBackgroundKey = 'hanxing-broadcast-background-v1'

/** The console page's own canvas colours, shown until it has painted. */
export function consoleBackground(appearance: unknown): string {
  // Whatever isn't exactly 'dark' gives the light colour, also null after the preference was
  // deleted.
  return appearance === 'dark' ? '#17191d' : '#f5f6f8'
}

export function registerZoom(host: Host): void {
  hearConsole(host, 'console:zoom', percent => {
    // Accepts 80, 90 and so on up to 150. The type is tested first, as '100' would pass the
    // comparisons; NaN fails them.
    const valid = typeof percent === 'number' && percent >= 80 && percent <= 150 && percent % 10 === 0
    // Electron takes a factor, so 150 becomes 1.5. Invalid values are ignored without an answer.
    if (valid) host.consoleWindow?.webContents.setZoomFactor(percent / 100)
  })
}

export function registerGuide(host: Host, userGuideUrl: string): void {
  answerAnyone(host, 'console:guide', () => userGuideUrl)
}

/** Console and output pages save preferences; their query and fragment don't matter. */
function mayPreferencesBeSavedBy({ senderFrame }: PageMessage): boolean {
  // An unreadable address parses to null, which then matches neither the origin nor a path.
  // Protocol and host are joined by hand because URL gives the origin of a custom scheme as
  // 'null'.
  const address = URL.parse(senderFrame?.url ?? '')
  return (
    `${address?.protocol}//${address?.host}` === privateOrigin &&
    ['', '/', '/projection.html'].includes(address?.pathname ?? '-')
  )
}

export function registerPreferences(host: Host, outputs: ProjectionWindows): void {
  function save(event: PageMessage, key: unknown, value: unknown): PreferenceAnswer {
    try {
      // Null is allowed beside text because it deletes the preference.
      if (!mayPreferencesBeSavedBy(event) || (typeof value !== 'string' && value !== null)) {
        return { ok: false, error: '无效的设置请求。', name: 'StorageError' }
      }
      host.library.execute({ action: 'preference', space: 'preferences', key, value })
      return { ok: true }
    } catch (failure) {
      // Failures become an answer, since an exception here would leave the blocked page without
      // its returnValue.
      const error = tellableError(failure)
      const { message, name } = error instanceof Error ? error : new Error(String(error))
      return { ok: false, error: message, name }
    }
  }

  host.shell.ipcMain.on('storage:preference', (event, key, value) => {
    const answer = save(event, key, value)
    // Set before anything else, so the page can go on and the steps below don't affect its answer.
    event.returnValue = answer
    if (!answer.ok) return
    // An output page may save this key too, but only the console's own page recolours the console
    // window.
    if (key === appearanceKey && event.sender === host.consoleWindow?.webContents) {
      host.consoleWindow.setBackgroundColor(consoleBackground(value))
    }
    // Runs after the save, so the menu can be rebuilt in the language just chosen.
    if (key === languageKey) showMenuBar(host)
    // The page is waiting for its answer; windows are made after it.
    if (key === broadcastBackgroundKey) setImmediate(() => outputs.refreshBroadcastWindows())
  })
}
