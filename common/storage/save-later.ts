// Debounced saves of preferences. A save blocks the page's main thread until the host has answered, so what follows a
// click is saved once its picture stands.

const paintedMs = 50
/**
 * For what follows a delivery: all screens have had time to answer, also beside a host that is busy with a film, and
 * quick steps are saved once.
 */
export const deliveredMs = 300
const waiting = new Map<() => void, ReturnType<typeof setTimeout>>()

/**
 * `save` writes the state as it then is; asked for again before that, it runs once. A failure is left to `save`.
 * A page that closes or reloads first saves on its way out.
 */
export function saveLater(save: () => void, delayMs = paintedMs): void {
  // At `beforeunload` a closing page can still wait for the host, at `pagehide` no longer.
  for (const event of ['beforeunload', 'pagehide']) addEventListener(event, saveWaiting)
  clearTimeout(waiting.get(save))
  waiting.set(
    save,
    setTimeout(() => {
      waiting.delete(save)
      save()
    }, delayMs),
  )
}

/** The screens' answers come first: no save that waits begins before a delivery has had its time. */
export function postponeSaves(): void {
  for (const save of [...waiting.keys()]) saveLater(save, deliveredMs)
}

function saveWaiting(): void {
  for (const [save, timer] of waiting) {
    clearTimeout(timer)
    save()
  }
  waiting.clear()
}
