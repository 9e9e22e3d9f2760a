// What a page offers for download: the host names its place. Left to itself, the browser would drop the file or write
// over another one.
import { existsSync, readFileSync, renameSync } from 'node:fs'
import { homedir } from 'node:os'
import { join } from 'node:path'
import type { DownloadItem } from '../api.ts'
import type { Connection } from './connection.ts'
import { createShellEvent } from './contents.ts'
import { Events } from './events.ts'

/** As the desktop keeps it among the user's settings. */
export function downloadFolder(settings: string): string {
  const file = join(settings, 'user-dirs.dirs')
  const text = existsSync(file) ? readFileSync(file, 'utf8') : ''
  const [, folder = '$HOME/Downloads'] = /^XDG_DOWNLOAD_DIR="(.+)"/m.exec(text) ?? []
  return folder.replace('$HOME', homedir())
}

class Download extends Events implements DownloadItem {
  savePath: string | undefined
  readonly #name: string

  constructor(name: string) {
    super()
    this.#name = name
  }
  getFilename = () => this.#name
  setSavePath(path: string) {
    this.savePath = path
  }
}

/** Tells the session of each download. Until it is whole, the browser keeps it in the folder under a name of its own. */
export function followDownloads({ send, listen }: Connection, folder: string, session: Events): void {
  const items = new Map<string, Download>()
  listen(({ method, params }) => {
    if (method === 'Browser.downloadWillBegin') {
      const item = new Download(params.suggestedFilename)
      items.set(params.guid, item)
      session.emit('will-download', createShellEvent().event, item)
    }
    if (method !== 'Browser.downloadProgress' || params.state === 'inProgress') return
    const item = items.get(params.guid)
    items.delete(params.guid)
    if (item?.savePath && params.state === 'completed') renameSync(join(folder, params.guid), item.savePath)
    // Nobody can cancel one here: the browser calls it so when the folder takes no more.
    item?.emit('done', createShellEvent().event, params.state === 'completed' ? 'completed' : 'interrupted')
  })
  const behavior = { behavior: 'allowAndName', downloadPath: folder, eventsEnabled: true } as const
  send('Browser.setDownloadBehavior', behavior).catch(() => {})
}
