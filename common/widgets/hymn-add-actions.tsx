// The button that hands the shown song to the playback assistant.

export interface HymnAddProps {
  /** The shown format's label, already translated. */
  format: string
  add(destination: 'flow' | 'session'): Promise<void>
  onError(error: unknown): void
}

/** Called again on the same host, the button follows the new format. */
export function renderHymnAddActions(_host: HTMLElement, _props: HymnAddProps): void {}
