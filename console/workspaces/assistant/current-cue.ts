// A cue keeps a copy of what it shows. Before it is checked, previewed or played, it gets what the library has by now.

import type { CueContent } from '../../../common/flow-records.ts'
import { shell } from '../../shell-state.ts'

export async function currentCue<Content extends CueContent>(cue: Content): Promise<Content> {
  if (cue.kind !== 'hymn' || !shell.hymnWorkspace) return cue
  return { ...cue, state: await shell.hymnWorkspace.correctedSong(cue.state) }
}
