// What the fields and the layer list in the inspector follow.

import { followed } from '../../common/signals.ts'

/** Signals without content: putting a new object into a field makes its readers draw again. */
export const inspected = followed({ page: {}, object: {}, place: {}, table: {} })

/** Fields and layer list are built anew for the page and its selection. */
export function showObjects(): void {
  inspected.page = {}
}

/** An object has changed, or the fonts of the page have come: looks again for texts that don't fit. */
export function checkObjects(): void {
  inspected.object = {}
}

/** The selected object has been moved or resized: its numbers follow. */
export function showPlace(): void {
  inspected.place = {}
}
