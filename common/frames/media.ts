// The frames of media and countdowns, and the countdown task behind one.

export interface VideoFrame {
  kind: 'video'
  /** Key of the file among the media files. */
  mediaId: string
  title: string
  /** A sound shows its title as a caption. Absent: a film. */
  mediaType?: 'audio' | 'video'
  loop?: boolean
  playing?: boolean
  /** Seconds at `startedAt`; whoever changes `playing`, `time` or `loop` writes both anew. */
  time?: number
  /** Absent while a film that is to play waits for its first screen. */
  startedAt?: number
  /** It was taken off for a moment while the console played other sound over it, which goes on when it is back. */
  isAccompanied?: boolean
  /** Only in the console's preview, never published: it mirrors the screens, and stays silent. */
  projecting?: boolean
}

/** Its files, or as the library lists it the references to them. */
export interface CountdownTask<Attachment = Blob> {
  id: string
  /** Drawn anew by every save. */
  revision: string
  /** Milliseconds since the epoch. */
  updated: number
  title: string
  /** Stands above the digits; `finish` takes their place when the time is up. */
  text: string
  finish: string
  /** Counts a length, or to a time of day. Both fields are kept, whichever counts. */
  timing: 'duration' | 'clock'
  seconds: number
  /** HH:MM */
  clock: string
  showReminder: boolean
  /** Empty or absent: the default one. */
  reminder?: string
  /** The id of a background, or `file` for the task's own `wallpaper`. */
  background: string
  /** The id of a track, `none`, or `file` for the task's own `soundtrack`. */
  music: string
  /** Percent. */
  volume: number
  wallpaper?: Attachment
  soundtrack?: Attachment
  wallpaperName?: string
  soundtrackName?: string
}

type CopiedFields =
  | 'id'
  | 'revision'
  | 'title'
  | 'text'
  | 'finish'
  | 'showReminder'
  | 'reminder'
  | 'timing'
  | 'clock'
  | 'seconds'
  | 'background'
  | 'music'
  | 'volume'

/** Holds no files: the screens read those of its task's version. */
export interface CountdownFrame extends Pick<CountdownTask, CopiedFields> {
  kind: 'countdown'
  /** Milliseconds since the epoch. Absent in the preview of a length, and until a new run of one is delivered. */
  endAt?: number
  /** Fixed for a whole run. */
  showHours?: boolean
  /** One run of the task; a new start draws a new one. */
  runId?: string
  /** What was left when the run was paused; absent while it runs. */
  pausedMs?: number
}
