// Brings what is picked or imported to where the library was opened from: into the list, or to the pinned items.

import type { PinnableContent } from '../../common/flow-records.ts'
import type { DeckDetails } from '../../common/frames/presentation.ts'
import { interfaceErrorMessage, joinList, joinTexts, namedErrorMessage, t } from '../../common/i18n.ts'
import { drawNow } from '../../common/signals.ts'
import { isAssetReference, storage } from '../../common/storage.ts'
import { mediaDuration } from '../../media/clips.ts'
import { controlsLeft, feedback, guarded } from '../busy.ts'
import { given } from '../given.ts'
import { type AddOptions, add } from '../list/adding.ts'
import { filterShortcuts } from '../list/choice.ts'
import { addDocumentToFlow, documentAddedMessage } from '../list/documents.ts'
import { type StoredMedia, storeLocalMedia } from '../list/media-import.ts'
import { addShortcut } from '../list/shortcuts.ts'
import { revealFlowItem } from '../panel/panel.ts'
import { leaveBrowse } from '../panel/views.ts'
import { state } from '../state.ts'
import type { LibraryEntry, LibraryVisit } from './library-entries.ts'

interface PickOptions {
  position?: AddOptions['position']
  /** Nobody presses at that moment: it waits for a step that is under way, and the caller tells of all together. */
  isImported?: boolean
}

export function createLibraryPicks(visit: LibraryVisit) {
  /** A cue carries the reference to its file, for the case that the library loses the clip. */
  async function withFile(clip: Extract<PinnableContent, { mediaId: string }>): Promise<StoredMedia> {
    const file = clip.file ?? (await storage.get('mediaFiles', clip.mediaId, { files: false }))
    if (!isAssetReference(file)) throw new Error(t('找不到原文件，请重新导入。'))
    if (clip.duration !== undefined) return { ...clip, file }
    const bytes = (await storage.files(file)) as unknown as Blob
    return { ...clip, file, duration: await mediaDuration(bytes, clip.kind) }
  }

  async function pin(entry: PinnableContent, quiet: boolean): Promise<true> {
    if (!(await addShortcut(entry, { quiet }))) throw new Error(t('正在执行，请稍候。'))
    const { shortcutFilter } = state
    if (shortcutFilter !== 'all' && shortcutFilter !== entry.kind) filterShortcuts('all')
    return true
  }

  async function addPresentation(deck: DeckDetails, mayWrite?: () => Promise<boolean>): Promise<boolean> {
    const cues = await addDocumentToFlow(deck, visit.owner, state.insertionAnchor, mayWrite)
    if (!visit.isActive()) {
      if (cues.length) feedback(documentAddedMessage(deck, cues))
      return cues.length > 0
    }
    state.insertionAnchor = cues.at(-1)?.id
    leaveBrowse()
    feedback(documentAddedMessage(deck, cues))
    // The message takes its room from the list.
    revealFlowItem(cues[0]?.id ?? '')
    return true
  }

  /** False when the operator has left the library or declined. */
  async function pick(entry: LibraryEntry, { position, isImported = false }: PickOptions = {}): Promise<boolean> {
    if (!visit.isActive()) return false
    if (entry.kind === 'presentation') return addPresentation(entry)
    const content = !visit.isPinning && 'mediaId' in entry ? await withFile(entry) : entry
    if (isImported) await controlsLeft()
    if (!visit.isActive()) return false
    if (visit.isPinning) return pin(entry, isImported)
    const temporary = entry.kind !== 'hymn'
    return (await add(content, visit.owner, { position, temporary })) !== undefined
  }

  /** One import or save at a time. The buttons of the library rest meanwhile. */
  async function whileImporting(action: () => Promise<void>): Promise<boolean> {
    state.importingLibrary = true
    try {
      return await guarded(action)
    } finally {
      state.importingLibrary = false
      // The buttons can take the focus again.
      drawNow()
    }
  }

  const progressText = (name: string, index: number, count: number) =>
    t('正在导入：{0}', [count > 1 ? `${name} · ${index + 1}/${count}` : name])

  async function importMedia(files: readonly File[], listAgain: () => Promise<void>): Promise<void> {
    const failures: string[] = []
    /** The operator has left the library before their turn came. */
    const left: string[] = []
    let stored = 0
    let picked = 0
    for (const [index, file] of files.entries()) {
      if (!visit.isActive()) {
        left.push(file.name)
        continue
      }
      feedback(progressText(file.name, index, files.length))
      try {
        const clip = await storeLocalMedia(file)
        stored += 1
        if (await pick(clip, { isImported: true })) picked += 1
        else left.push(file.name)
      } catch (error) {
        failures.push(t('{0}：{1}', [file.name, interfaceErrorMessage(error)]))
      }
    }
    if (stored) await given.refreshMediaLibrary()
    if (visit.isActive()) await listAgain()
    if (left.length) failures.push(joinList(left))
    const outcome = visit.isPinning ? t('已固定 {0} 项。', [picked]) : t('已加入 {0} 项。', [picked])
    feedback(joinTexts(outcome, failures.length && t('未导入：{0}', [joinList(failures, { sign: '；' })])))
  }

  async function importPresentation(file: File): Promise<void> {
    feedback(progressText(file.name, 0, 1))
    const progress = (text: string) => {
      if (visit.isActive()) feedback(text)
    }
    let deck: DeckDetails
    try {
      deck = await given.importPresentation(file, progress)
    } catch (error) {
      feedback(namedErrorMessage(error))
      return
    }
    const mayWrite = () => controlsLeft().then(visit.isActive)
    if (visit.isActive() && (await addPresentation(deck, mayWrite))) return
    feedback(joinTexts(t('已导入 {0} 份文档。', [1]), t('可在「已保存的文档」中打开、编辑或预览。')))
  }

  return { pick, whileImporting, importMedia, importPresentation }
}
