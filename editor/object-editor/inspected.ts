// What the fields and the layer list in the inspector follow.

import { followed } from '../../common/signals.ts'

/** Each field is replaced when its time has come. */
export const inspected = followed({ page: {}, object: {}, place: {}, table: {} })

/** Fields and layer list are built anew for the page and its selection. */
export function showObjects(): void {
  inspected.page = {}
}

/** The selected object has been moved or resized: its numbers follow. */
export function showPlace(): void {
  inspected.place = {}
}
