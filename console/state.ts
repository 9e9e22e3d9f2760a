// What the parts of the console share: the mode, the drawer's layout, the size of songs, and the workspaces.
import type { LiveAssistant } from '../assistant/live-assistant.ts'
import { followed } from '../common/signals.ts'
import type { HymnLiveControls } from '../hymns/hymn-live.ts'
import type { HymnWorkspace } from '../hymns/library.ts'
import type { MediaWorkspace } from '../media/clips.ts'
import type { CountdownSound, CountdownWorkspace } from '../media/countdown.ts'
import type { PresentationControls } from '../presentations/console.ts'

export const consoleModes = ['bible', 'hymns', 'presentation', 'media', 'countdown'] as const
export type ConsoleMode = (typeof consoleModes)[number]

export type DrawerDensity = 'comfortable' | 'compact'

/** The layout of the workbench drawer; a width that is absent is the density's default. */
export interface MonitorSettings {
  readonly collapsed: boolean
  readonly mode: DrawerDensity
  readonly layouts: Readonly<Record<DrawerDensity, { readonly width?: number }>>
}

/** How songs are sized as long as the screens show another one. */
interface PreviewState {
  textZoom: number
  preferredHymnTextZoom?: number
  scoreWidth: number
}

/** The areas of content. */
interface Areas {
  hymnWorkspace: HymnWorkspace
  hymnLive: HymnLiveControls
  presentation: PresentationControls
  mediaWorkspace: MediaWorkspace
  countdownWorkspace: CountdownWorkspace
  countdownSound: CountdownSound
  liveAssistant: LiveAssistant
}

export interface ConsoleState extends Areas {
  mode: ConsoleMode
  monitorSettings: MonitorSettings
  preview: PreviewState
}

const preview = followed<PreviewState>({ textZoom: 100, preferredHymnTextZoom: undefined, scoreWidth: 86 })

export const consoleState = followed<ConsoleState>({
  mode: 'bible',
  monitorSettings: { collapsed: false, mode: 'comfortable', layouts: { compact: {}, comfortable: {} } },
  preview,
  ...({
    hymnWorkspace: undefined,
    hymnLive: undefined,
    presentation: undefined,
    mediaWorkspace: undefined,
    countdownWorkspace: undefined,
    countdownSound: undefined,
    liveAssistant: undefined,
  } as unknown as Areas),
})
