// The pages that the list goes on from are found in it again after a correction.

import { sameDocument, sameRevision, versionName } from '../../common/deck-records.ts'
import { uncovered } from '../../common/frames/live-state.ts'
import type { PresentationFrame } from '../../common/frames/presentation.ts'
import { whenChanged } from '../../common/signals.ts'
import { learnPages, pageKeys } from '../../presentations/pages.ts'
import { given } from '../given.ts'
import { state } from '../state.ts'
import { documentPage } from './cues.ts'
import type { DeckVersion } from './outdated.ts'

/** On the screens, under what interrupts them, or shown last. */
const playedPages = (): PresentationFrame[] =>
  [uncovered(given.screens.sent()), state.returnState?.original, given.lastPage()].filter(
    frame => frame?.kind === 'presentation',
  )

const isOtherVersion = (one: DeckVersion, other: DeckVersion) => sameDocument(one, other) && !sameRevision(one, other)

/** Before the list gets this version of the document. */
export async function learnPlayedPages(deck: DeckVersion): Promise<void> {
  await Promise.all(
    playedPages()
      .filter(page => isOtherVersion(page, deck))
      .map(learnPages),
  )
}

/** The list holds them in another version: a saved flow from before a correction. */
const unknownPages = (): PresentationFrame[] =>
  playedPages().filter(
    page =>
      !pageKeys().has(versionName(page)) &&
      state.items.some(cue => documentPage(cue) && isOtherVersion(cue.state, page)),
  )

export function setupPlayedPages(): void {
  whenChanged(
    () => unknownPages().map(versionName).join(),
    () => {
      for (const page of unknownPages()) learnPages(page).catch(console.error)
    },
  )
}
