// Takes a whole service out into one file, or brings one in. The host asks for the file and does the work; the console
// goes on meanwhile.

import type { ImportedFlow } from '../../common/bridge-api.ts'
import { failureMessage, holdLanguageWhile, interfaceErrorMessage, joinTexts, t } from '../../common/i18n.ts'
import { $, isDialogOpen } from '../../common/ui-actions.ts'
import { feedback } from '../busy.ts'
import { closeDialog, openDialog } from '../dialog.ts'
import { given } from '../given.ts'
import { readFlows, showFlows } from '../list/managing.ts'
import { namedFailure } from '../named-failure.ts'
import { state } from '../state.ts'

/** Longer than a double click takes: by then the operator has seen why the window stays. */
const noticeMs = 1000

const status = $('#flow-manager-status')
/** When the window was to be closed while the service is carried. */
let askedAt: number | undefined

/** What the operator can do about the reasons for which a service can't be taken out. */
const waysOn: Readonly<Record<string, string>> = {
  '此项目不能在当前版本离线备播。':
    '请点「复制流程」，在副本中移除诗歌和经文后导出，然后重新打开原流程。诗歌和经文请到另一台电脑上添加。',
  '文档版本已更新。': '请打开流程，点「更新本场流程」后再导出。',
}

function reasonLine(line: string): string {
  const reason = Object.keys(waysOn).find(text => line.endsWith(text))
  return reason ? joinTexts(namedFailure(line), t(waysOn[reason])) : namedFailure(line)
}

/** `work` answers what to tell at its end; nothing when the operator has chosen no file. */
async function carry(text: string, work: () => Promise<string | undefined>): Promise<void> {
  const former = status.textContent ?? ''
  state.carrying = text
  askedAt = undefined
  feedback(text)
  // A service that can't be carried away whole has a line for each reason.
  const result = await work().catch(error => failureMessage(error).split('\n').map(reasonLine).join('\n'))
  state.carrying = ''
  if (result !== undefined) feedback(result)
  else if (status.textContent === text) feedback(former)
}

async function refreshImportedFlow(result: ImportedFlow | null): Promise<string | undefined> {
  if (!result) return undefined
  // The service is there, whatever can't be read anew.
  const failure = await given.refreshLibraries().then(() => '', interfaceErrorMessage)
  // Whoever leads a service again must not find the room over the console.
  await (state.managing ? showFlows(result.id) : readFlows().catch(() => {}))
  return joinTexts(t('已导入「{0}」。点「打开流程」即可备播。', [result.name]), failure)
}

export const exportFlow = (id: string): Promise<void> =>
  carry(t('正在导出整场…'), async () =>
    (await window.flowBackupControl.export(id)) ? t('整场备播包已保存。') : undefined,
  )

export const importFlow = (): Promise<void> =>
  carry(t('正在导入整场…'), async () => refreshImportedFlow(await window.flowBackupControl.import()))

/** Where the operator looks. The room lies under the slide editor, the console's pages and dialogs. */
function showCarrying(): void {
  const covering = '.slide-workspace-open, .console-page-open, dialog[open]:not(#assistant-dialog)'
  if (document.querySelector(covering)) {
    closeDialog()
    // A page of the console has frozen what lies beside it.
    openDialog(t('流程管理')).inert = false
  } else if (!state.managing && !isDialogOpen()) {
    void showFlows()
  }
  feedback(state.carrying)
}

/** The window stays once, and a second press closes it: a stick that hangs must hold nobody. */
export function holdWindow(): void {
  holdLanguageWhile(() => state.carrying !== '')
  window.addEventListener('beforeunload', event => {
    if (!state.carrying) return
    if (askedAt === undefined) showCarrying()
    askedAt ??= performance.now()
    if (performance.now() - askedAt < noticeMs) event.preventDefault()
  })
}
