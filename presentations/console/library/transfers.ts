// One transfer at a time, under a lock: the import of chosen files, with one report, and the export of a document.

import type { DeckDetails } from '../../../common/frames/presentation.ts'
import { holdLanguageWhile, interfaceErrorMessage, joinTexts, t } from '../../../common/i18n.ts'
import { $, element, type FeedbackState, isFocusLost, rescueFocus } from '../../../common/ui-actions.ts'
import { showConsoleSuccess } from '../../../common/widgets/index.ts'
import { readDetails } from '../../pages.ts'
import type { Area } from '../area.ts'
import type { Decks } from './decks.ts'
import { readDocument } from './document.ts'
import { createImports, type ImportOptions } from './imports.ts'
import type { DeckList } from './list.ts'
import { fitTitle, packageName } from './names.ts'

export interface Transfers {
  isBusy(): boolean
  /** Hands the selected document out as a package. */
  exportSelected(): Promise<void>
  /**
   * Leaves the selection alone and rejects on failure, so the caller has to show the error. It
   * also rejects while another transfer is running.
   */
  importForFlow(file: File, progress: (text: string) => void): Promise<DeckDetails>
}

interface TransfersOptions {
  area: Area
  decks: Decks
  list: DeckList
  report(message: string, state?: FeedbackState): void
}

const isPackage = ({ name }: File): boolean => name.toLowerCase().endsWith('.hxslides')

/** A download under that name; the browser needs the address until the file is written. */
function offerDownload(file: Blob, name: string): void {
  const releaseAfterMs = 60_000
  const href = URL.createObjectURL(file)
  Object.assign(element('a'), { href, download: name }).click()
  setTimeout(() => URL.revokeObjectURL(href), releaseAfterMs)
}

/**
 * The chooser, the export button and the flow's import share one lock, `transferring`. Chosen
 * files and exports are ignored while it is held, whereas `importForFlow` throws. The work itself
 * runs inside `transfer`, which takes the lock and gives it back.
 */
export function createTransfers({ area, decks, list, report }: TransfersOptions): Transfers {
  const { selection, options } = area
  const line = $('#presentation-feedback')
  const chooser = $<HTMLInputElement>('#presentation-file')
  const controls = [
    chooser,
    ...['import', 'empty-import', 'export', 'guide-files'].map(name => $<HTMLButtonElement>(`#presentation-${name}`)),
  ]
  let transferring = false
  // Noted when a transfer starts, so that `added` can tell an operator who was already in the
  // booth from one who went there during the import.
  let beganInBooth = false

  const { importFile, importPackageFile } = createImports({
    decks: decks.all,
    // The document joins the list in either case. Without `select`, as for a flow, neither the
    // list's position nor the selection changes.
    added(deck, select) {
      decks.put(deck)
      if (!select) return
      list.reveal(deck)
      // Whoever has gone on to the booth meanwhile may be running a service there.
      if (beganInBooth || !area.booth.isOpen()) selection.select(deck)
    },
  })

  function setTransferring(value: boolean): void {
    transferring = value
    for (const control of controls) control.disabled = value
    $('.presentation-primary-actions').ariaBusy = String(value)
    line.toggleAttribute('data-processing', value)
  }

  /** Ends the lock however the work ends. */
  async function transfer<T>(work: () => Promise<T>): Promise<T> {
    // Has to be read before the work starts, since the booth may open while the work is awaited.
    beganInBooth = area.booth.isOpen()
    setTransferring(true)
    try {
      return await work()
    } finally {
      setTransferring(false)
    }
  }

  const working = (text: string) => report(text, 'working')

  // With one of five files imported, the outcome is `partial`: the count, a hint where to find the
  // document, and four reasons. With none it is `error`, without the hint. Only a full success
  // leaves the line empty and shows its message elsewhere.
  function showImportResult(count: number, errors: readonly string[]): void {
    const summary = t(count ? '已导入 {0} 份文档。' : '导入失败。', [count])
    if (count && !errors.length) {
      report('')
      showConsoleSuccess(summary)
      return
    }
    const result = element('div', 'presentation-import-result')
    result.dataset.outcome = count ? 'partial' : 'error'
    result.append(element('strong', '', summary))
    if (count) result.append(element('p', '', t('可在「已保存的文档」中打开、编辑或预览。')))
    if (errors.length) {
      const reasons = element('ul')
      reasons.append(...errors.map(error => element('li', '', error)))
      result.append(reasons)
    }
    // Comes before the append, so that the result does not stand behind the last progress text.
    report('', count ? '' : 'error')
    line.append(result)
  }

  /** Answers the ids of the new documents; a failure stops nothing but its own file. */
  async function importAll(files: readonly File[], errors: string[]): Promise<string[]> {
    const imported: string[] = []
    // A failure here is outside the loop's `try`: it ends the whole import, and `importSelected`
    // reports it as a single reason.
    await decks.open()
    for (const [index, file] of files.entries()) {
      const label = t('正在导入 {0}（{1}/{2}）', [file.name, index + 1, files.length])
      working(label)
      const given: ImportOptions = { selectAfter: true, progress: text => working(`${label} ${text}`) }
      try {
        imported.push(await (isPackage(file) ? importPackageFile : importFile)(file, given))
      } catch (error) {
        const reason = (error as Error).message
        // The reasons for other files already begin with the file's name; those for packages do
        // not, so it is put in front.
        errors.push(isPackage(file) ? t('{0}：{1}', [file.name, reason]) : reason)
      }
    }
    return imported
  }

  async function importSelected(): Promise<void> {
    // The chooser's list is emptied with it, and the same file can be chosen again.
    const files = [...(chooser.files ?? [])]
    chooser.value = ''
    if (transferring || !files.length) return
    const errors: string[] = []
    working(t('正在导入幻灯片…'))
    // A failure of the whole import becomes an empty list and one more reason, so the report below
    // is shown in either case.
    const imported = await transfer(() => importAll(files, errors)).catch(error => {
      errors.push(interfaceErrorMessage(error, '无法导入演示文件。'))
      return []
    })
    showImportResult(imported.length, errors)
    // The booth opens for a single new document that is still selected. Several files, a skipped
    // duplicate or another choice made meanwhile leave the operator in place.
    const isShown = files.length === 1 && imported.length === 1 && selection.current()?.deckId === imported[0]
    if (isShown && options.isActive()) await area.booth.open({ requireActive: true })
    // The chooser was disabled during the transfer and may have lost the focus. This runs after
    // the lock has ended, when the chooser can take it again.
    if (isFocusLost()) list.focus(chooser)
  }

  async function exportSelected(): Promise<void> {
    // Taken before the first wait: a later change of the selection does not change what is
    // exported.
    const deck = selection.current()
    if (transferring || !deck) return
    working(t('正在读取已保存的文档…'))
    try {
      await transfer(async () => {
        const document = await readDocument(deck, `${deck.title}.pdf`, working)
        if (!document) throw new Error(t('找不到已保存的文档，请先保存后再导出。'))
        // Loaded on demand, so the package code costs nothing until somebody exports.
        const { exportSlidePackage } = await import('../../presentation-package.ts')
        // The shortened title goes into the package as well as into the file's name, so the two
        // agree.
        const title = fitTitle(document.title)
        offerDownload(await exportSlidePackage({ ...document, title }, { progress: working }), packageName(title))
      })
      const next = t('文档包已生成。复制到另一台电脑后，用「导入幻灯片…」打开。')
      report(joinTexts(next, t('文件在下载文件夹中。')), 'success')
    } catch (error) {
      report(interfaceErrorMessage(error, '无法导出文档，请重试。'), 'error')
    }
    rescueFocus($('#presentation-export'))
  }

  chooser.addEventListener('change', () => void importSelected())
  holdLanguageWhile(() => transferring)
  $('#presentation-import').addEventListener('click', () => chooser.click())
  $('#presentation-export').addEventListener('click', () => void exportSelected())

  return {
    isBusy: () => transferring,
    exportSelected,
    async importForFlow(file, progress) {
      // Must be checked before `transfer`, whose `finally` would otherwise release the lock of the
      // transfer that is still running.
      if (transferring) throw new Error(t('正在执行，请稍候。'))
      return transfer(async () => {
        await decks.open()
        const deckId = await (isPackage(file) ? importPackageFile : importFile)(file, { selectAfter: false, progress })
        // The import answers only an id, which for a file that is already known is that of the
        // existing document. The details are therefore read from storage.
        const details = await readDetails(deckId)
        if (!details) throw new Error(t('找不到这版幻灯片，请重新选择文档。'))
        return details
      })
    },
  }
}
