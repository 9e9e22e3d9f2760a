// The records of media and reminders in the library. What the screens and other areas read as well lies in
// `common/frames/media.ts`.

export type MediaType = 'audio' | 'video'
export type MusicPurpose = 'uncategorized' | 'background' | 'accompaniment'

/** Several writers leave out what they don't know: every reader copes with it. */
export interface MediaItem {
  /** Key of the file among the media files. */
  id: string
  title: string
  /** Of the imported file; a rename leaves it. */
  originalName?: string
  size?: number
  /** SHA-256 in lower-case hex, as the library names the attachment. */
  contentHash?: string
  /** Of music alone. */
  category?: MusicPurpose
  /** Seconds. */
  duration?: number
}

/** `default-audio` and `default-video` in the space `mediaLists`; the id is the key. */
export interface MediaList {
  id: string
  type: MediaType
  items: MediaItem[]
}

/** A sound that the playback assistant plays in the console while the screens keep their frame. */
export interface AudioCue {
  mediaId: string
  title: string
  /** For the case that the library has lost it. */
  file?: Blob
  duration?: number
}

export interface BackgroundAudio {
  id: string
  title: string
  paused: boolean
  ended: boolean
  /** 0 to 1. */
  volume: number
  muted: boolean
}

/** Windows compare reminder records as text: their fields stand in this order. */
export interface ReminderTask {
  id: string
  /** Drawn anew by every change of the operator's, never by the schedule. */
  revision: string
  title: string
  text: string
  /** HH:MM */
  clock: string
  count: number
  durationSeconds: number
  /** From the end of one showing to the next. */
  intervalMinutes: number
  background: string
  /** Percent. */
  titleScale: number
  textScale: number
  enabled: boolean
  /** Showings since the task was last saved or enabled. */
  completed: number
  /** Milliseconds since the epoch. */
  dueAt: number | null
}

/** The showing on the screens, with what it shows copied from its task. */
export interface ActiveReminder {
  taskId: string
  text: string
  background: string
  titleScale: number
  textScale: number
  number: number
  /** Milliseconds since the epoch. */
  until: number
}

/** The one record of the space `reminders`, under the key `state`. */
export interface ReminderState {
  tasks: ReminderTask[]
  active: ActiveReminder | null
}
