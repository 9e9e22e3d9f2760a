interface BusyDialogOptions {
  isBusy(): boolean
  /** Ends the hold of a dialog that is made anew each time, or that others fill as well. */
  signal?: AbortSignal
}

/** Escape rests while the dialog saves. */
export function holdBusyDialog(dialog: HTMLDialogElement, { isBusy, signal }: BusyDialogOptions): void {
  // Meanwhile its button is disabled and the focus lies outside the dialog.
  const rest = (event: KeyboardEvent) => {
    if (event.key === 'Escape' && isBusy()) event.preventDefault()
  }
  document.addEventListener('keydown', rest, { signal })
  const stay = (event: Event) => {
    if (event.target === dialog && isBusy()) event.preventDefault()
  }
  dialog.addEventListener('cancel', stay, { signal })
}
