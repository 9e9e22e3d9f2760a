export interface BusyDialogOptions {
  isBusy?(): boolean
  /** Words were written that nothing else keeps: only the button drops them. */
  isChanged?(): boolean
  /** Ends the hold of a dialog that is made anew each time, or that others fill as well. */
  signal?: AbortSignal
}

/** Escape rests while the dialog saves, and while it holds changed words. */
export function holdBusyDialog(dialog: HTMLDialogElement, { isBusy, isChanged, signal }: BusyDialogOptions): void {
  const isHeld = () => dialog.open && (isBusy?.() || isChanged?.())
  // While it saves its button is disabled, and the focus lies outside the dialog.
  const rest = (event: KeyboardEvent) => {
    if (event.key === 'Escape' && isHeld()) event.preventDefault()
  }
  document.addEventListener('keydown', rest, { signal })
  const stay = (event: Event) => {
    if (event.target === dialog && isHeld()) event.preventDefault()
  }
  dialog.addEventListener('cancel', stay, { signal })
}
