// A presentation document as the library lists it, and one page and step of it, as console, outputs and
// library pass it on.

/** What is known of a document without loading it; stored with it. */
export interface DeckDetails {
  kind: 'presentation'
  deckId: string
  /** Absent for a document that is kept as a PDF file. */
  revision?: string
  title: string
  /** Counted from 1; in the library the page that was chosen last. */
  page: number
  pages: number
  /** The imported file that it was made from. */
  sourceHash?: string
  imported?: boolean
  example?: boolean
  /** One page that went to the screens without a document of its own: never listed. */
  quickUse?: boolean
  /** The groups that have pages, each with its first. */
  groups?: { id: string; name: string; page: number }[]
  /** The steps of each page, when some page has more than one. */
  revealCounts?: number[]
  hiddenPages?: number[]
}

export interface SlideMediaState {
  mediaIndex?: number
  mediaTriggered?: boolean
  mediaPlaying?: boolean
  /** Seconds at `mediaStartedAt`. */
  mediaTime?: number
  mediaStartedAt?: number
}

export interface PresentationFrame extends DeckDetails, SlideMediaState {
  /** Counted from 1; absent means 1. */
  step?: number
  /** A custom show: its pages in their order, and the place in it. */
  showId?: string
  showPages?: number[]
  showPosition?: number
  activeAnimationTriggers?: string[]
}
