// When a global shortcut of the console may act.

const coveringPages = ['slide-workspace-open', 'flow-workspace-open', 'console-page-open']
const busyPlaces = 'input, textarea, dialog[open]'

/** While a page covers the console, its shortcuts rest. */
export const isConsoleCovered = (): boolean => coveringPages.some(name => document.body.classList.contains(name))

/** Alt with a letter, outside fields, dialogs and the pages that cover the console. */
export function isAltShortcut(event: KeyboardEvent, letter: string): boolean {
  const { key, code, altKey, ctrlKey, metaKey, repeat, isComposing, target } = event
  // On a Mac, Alt and a letter write another letter.
  if (!altKey || ctrlKey || metaKey || (key.toLowerCase() !== letter && code !== `Key${letter.toUpperCase()}`)) {
    return false
  }
  if (repeat || isComposing || isConsoleCovered()) return false
  return !(target instanceof HTMLElement && (target.isContentEditable || target.closest(busyPlaces)))
}
