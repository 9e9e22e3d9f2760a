// Takes a whole service out into one file, or brings one in. The host asks for the file and does the work; the console
// goes on meanwhile.

import type { ImportedFlow } from '../../../common/bridge-api.ts'
import { t } from '../../../common/i18n.ts'
import { $ } from '../../../common/ui-actions.ts'
import type { Assistant } from '../assistant.ts'
import { namedFailure } from '../named-failure.ts'

export interface Bundles {
  /** The line to show while a bundle is written or read; else empty. */
  progress(): string
  exportFlow(id: string): Promise<void>
  importFlow(): Promise<void>
}

export function createBundles({ options, operations }: Assistant): Bundles {
  const status = $('#flow-manager-status')
  let progress = ''

  /** `work` answers what to tell at its end; nothing when the operator has chosen no file. */
  async function carry(text: string, work: () => Promise<string | undefined>): Promise<void> {
    const former = status.textContent ?? ''
    progress = text
    operations.feedback(text)
    const result = await work().catch(namedFailure)
    progress = ''
    if (result !== undefined) operations.feedback(result)
    else if (status.textContent === text) operations.feedback(former)
  }

  async function refreshImportedFlow(result: ImportedFlow | null): Promise<string | undefined> {
    if (!result) return undefined
    try {
      await options.refreshBackupLibraries()
    } finally {
      await operations.showFlows(result.id)
    }
    return t('已导入「{0}」。点「打开流程」即可备播。', [result.name])
  }

  return {
    progress: () => progress,
    exportFlow: id =>
      carry(t('正在导出整场…'), async () =>
        (await window.flowBackupControl.export(id)) ? t('整场备播包已保存。') : undefined,
      ),
    importFlow: () =>
      carry(t('正在导入整场…'), async () => refreshImportedFlow(await window.flowBackupControl.import())),
  }
}
