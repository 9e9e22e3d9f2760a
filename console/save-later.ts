// A save makes the page wait for the host. What follows a click is saved once its picture stands, so that a
// busy host never holds it up.

const paintedMs = 50

/** `save` writes the state as it then is. A failure is left to `save`. */
export function saveLater(save: () => void): void {
  setTimeout(save, paintedMs)
}
