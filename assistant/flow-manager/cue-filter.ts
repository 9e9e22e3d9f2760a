// Which cues of a flow a search leaves.

import type { Cue } from '../../common/flow-records.ts'
import { normalize } from '../list/cues.ts'

export interface CueFilter {
  /** What the operator has typed. */
  search: string
  /** Empty for all kinds. */
  kind: string
}

/** The positions in the list. A number means the cue that has it, and never one that has it in its title. */
export function filterCues(cues: readonly Cue[], { search, kind }: CueFilter): number[] {
  const text = normalize(search)
  const number = /^[#第]?(\d+)[项項]?$/.exec(text)?.[1]
  const fits = (cue: Cue, index: number) => {
    if (kind && cue.kind !== kind) return false
    if (number) return Number(number) === index + 1
    const titles = [cue.title, ...(cue.kind === 'presentation' ? [cue.state.title] : [])]
    return titles.some(title => normalize(title).includes(text))
  }
  return cues.flatMap((cue, index) => (fits(cue, index) ? index : []))
}
