// The lock that lets one transfer run at a time: uploads, downloads and import links share it.

export interface TransferSlot {
  /** The transfer's signal, or nothing while another one runs. */
  take(): AbortSignal | undefined
  free(): void
  cancel(): void
}

export function createTransferSlot(): TransferSlot {
  let running: AbortController | undefined
  return {
    take() {
      if (running) return undefined
      running = new AbortController()
      return running.signal
    },
    free() {
      running = undefined
    },
    cancel: () => running?.abort(),
  }
}
