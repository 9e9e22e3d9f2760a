// Every change of a list: import, move, purpose, rename and removal go through `updateItems`, one at a time.
import { uncovered } from '../../common/frames/live-state.ts'
import { interfaceErrorMessage, joinList, joinTexts, t } from '../../common/i18n.ts'
import { drawNow } from '../../common/signals.ts'
import { isStorageConflict, isTooLarge, storage, storageConflict } from '../../common/storage.ts'
import { $, focusFirst, isFocusLost } from '../../common/ui-actions.ts'
import { normalizeText } from '../../scripture/scripture.ts'
import type { MediaItem, MediaList, MediaType } from '../records.ts'
import { clipHash, freeTitle, isAccepted } from './lists.ts'
import { select } from './selection.ts'
import { audio, currentItems, options, removalReason, searchFor, state } from './state.ts'
import { report } from './status.ts'
import { releaseVideo } from './surface.ts'

type NewFile = readonly [id: string, file: File]

/** What the hashes of the new files say: which are there already, and which entry had lost its file. */
interface Comparison {
  items: MediaItem[]
  /** New files under the ids that keep them. */
  imported: NewFile[]
  duplicates: string[]
  /** Why files stay out, each with its name. */
  failures: string[]
}

/** The content's hash; a text that says why, where the file itself is at fault: the others come in all the same. */
async function readHash(file: File): Promise<{ hash: string } | { fault: string }> {
  try {
    return { hash: await clipHash(file) }
  } catch (error) {
    const canRead = await file
      .slice(0, 1)
      .arrayBuffer()
      .then(Boolean, () => false)
    if (canRead && !isTooLarge(error)) throw error
    return { fault: isTooLarge(error) ? interfaceErrorMessage(error) : t('无法读取文件，请重新连接存储设备后再导入。') }
  }
}

async function compareFiles(
  before: readonly MediaItem[],
  items: readonly MediaItem[],
  added: readonly NewFile[],
  progress: (text: string) => void,
): Promise<Comparison> {
  /** By content hash, the entry and whether its file is there. */
  const known = new Map<string, { id: string; isStored: boolean }>()
  const hashes = new Map<string, string>()
  const stored = new Set(await storage.keys('mediaFiles'))
  for (const { id, contentHash } of before) {
    const isStored = stored.has(id)
    // Only entries of older versions have to be asked for.
    const hash = contentHash ?? (isStored ? await storage.storedAssetHash('mediaFiles', id) : undefined)
    if (!hash) continue
    hashes.set(id, hash)
    if (!known.get(hash)?.isStored) known.set(hash, { id, isStored })
  }
  const imported: NewFile[] = []
  const duplicates: string[] = []
  const failures: string[] = []
  const dropped = new Set<string>()
  for (const [position, [id, file]] of added.entries()) {
    progress(t('{0}：{1}', [t('正在核对并导入 {0}', [`${position + 1}/${added.length}`]), file.name]))
    const read = await readHash(file)
    if ('fault' in read) {
      dropped.add(id)
      failures.push(t('{0}：{1}', [file.name, read.fault]))
      continue
    }
    const { hash } = read
    const twin = known.get(hash)
    if (twin) dropped.add(id)
    if (twin?.isStored) {
      duplicates.push(file.name)
      continue
    }
    // An entry whose file was lost keeps its name, place and purpose, and gets its file back.
    const keeper = twin?.id ?? id
    known.set(hash, { id: keeper, isStored: true })
    hashes.set(keeper, hash)
    imported.push([keeper, file])
  }
  return {
    items: items
      .filter(item => !dropped.has(item.id))
      .map(item => (hashes.has(item.id) ? { ...item, contentHash: hashes.get(item.id) } : item)),
    imported,
    duplicates,
    failures,
  }
}

/** The live frame needs its file also behind closed windows, and under a blackout, from which it comes back. */
function isNeeded(id: string): boolean {
  const needed = uncovered(options.screens.sent())
  return needed?.kind === 'video' && needed.mediaId === id
}

function writeList(
  before: MediaList,
  items: MediaItem[],
  imported: readonly NewFile[],
  removed: readonly string[],
): Promise<MediaList> {
  return storage.write(async access => {
    const stored = await access.get('mediaLists', before.id)
    if (JSON.stringify(stored) !== JSON.stringify(before)) throw storageConflict()
    const next = { ...before, items }
    access.put('mediaLists', before.id, next)
    const isNew = (id: string) => !before.items.some(item => item.id === id)
    for (const [id, file] of imported) {
      if (isNew(id)) access.add('mediaFiles', id, file)
      else access.put('mediaFiles', id, file)
    }
    for (const id of removed) {
      const reason = removalReason(id)
      if (reason) throw new Error(reason)
      if (!isNeeded(id)) access.delete('mediaFiles', id)
    }
    return next
  })
}

function forgetRemoved(type: MediaType, removed: readonly string[]): void {
  for (const id of removed) {
    if (audio.loadedId() === id) audio.release()
    if (state.remembered[type] === id) state.remembered = { ...state.remembered, [type]: undefined }
    if (state.type === type && state.selected?.id === id) void select(undefined)
  }
}

/** What an import says, and how it brings the new entries into view. */
function showImported(before: MediaList, next: MediaList, comparison: Comparison, skipped: readonly string[]): void {
  const { type } = next
  const { imported, duplicates, failures } = comparison
  const query = normalizeText(state.queries[type])
  const entries = next.items.filter(item => imported.some(([id]) => id === item.id))
  // The preview has given the lost file up.
  const found = entries.find(({ id }) => id === state.selected?.id)
  if (type === 'video' && found) {
    releaseVideo(options.preview)
    state.selected = found
  }
  const isHidden = entries.some(item => !normalizeText(item.title).includes(query))
  if (isHidden) searchFor('')
  if (type === 'audio' && imported.some(([id]) => id === state.selected?.id)) void select(state.selected)
  if (type === 'audio' && !before.items.length && entries.length === 1 && !state.selected) void select(entries[0])
  report(
    joinTexts(
      imported.length && t('已导入 {0} 份文件。', [imported.length]),
      duplicates.length && t('已跳过 {0} 份重复文件：{1}。', [duplicates.length, joinList(duplicates)]),
      skipped.length && t('已跳过不适用或为空的文件：{0}。', [joinList(skipped)]),
      failures.length && t('未导入：{0}', [joinList(failures, { sign: '；' })]),
      isHidden && t('已清除筛选，显示新导入的文件。'),
    ),
    failures.length ? 'error' : '',
  )
}

/** Another window was first: its list takes the place of ours, and the change is not repeated. */
async function takeOver(type: MediaType): Promise<void> {
  const stored = (await storage.get('mediaLists', `default-${type}`).catch(() => undefined)) as MediaList | undefined
  if (stored) {
    state.lists = { ...state.lists, [type]: stored }
    const isLost = !stored.items.some(item => item.id === state.selected?.id)
    if (state.type === type && state.selected && isLost) void select(undefined)
  }
  report(t('清单已在另一个窗口更新，请重试。'), 'error')
}

/**
 * Writes the shown list with this sequence of entries; `added` are the new ones' files by id, `skipped` names of files
 * that were not accepted. Answers nothing while another update runs, else whether it succeeded.
 */
export async function updateItems(
  items: readonly MediaItem[],
  added: readonly NewFile[] = [],
  removed: readonly string[] = [],
  skipped: readonly string[] = [],
): Promise<boolean | undefined> {
  const { type } = state
  const before = state.lists[type]
  if (state.isBusy || !before) return undefined
  const { activeElement } = document
  state.isBusy = true
  report('')
  try {
    const comparison = added.length
      ? await compareFiles(before.items, items, added, text => report(text, 'working'))
      : { items: [...items], imported: [], duplicates: [], failures: [] }
    const next = await writeList(before, comparison.items, comparison.imported, removed)
    state.lists = { ...state.lists, [type]: next }
    forgetRemoved(type, removed)
    if (added.length && state.type === type) showImported(before, next, comparison, skipped)
    if (removed.length) report(t('已从列表移除文件。'))
    return true
  } catch (error) {
    if (isStorageConflict(error)) await takeOver(type)
    else report(interfaceErrorMessage(error), 'error')
    return false
  } finally {
    state.isBusy = false
    drawNow()
    if (state.type === type) restoreFocus(activeElement)
  }
}

export async function importFiles(input: HTMLInputElement): Promise<void> {
  // The input's own list is emptied with it.
  const files = [...(input.files ?? [])]
  input.value = ''
  const { type } = state
  if (state.isBusy || !state.lists[type] || !files.length) return
  const accepted = files.filter(file => isAccepted(type, file))
  const skipped = files.filter(file => !accepted.includes(file)).map(file => file.name)
  if (!accepted.length) {
    report(t('无法导入。请检查文件类型及文件是否为空。'), 'error')
    return
  }
  const added = accepted.map(file => [crypto.randomUUID(), file] as const)
  const items = [...currentItems()]
  for (const [id, { name, size }] of added) {
    items.push({ id, title: freeTitle(type, name, items), originalName: name, size })
  }
  await updateItems(items, added, [], skipped)
}

/** What a row's button does, the same in every language. */
export const removeAction = '移除'

export const firstPick = () => document.querySelector<HTMLElement>('#media-items .imported-file-pick')

/** Where an import begins: in the empty state, else above the list, where the file input leads to its widget. */
export function importButton(): HTMLElement {
  const empty = $('#media-empty-import')
  return empty.checkVisibility() ? empty : $('#media-files')
}

/** Buttons rest while something runs, and the browser takes the focus from a disabled one. */
export function restoreFocus(before: Element | null): void {
  if (!isFocusLost() || !(before instanceof HTMLElement) || before === document.body) return
  const row = before.closest<HTMLElement>('#media-items [data-media-id]')
  if (row) {
    const { mediaAction = '' } = before.dataset
    const same = mediaAction && row.querySelector<HTMLElement>(`[data-media-action="${mediaAction}"]:enabled`)
    const pick = row.isConnected && row.querySelector<HTMLElement>('.imported-file-pick')
    focusFirst(same || pick || importButton())
    return
  }
  // What began it may have gone with its success.
  focusFirst(before, firstPick(), importButton())
}
