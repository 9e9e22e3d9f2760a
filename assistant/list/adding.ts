// Puts new cues into the list.

import type { Cue, CueContent, CueMarks } from '../../common/flow-records.ts'
import { t } from '../../common/i18n.ts'
import { change } from '../../common/signals.ts'
import { button } from '../../common/ui-actions.ts'
import { feedback } from '../busy.ts'
import { openQuestion } from '../dialog.ts'
import { state } from '../state.ts'
import { flowDocumentAt, moveCue, runMode, sameSource } from './cues.ts'
import { standAtShown } from './position.ts'
import { mutate, type WriteAssets } from './store.ts'
import { forgetInsertion } from './undo.ts'

/** A copy for the list. What it was found by, and the picture that the library has, stay behind. */
function newCue(source: CueContent & CueMarks, temporary: boolean): Cue {
  const cue = { ...structuredClone(source), id: crypto.randomUUID(), temporary }
  if (cue.kind === 'quick-page') delete cue.file
  if (cue.kind === 'scripture') delete cue.highlights
  if (cue.kind === 'video' || cue.kind === 'audio') cue.runMode = runMode(cue)
  return cue
}

/** Not `window.confirm`: it blocks the main thread, and with it the answers of the screens. */
function confirmAgain(title: string): Promise<boolean> {
  let isWanted = false
  const add = () => {
    isWanted = true
    dialog.close()
  }
  const text = t('「{0}」已播过。要将它加入下一项再播一次吗？', [title])
  const dialog = openQuestion(t('设为下一项'), text, button(t('再播一次'), add, 'primary'))
  return new Promise(resolve => {
    dialog.addEventListener('close', () => resolve(isWanted), { once: true })
  })
}

/** The song as it waits in the list, moved to the front of what comes next. */
async function playNext(song: Cue, owner: string): Promise<Cue> {
  const position = state.items.findIndex(({ id }) => id === state.lastPlayed)
  // One that has lost its place would be passed over.
  if (state.items[position + 1]?.id !== song.id || song.missingPageAnchor !== undefined) {
    await mutate(list => {
      const from = list.findIndex(({ id }) => id === song.id)
      const rest = list.toSpliced(from, 1)
      return moveCue(list, from, rest.findIndex(({ id }) => id === state.lastPlayed) + 1)
    }, owner)
  }
  forgetInsertion()
  feedback(t('已将「{0}」设为下一项。', [song.title]))
  return song
}

export interface AddOptions {
  position?: 'selected-or-end' | 'next' | 'end' | 'selected'
  selectedId?: string
  writeAssets?: WriteAssets
  temporary?: boolean
}

/** Answers the new cue, or for a hymn the one that was there. Nothing when the operator has declined. */
export async function add(
  source: CueContent & CueMarks,
  expectedOwner = state.owner.id,
  options: AddOptions = {},
): Promise<Cue | undefined> {
  const { position = 'selected-or-end', selectedId = state.insertionAnchor, writeAssets, temporary = true } = options
  if (source.kind === 'hymn' && expectedOwner === state.owner.id) {
    const { items, lastPlayed } = state
    const isSame = (cue: Cue) => sameSource(cue, source)
    const pending = items.slice(items.findIndex(({ id }) => id === lastPlayed) + 1).find(isSame)
    const existing = pending ?? items.find(isSame)
    if (existing && position !== 'next') {
      forgetInsertion()
      feedback(t('该曲目已在本场流程中。'))
      return existing
    }
    if (pending) return playNext(pending, expectedOwner)
    if (existing && !(await confirmAgain(existing.title))) return undefined
  }

  const isPlanned = state.usingSavedFlow && !state.isLegacy
  const cue = newCue(source, isPlanned ? false : temporary)
  let before: Cue | undefined
  const insert = (list: Cue[]) => {
    const anchor = { next: state.lastPlayed, end: undefined, selected: selectedId, 'selected-or-end': selectedId }
    const found = list.findIndex(({ id }) => id === anchor[position])
    if (found < 0 && position === 'selected') throw new Error(t('请先在本场流程中选中插入位置。'))
    const index = found < 0 && position !== 'next' ? list.length : found + 1
    before = list[index - 1]
    if (state.usingSavedFlow) cue.flowDocument = flowDocumentAt(list, index)
    return list.toSpliced(index, 0, cue)
  }
  await mutate(insert, expectedOwner, writeAssets)
  if (expectedOwner !== state.owner.id) return cue
  change(state, { insertionAnchor: cue.id, undoInsert: { id: cue.id, owner: expectedOwner } })
  const place = position === 'next' ? t('已设为本场第一项。') : t('已加入本场流程。')
  feedback(before ? t('已插入「{0}」之后。', [before.title]) : place)
  await standAtShown([cue])
  return cue
}
