// What a page offers for download lies in the user's download folder as soon as the page says so, beside what was there.
// Left to itself, Electron would ask for a place first, and call the file by the address of its bytes.
import { existsSync } from 'node:fs'
import { join, parse } from 'node:path'
import type { Shell } from './shell/api.ts'

/** The page has long said that all went well, so `failed` hears of a file that a full or closed folder didn't take. */
export function saveDownloads({ app, session }: Pick<Shell, 'app' | 'session'>, failed: (path: string) => void): void {
  /** Their files may not be there yet. */
  const underWay = new Set<string>()

  function freePath(fileName: string): string {
    const folder = app.getPath('downloads')
    const { name, ext } = parse(fileName)
    let path = join(folder, `${name}${ext}`)
    for (let count = 1; underWay.has(path) || existsSync(path); count++) path = join(folder, `${name} (${count})${ext}`)
    return path
  }

  session.defaultSession.on('will-download', (_event, item) => {
    const path = freePath(item.getFilename())
    underWay.add(path)
    item.setSavePath(path)
    item.once('done', (_event, state) => {
      underWay.delete(path)
      if (state === 'interrupted') failed(path)
    })
  })
}
