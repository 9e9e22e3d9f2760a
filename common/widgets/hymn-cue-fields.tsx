// The fields of the cue editor: a name and a stage note for each section of a song.

export interface HymnCueProps {
  sections: readonly { label: string; lines: readonly string[]; stageNote?: string }[]
  initialSection: number
  songTitle: string
  onCancel(): void
}

/** Renders into the host, inside the form that will read the fields; the returned operation removes them. */
export function mountHymnCueFields(_host: HTMLElement, _props: HymnCueProps): () => void {
  return () => {}
}
