// Takes a whole service flow out into a bundle file and brings one back in.
import type { FlowInspection, ImportedFlow } from '../../common/bridge-api.ts'
import { joinList } from '../../common/i18n/join-texts.ts'
import type { LibraryHandle } from '../../common/storage-types.ts'
import * as flowBundles from '../assistant/flow-bundle.ts'
import type { Host } from '../host.ts'
import type { FileFilter } from '../shell/api.ts'
import { tellLostFile } from '../whole-file.ts'
import { answerConsole } from './handle.ts'

/** Only those who make and read it look into it. */
type Manifest = Readonly<Record<string, unknown>>

/**
 * The parts of the bundle module that are used here, so that a caller can hand others to
 * registerFlowBundles.
 */
interface FlowBundles {
  inspectFlow(library: LibraryHandle, id: unknown, text: Host['text']): FlowInspection & { manifest: Manifest }
  writeBundle(path: string, library: LibraryHandle, manifest: Manifest): Promise<void>
  readBundle(path: string, library: LibraryHandle): Promise<Manifest>
  importFlow(library: LibraryHandle, manifest: Manifest, text: Host['text']): ImportedFlow
}

/**
 * Characters that Windows refuses in file names turn into spaces: "A/B: C" becomes "A B  C". A
 * title made of nothing else ends up empty, and exportFlow then takes the general name.
 */
function bundleName(title: string): string {
  return title.replace(/[<>:"/\\|?*]/g, ' ').trim()
}

/** Each reason once, behind the names of all that it holds for. */
function byReason(issues: readonly string[], text: Host['text']): string[] {
  const parts = issues.map(issue => {
    // The last full-width colon divides the names from the reason. Without one, the index is -1:
    // the name is empty and the whole issue is the reason.
    const end = issue.lastIndexOf('：')
    return { name: issue.slice(0, Math.max(end, 0)), reason: issue.slice(end + 1) }
  })
  // Groups keep the order in which their reasons first came up: "A：x", "B：y", "C：x" give a line
  // for x with A and C, then one for y.
  return [...Map.groupBy(parts, ({ reason }) => reason)].map(([reason, items]) => {
    const names = joinList(
      items.flatMap(({ name }) => name || []),
      { text },
    )
    return names ? `${names}：${reason}` : reason
  })
}

export function registerFlowBundles(host: Host, flows: FlowBundles = flowBundles): void {
  const { dialog } = host.shell
  const { inspectFlow, writeBundle, readBundle, importFlow } = flows
  let busy = false

  function filters(): FileFilter[] {
    return [{ name: host.text('岚光整场备播包'), extensions: ['lgflow'] }]
  }

  async function exportFlow(id: unknown): Promise<{ count: number } | null> {
    const flow = inspectFlow(host.library, id, host.text)
    // Issues end the export before the operator is asked for a place to save.
    if (flow.issues.length) throw new Error(byReason(flow.issues, host.text).join('\n'))
    const { canceled, filePath } = await dialog.showSaveDialog(host.consoleWindow!, {
      defaultPath: `${bundleName(flow.title) || host.text('整场备播')}.lgflow`,
      filters: filters(),
    })
    if (canceled || !filePath) return null
    await writeBundle(filePath, host.library, flow.manifest)
    return { count: flow.count }
  }

  async function importBundle(): Promise<ImportedFlow | null> {
    const { canceled, filePaths } = await dialog.showOpenDialog(host.consoleWindow!, {
      properties: ['openFile'],
      filters: filters(),
    })
    const file = filePaths[0]
    if (canceled || !file) return null
    // Only a failure of reading goes through tellLostFile; one of importFlow arrives as it is.
    return importFlow(host.library, await readBundle(file, host.library).catch(tellLostFile), host.text)
  }

  answerConsole(
    host,
    'flow-backup:control',
    () => '无效的备播请求。',
    async (_event, action, id) => {
      if (action === 'inspect') {
        // The manifest stays in this process; the page gets the rest of the inspection. Inspecting
        // also works while a bundle is being processed.
        const { manifest: _, ...inspection } = inspectFlow(host.library, id, host.text)
        return inspection
      }
      if (busy) throw new Error(host.text('已有备播文件正在处理。'))
      if (action !== 'export' && action !== 'import') throw new Error('无效的备播操作。')
      // Nothing is awaited between the test of the mark and this line, so two requests can't both
      // get through.
      busy = true
      try {
        // Without the await, the mark would be cleared while the dialog is still open.
        return await (action === 'export' ? exportFlow(id) : importBundle())
      } finally {
        busy = false
      }
    },
  )
}
