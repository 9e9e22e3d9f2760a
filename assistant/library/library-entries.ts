// What can be picked from the library, by its kind.

import type { PinnableContent, ShortcutKind } from '../../common/flow-records.ts'
import type { CountdownTask } from '../../common/frames/media.ts'
import type { DeckDetails } from '../../common/frames/presentation.ts'
import { type AssetReference, storage } from '../../common/storage.ts'
import type { MediaList } from '../../media/records.ts'
import { listLocalDocuments } from '../list/documents.ts'
import { state } from '../state.ts'

export type LibraryKind = 'presentation' | ShortcutKind
export type LibraryEntry = DeckDetails | PinnableContent

/** From the library's opening until the operator leaves it. */
export interface LibraryVisit {
  /** The list that was open at the beginning. What is picked goes into no other. */
  readonly owner: string
  /** What is picked becomes a pinned item. */
  readonly isPinning: boolean
  /** Asked after every wait: the operator may have left, or opened another list. */
  isActive(): boolean
  /** Something is being written, started or imported. */
  isResting(): boolean
}

/** Songs are too many to be listed: they are searched for. */
export async function readEntries(kind: Exclude<LibraryKind, 'hymn'>): Promise<LibraryEntry[]> {
  if (kind === 'presentation') {
    const documents = await listLocalDocuments()
    return documents.filter(({ deckId }) => deckId !== state.owner.deckId)
  }
  if (kind === 'countdown') {
    const tasks = (await storage.all('countdowns', 'task:', { files: false })) as CountdownTask<AssetReference>[]
    return tasks.map(task => ({ kind, title: task.title, duration: task.seconds, task }))
  }
  const list = (await storage.get('mediaLists', `default-${kind}`)) as MediaList | undefined
  return (list?.items ?? []).map(({ id: mediaId, title, duration }) => ({ kind, title, mediaId, duration }))
}
