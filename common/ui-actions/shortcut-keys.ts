// When a global shortcut of the console may act.

const coveringPages = ['slide-workspace-open', 'flow-workspace-open', 'console-page-open']
const busyPlaces = 'input, textarea, dialog[open]'

/** While a page covers the console, its shortcuts rest. */
export const isConsoleCovered = (): boolean => coveringPages.some(name => document.body.classList.contains(name))

/** The keys that lead through pages, which a presenter's remote control sends as well. */
export const stepKeys: Readonly<Record<string, 1 | -1>> = { ArrowLeft: -1, PageUp: -1, ArrowRight: 1, PageDown: 1 }

export const isDialogOpen = (): boolean => document.querySelector('dialog[open]') !== null

export function isAltLetter({ key, code, altKey, ctrlKey, metaKey }: KeyboardEvent, letter: string): boolean {
  // On a Mac, Alt and a letter write another letter.
  const isLetter = key.toLowerCase() === letter || code === `Key${letter.toUpperCase()}`
  return isLetter && altKey && !ctrlKey && !metaKey
}

/** Alt with a letter, outside fields, dialogs and the pages that cover the console. */
export function isAltShortcut(event: KeyboardEvent, letter: string): boolean {
  const { repeat, isComposing, target } = event
  if (!isAltLetter(event, letter) || repeat || isComposing || isConsoleCovered()) return false
  return !(target instanceof HTMLElement && (target.isContentEditable || target.closest(busyPlaces)))
}
