// The editor of a song's score pages. What it saves is a local edit; the hymnal's own pages stay.
import type { Song } from '../records.ts'
import type { HymnArea } from './area.ts'

export function editScore(_area: HymnArea, _song: Song, _format: 'numbered' | 'staff'): void {}
