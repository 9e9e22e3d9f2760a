// The dialog that makes a hymnal, and the button that imports songs.
import type { HymnArea } from './area.ts'

export function setupOwnHymnals(_area: HymnArea): void {}
