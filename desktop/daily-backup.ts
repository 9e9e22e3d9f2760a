// The day's copy of the library. When there can be none, the operator hears of it while older copies can
// still help.
import { join } from 'node:path'
import { languageKey } from '../common/i18n/languages.ts'
import type { Host } from './host.ts'
import { readPreference } from './storage-check.ts'
import { errorMessage, isAccessDenied, isDiskFull, LibraryError, tellableError } from './storage-error.ts'
import { backupFolder, dailyCopies } from './storage-room.ts'

/** As the README tells it. */
const restoring = [
  '以前的备份都还在。恢复方法：',
  '1. 退出程序。',
  '2. 新建一个文件夹，把资料目录里名称以 library.sqlite 开头的文件都移进去。',
  '3. 把 backups 文件夹里最新的备份复制到资料目录，改名为 library.sqlite。',
  '4. 重新打开程序。',
]

/** For a damaged library: how an older copy of it comes back, if there is one, and where it lies. */
export function restoringSteps(directory: string, text: (source: string) => string): string[] {
  const hasCopy = dailyCopies(backupFolder(join(directory, 'library.sqlite'))).length > 0
  return ['', ...(hasCopy ? [...restoring.map(text), ''] : []), `${text('资料目录')}: ${directory}`]
}

async function warn(host: Host, message: string, lines: string[]): Promise<void> {
  const { shell, text, consoleWindow } = host
  if (!consoleWindow) return
  const detail = lines.join('\n')
  await shell.dialog.showMessageBox(consoleWindow, { type: 'warning', title: text('岚光投影'), message, detail })
}

/** The choice of a language went with the library, and the message must be understood. */
function takeLanguage({ library }: Host, copy: string): void {
  const value = readPreference(copy, languageKey)
  if (value) library.commit([{ space: 'preferences', key: languageKey, type: 'put', value }])
}

/** A library that holds nothing beside copies has begun in the place of a lost one. Whoever is in a service goes on. */
async function tellLoss(host: Host): Promise<void> {
  const { library, text } = host
  const folder = backupFolder(library.path)
  const copy = dailyCopies(folder).at(-1)
  if (!copy) return
  console.error('找不到本机资料库', library.path)
  try {
    takeLanguage(host, join(folder, copy))
  } catch (error) {
    console.error('无法读取备份', errorMessage(error))
  }
  const steps = restoringSteps(library.directory, text)
  const lines = [text('可以先用新的空白资料库继续。'), ...steps, `${text('最新的备份')}: ${copy}`]
  await warn(host, text('找不到本机资料库。'), lines)
}

export async function backUpDaily(host: Host): Promise<void> {
  const { library, text } = host
  try {
    if (!(await library.backupNow())) await tellLoss(host)
  } catch (failure) {
    // The program is ending, and the copy with it: the next start makes it.
    if (!host.consoleWindow) return
    console.error('资料库备份失败', failure)
    const error = tellableError(failure)
    if (!(error instanceof LibraryError)) return
    const lines = [text('今天没有备份资料库。')]
    // The library itself is whole then: whoever restored an older copy would lose the newest work.
    if (isAccessDenied(failure)) lines.push(backupFolder(library.path))
    else if (!isDiskFull(failure)) lines.push(...restoringSteps(library.directory, text))
    await warn(host, text(error.message), lines)
  }
}
