// What keeps the console's keys at rest, and the keys that step everywhere.

const coveringPages = ['slide-workspace-open', 'flow-workspace-open', 'console-page-open']

export const isConsoleCovered = (): boolean => coveringPages.some(name => document.body.classList.contains(name))

/** The keys that lead through pages, which a presenter's remote control sends as well. */
export const stepKeys: Readonly<Record<string, 1 | -1>> = { ArrowLeft: -1, PageUp: -1, ArrowRight: 1, PageDown: 1 }

/** What can be scrolled keeps these to itself: elsewhere they move the preview. */
export const scrollKeys: readonly string[] = ['ArrowUp', 'ArrowDown', 'PageUp', 'PageDown', 'Home', 'End']

export const isDialogOpen = (): boolean => document.querySelector('dialog[open]') !== null
