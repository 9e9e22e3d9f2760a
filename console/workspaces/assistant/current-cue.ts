// A cue keeps a copy of what it shows. Before it is checked, previewed or played, it gets what the library has by now.

import { samePage } from '../../../common/deck-records.ts'
import type { CueContent } from '../../../common/flow-records.ts'
import { readTask } from '../../../media/countdown.ts'
import { screens } from '../../../output/screens.ts'
import { findNewestPage } from '../../../presentations/presentations.ts'
import { shell } from '../../shell-state.ts'

export async function currentCue<Content extends CueContent>(cue: Content): Promise<Content> {
  if (cue.kind === 'presentation') {
    const shown = screens.sent()
    // The lines of a page come one by one on the page that people see, whatever was corrected on it meanwhile.
    const isShown = shown?.kind === 'presentation' && samePage(shown, cue.state)
    return isShown ? cue : { ...cue, ...(await findNewestPage(cue.state, cue.pageKey)) }
  }
  if (cue.kind === 'countdown') return { ...cue, task: (await readTask(cue.task.id)) ?? cue.task }
  if (cue.kind !== 'hymn' || !shell.hymnWorkspace) return cue
  return { ...cue, state: await shell.hymnWorkspace.correctedSong(cue.state) }
}
