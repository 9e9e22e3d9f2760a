// Tells that another page is current, or that it has changed as a whole. Whoever shows something of it follows, in the
// order of `shown-page.ts`, and has done so when the call is over.

import { followed } from '../../common/signals.ts'

interface Showing {
  /** The current card takes the focus. */
  takesFocus?: boolean
  /** A step of the history has brought the page back, wherever the rail was scrolled to. */
  isRestored?: boolean
}

export const shown = followed<{ page: Showing }>({ page: {} })

export function renderPage(showing: Showing = {}): void {
  shown.page = { ...showing }
}
