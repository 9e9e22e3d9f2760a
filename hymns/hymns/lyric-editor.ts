// The editor of a song's words. What it saves is a local edit; the hymnal's own words stay.
import type { Song } from '../records.ts'
import type { HymnArea } from './area.ts'

export function editLyrics(_area: HymnArea, _song: Song): void {}
