// One page and step of a presentation document, as console, outputs and library pass it on.

export interface SlideMediaState {
  mediaIndex?: number
  mediaTriggered?: boolean
  mediaPlaying?: boolean
  /** Seconds at `mediaStartedAt`. */
  mediaTime?: number
  mediaStartedAt?: number
}

export interface PresentationState extends SlideMediaState {
  kind: 'presentation'
  deckId: string
  revision: string
  title: string
  /** Counted from 1. */
  page: number
  pages: number
  /** Counted from 1; absent means 1. */
  step?: number
  revealCounts?: number[]
  hiddenPages?: number[]
  showPages?: number[]
  showPosition?: number
  activeAnimationTriggers?: string[]
  quickUse?: boolean
}
