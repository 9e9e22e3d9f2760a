// What a page offers for download is saved in the user's download folder, beside what lies there. Left to
// itself, the browser would drop the file or write over another one.
import { existsSync, readFileSync, renameSync } from 'node:fs'
import { homedir } from 'node:os'
import { basename, join, parse } from 'node:path'
import type { Connection } from './connection.ts'

/** As the desktop keeps it among the user's settings. */
export function downloadFolder(settings: string): string {
  const file = join(settings, 'user-dirs.dirs')
  const text = existsSync(file) ? readFileSync(file, 'utf8') : ''
  const [, folder = '$HOME/Downloads'] = /^XDG_DOWNLOAD_DIR="(.+)"/m.exec(text) ?? []
  return folder.replace('$HOME', homedir())
}

function freePath(folder: string, wanted: string): string {
  const { name, ext } = parse(basename(wanted))
  let path = join(folder, `${name}${ext}`)
  for (let count = 1; existsSync(path); count++) path = join(folder, `${name} (${count})${ext}`)
  return path
}

export function saveDownloads({ send, listen }: Connection, folder: string): void {
  const names = new Map<string, string>()
  listen(({ method, params }) => {
    if (method === 'Browser.downloadWillBegin') names.set(params.guid, params.suggestedFilename)
    if (method !== 'Browser.downloadProgress' || params.state === 'inProgress') return
    const name = names.get(params.guid)
    names.delete(params.guid)
    if (name && params.state === 'completed') renameSync(join(folder, params.guid), freePath(folder, name))
  })
  const behavior = { behavior: 'allowAndName', downloadPath: folder, eventsEnabled: true } as const
  send('Browser.setDownloadBehavior', behavior).catch(() => {})
}
