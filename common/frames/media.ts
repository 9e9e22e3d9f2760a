// The frames of media and countdowns, and the countdown task behind one.

export interface VideoFrame {
  kind: 'video'
  mediaId: string
  title: string
  mediaType?: 'audio' | 'video'
  loop?: boolean
  playing?: boolean
  /** Seconds at `startedAt`. */
  time?: number
  startedAt?: number
}

export interface CountdownTask {
  id: string
  revision: string
  title: string
  timing: 'duration' | 'clock'
  music?: string
  volume?: number
  background?: string
  wallpaper?: File | Blob
  soundtrack?: File | Blob
}

export interface CountdownFrame {
  kind: 'countdown'
  id: string
  revision: string
  title: string
  timing: 'duration' | 'clock'
  endAt?: number
  music?: string
  volume?: number
  /** One run of the task; a new start draws a new one. */
  runId?: string
  /** What was left when the run was paused; 0 or absent while it runs. */
  pausedMs?: number
}
