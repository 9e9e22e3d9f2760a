// A cue keeps a copy of what it shows. Before it is previewed or played, its song or page gets the corrections that the
// library has by now. A countdown stays as it was put into the list.

import { samePage } from '../../../common/deck-records.ts'
import type { CueContent } from '../../../common/flow-records.ts'
import { screens } from '../../../output/screens.ts'
import { findNewestPage } from '../../../presentations/pages.ts'
import { consoleState } from '../../state.ts'

export async function currentCue<Content extends CueContent>(cue: Content): Promise<Content> {
  if (cue.kind === 'presentation') {
    const shown = screens.sent()
    // The lines of a page come one by one on the page that people see, whatever was corrected on it meanwhile.
    const isShown = shown?.kind === 'presentation' && samePage(shown, cue.state)
    return isShown ? cue : { ...cue, ...(await findNewestPage(cue.state, cue.pageKey)) }
  }
  if (cue.kind !== 'hymn') return cue
  const state = await consoleState.hymnWorkspace.correctedSong(cue.state)
  // What the operator has called it in the list stays.
  return { ...cue, state, title: cue.title === cue.state.title ? state.title : cue.title }
}
