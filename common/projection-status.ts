// The record in which the host tells the console what its displays and output windows do.

/** What a display is for: `audience` the congregation, `stage` the speaker display, `broadcast` captions for the stream. */
export type DisplayRole = 'audience' | 'stage' | 'broadcast'

export interface DisplayStatus {
  id: number
  name: string
  width: number
  height: number
  console: boolean
  primary: boolean
  number: number
}

export interface SelectedDisplay {
  id: number
  name: string
}

export type OutputStatus = 'opening' | 'visible' | 'minimized' | 'closed'

export interface ProjectionStatus {
  /** Absent until the host has answered for the first time. */
  version?: string
  status: OutputStatus
  displays: DisplayStatus[]
  /** null: the host chooses the display by itself. */
  selection: SelectedDisplay[] | null
  roles?: Record<string, DisplayRole>
  targetIds: number[]
  visible: { id: number; receiptId: string }[]
}
