// Redraws that a mode asks for. The preview is built from the modes, so the start-up ties these to it.

interface Redraws {
  preview(): void
  status(): void
}

let redraws: Redraws = { preview() {}, status() {} }

export function tieRedraws(given: Redraws): void {
  redraws = given
}

/** Draws the preview of the current mode anew. */
export const redrawPreview = (): void => redraws.preview()

/** The picture stands, or could not be drawn: refreshes the push button and what tells preview and screens apart. */
export const redrawStatus = (): void => redraws.status()
