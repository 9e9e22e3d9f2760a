// Whether the list holds pages of an older version of their document.

import type { PresentationFrame } from '../../common/frames/presentation.ts'
import { readDetails } from '../../presentations/pages.ts'
import { state } from '../state.ts'
import { documentPage } from './cues.ts'

/** A document as it was at one time. */
export type DeckVersion = Pick<PresentationFrame, 'deckId' | 'revision'>

export const presentations = () => state.items.filter(cue => cue.kind === 'presentation')

/** The list as it is now; answers later whether it still is. */
export function watchList(): () => boolean {
  const { owner, version } = state
  return () => state.owner.id === owner.id && state.version === version
}

export async function checkSavedFlowDocuments(): Promise<void> {
  const isUnchanged = watchList()
  const decks = Map.groupBy(state.items.filter(documentPage), cue => cue.state.deckId)
  const outdated = await Promise.all(
    [...decks].map(async ([deckId, cues]) => {
      const details = await readDetails(deckId).catch(() => undefined)
      return details !== undefined && cues.some(cue => cue.state.revision !== details.revision)
    }),
  )
  if (!state.usingSavedFlow || !isUnchanged()) return
  state.staleSavedFlow = outdated.includes(true)
}

export function hasFlowUpdate(document: DeckVersion | undefined): boolean {
  const { deckId, revision } = document ?? {}
  if (!deckId || (!state.isLegacy && state.owner.deckId === deckId)) return false
  return presentations().some(cue => cue.state.deckId === deckId && cue.state.revision !== revision)
}
